/*
 * Presents the other person by avatar, name and status where there is no picture to show. It has
 * two arrangements, chosen by `useIsLow`: a column with rings and sound bars, or a compact row
 * without them. Once an audio call is connected, a few facts about its sound follow below the
 * status.
 */
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { audioSession } from '@/platform/calls/audioSession';
import { Rings } from '@/ui/Rings';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { CallStatus } from './CallStatus';
import { SoundBars } from './SoundBars';
import { useCallEngine, useContactName } from './useCallEngine';
import { useIsLow } from './useIsLow';

/** Fills a call that has no video. */
export function PersonStage({ isJoining }: { isJoining: boolean }) {
  const { contact, callState, isVideoCall } = useCallEngine((state) => state);
  const isConnected = callState === 'connected';
  const name = useContactName();
  const isLow = useIsLow();
  // In the low arrangement the avatar shrinks from 142 to 88 and stands beside the words. The
  // rings breathe only while calling or ringing. The phone number goes away on connecting, and the
  // sound bars brighten from 0.48 to 0.9 at the same moment.
  return (
    <View style={[styles.person, isLow && styles.low]}>
      <View style={!isLow && styles.rings}>
        {!isLow && <Rings areBreathing={callState === 'calling' || callState === 'ringing'} />}
        <PersonAvatar
          name={name}
          uid={contact?.ovUserId ?? ''}
          avatar={contact?.avatar}
          size={isLow ? 88 : 142}
        />
      </View>
      <View style={[styles.words, isLow && styles.lowWords]}>
        <Text variant={isLow ? 'heading' : 'display'} numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        {isJoining && <Text color="softText">{isVideoCall ? 'Video call' : 'Audio call'}</Text>}
        {contact?.phone && callState !== 'connected' && (
          <Text color="mutedText">{contact.phone}</Text>
        )}
        <CallStatus variant="body" />
        {!isLow && !isVideoCall && <SoundBars opacity={isConnected ? 0.9 : 0.48} />}
        {isConnected && !isVideoCall && <SoundFacts />}
      </View>
    </View>
  );
}

function SoundFacts() {
  const { audioRoute, callQuality, callParticipants } = useCallEngine((state) => state);
  // Only "good" gives the first label; every other quality gives the second.
  const quality = callQuality === 'good' ? 'HD AUDIO' : 'SECURE AUDIO';
  // With routes the line reads like "EARPIECE · HD AUDIO", without them only the quality remains.
  // The participants don't include the user, hence the one added: two of them give "3 people in
  // call". With an empty list the count is left out, and `CallStatus` says that the user is alone.
  return (
    <>
      <Text variant="overline" color="mutedText">
        {audioSession.hasRoutes ? `${audioRoute.toUpperCase()} · ${quality}` : quality}
      </Text>
      {callParticipants.length > 0 && (
        <Text variant="caption" color="mutedText">
          {`${callParticipants.length + 1} people in call`}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  person: { flex: 4, alignItems: 'center', justifyContent: 'center' },
  rings: { height: 230, justifyContent: 'center' },
  words: { alignItems: 'center', marginTop: spacing.gutter },
  name: { marginBottom: spacing.tiny, textAlign: 'center' },
  low: { flexDirection: 'row', gap: spacing.large },
  lowWords: { flexShrink: 1, alignItems: 'flex-start', marginTop: 0 },
});
