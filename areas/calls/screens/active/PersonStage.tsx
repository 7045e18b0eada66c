/*
 * Shows the contact's picture, name and call status where there is no video to fill the screen.
 * The stage measures its own height and picks one of three arrangements from it: full, a smaller
 * column, or a row with the words beside the picture. The sound bars and SoundFacts need the full
 * height and an audio call.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { groupNumber } from '@/base/phoneCountries';
import { audioSession } from '@/platform/calls/audioSession';
import { Rings } from '@/ui/Rings';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { CallStatus } from '../CallStatus';
import { SoundBars } from '../SoundBars';
import { useCallEngine, useContactName } from '../useCallEngine';
import { CapacityBadge } from './CapacityBadge';

/** In points. Notices leave little space on small phones, and so do phones on their side. */
const heights = { full: 410, column: 240 };

/** Fills a call that has no video. */
export function PersonStage({ isJoining }: { isJoining: boolean }) {
  const { contact, callState, isVideoCall } = useCallEngine((state) => state);
  const isConnected = callState === 'connected';
  const name = useContactName();
  // Assumes the full height until the first layout reports the real one.
  const [height, setHeight] = useState(heights.full);
  // A height of 500 gives the full stage with a picture of 142, 300 gives a column with 104, and
  // 200 gives a row with 72.
  const isFull = height >= heights.full;
  const isRow = height < heights.column;
  // The height comes from the `flex: 4` share and not from the content. If it followed the
  // content, changing the arrangement could change the measurement that chose it.
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.person, isRow && styles.row]}
    >
      {!isRow && (
        <View style={styles.capacity}>
          <CapacityBadge />
        </View>
      )}
      <View style={isFull && styles.rings}>
        {!isRow && <Rings areBreathing={callState === 'calling' || callState === 'ringing'} />}
        <PersonAvatar
          name={name}
          uid={contact?.ovUserId ?? ''}
          avatar={contact?.avatar}
          size={isFull ? 142 : isRow ? 72 : 104}
        />
      </View>
      <View style={isRow ? styles.wordsBeside : styles.words}>
        <Text
          variant={isFull ? 'display' : 'heading'}
          numberOfLines={2}
          style={!isRow && styles.centred}
        >
          {name}
        </Text>
        {isJoining && <Text color="softText">{isVideoCall ? 'Video call' : 'Audio call'}</Text>}
        {contact?.phone && !isConnected && (
          <Text color="mutedText">{groupNumber(contact.phone)}</Text>
        )}
        <CallStatus variant="body" />
        {isFull && !isVideoCall && <SoundBars opacity={isConnected ? 0.9 : 0.48} />}
        {isFull && !isVideoCall && isConnected && <SoundFacts />}
      </View>
    </View>
  );
}

/**
 * Rendered only while connected, and empty as long as no participant is known.
 */
function SoundFacts() {
  const { audioRoute, callQuality, callParticipants } = useCallEngine((state) => state);
  if (!callParticipants.length) return null;
  // Every quality other than 'good' gets the second label. With routes available, a good call on
  // the speaker reads "SPEAKER · HD AUDIO".
  const quality = callQuality === 'good' ? 'HD AUDIO' : 'SECURE AUDIO';
  // The participants don't include the user, hence the added one: two participants read "3 people
  // in call".
  return (
    <>
      <Text variant="overline" color="mutedText">
        {audioSession.hasRoutes ? `${audioRoute.toUpperCase()} · ${quality}` : quality}
      </Text>
      <Text variant="caption" color="mutedText">
        {`${callParticipants.length + 1} people in call`}
      </Text>
    </>
  );
}

/**
 * The capacity badge is positioned absolutely so that it doesn't push the centred content down.
 */
const styles = StyleSheet.create({
  person: { flex: 4, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', gap: spacing.large },
  capacity: { position: 'absolute', top: -spacing.snug },
  rings: { height: 190, justifyContent: 'center' },
  words: { alignItems: 'center', gap: spacing.tiny, marginTop: spacing.gutter },
  wordsBeside: { flexShrink: 1, gap: spacing.tiny },
  centred: { textAlign: 'center' },
});
