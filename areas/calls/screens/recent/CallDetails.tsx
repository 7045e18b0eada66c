/*
 * Shows a sheet with the calls behind one line of the recent calls. The line prop alone decides
 * whether the sheet is visible, while a copy in state decides what it contains, so the content
 * outlives the closing. Details then builds everything from that line: the person, a summary and a
 * row for each call.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { SectionLabel } from '@/ui/SectionLabel';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type CallLine, durationOf, kindOf, missedIn } from '../../recent/callGroups';
import { CallIcon } from './CallIcon';
import { timeAndDuration } from './callTimes';

interface CallDetailsProps {
  owner: string;
  /** Null while the sheet is closed. */
  line: CallLine | null;
  onClose: () => void;
}

export function CallDetails({ owner, line, onClose }: CallDetailsProps) {
  // Stays filled while it slides out.
  const [shown, setShown] = useState(line);
  // Sets state while rendering, so React renders again with the new line before it shows anything
  // of the old one. The comparison ends the repetition, and a null line is skipped so that the
  // last content stays.
  if (line && line !== shown) setShown(line);
  return (
    <Sheet
      visible={line !== null}
      title="Call details"
      closeLabel="Close call details"
      onClose={onClose}
    >
      {shown && <Details owner={owner} line={shown} />}
    </Sheet>
  );
}

function Details({ owner, line }: { owner: string; line: CallLine }) {
  const { calls, name, peer, avatar, period } = line;
  // Depends on the owner, because the same record can count as missed for one side of a call and
  // not for the other.
  const missed = missedIn(owner, calls);
  // Parts that are false or empty are filtered out before joining. Three calls with one missed
  // begin "3 calls · 1 missed", and a single answered call begins "1 call" with no missed part.
  const summary = [
    `${calls.length} ${calls.length === 1 ? 'call' : 'calls'}`,
    missed > 0 && `${missed} missed`,
    durationOf(calls),
  ];
  return (
    <>
      <View style={styles.person}>
        <PersonAvatar name={name} uid={peer} avatar={avatar} size={64} />
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={2}>
            {name}
          </Text>
          <Text variant="note" color="mutedText">
            {summary.filter(Boolean).join(' · ')}
          </Text>
        </View>
      </View>
      <SectionLabel>{period.label}</SectionLabel>
      {calls.map((call) => (
        <View key={call.callId} style={styles.call}>
          <CallIcon owner={owner} call={call} size={36} />
          <View style={styles.words}>
            <Text variant="strong">{kindOf(owner, call)} call</Text>
            <Text variant="note" color="mutedText">
              {timeAndDuration(call)}
            </Text>
          </View>
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: 14, marginBottom: spacing.small },
  words: { flex: 1, minWidth: 0 },
  call: { flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 48 },
});
