/*
 * Shows who else is calling while a call goes on, and offers to decline, to end the current call
 * and answer, or to reply by message. The waiting call comes from the app store, and the banner
 * shows for as long as the store holds one.
 */
import { StyleSheet, View } from 'react-native';

import { useSecondsUntil } from '@/server/useSecondsUntil';
import { useAppStore, type WaitingCall } from '@/store/appStore';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { darkColors, elevation, radii, sizes, spacing } from '@/ui/theme';
import { answerCall } from '../../incoming/answerCall';
import { declineCall } from '../../incoming/turnAway';
import { callerOf } from '../../records/callRecord';
import { CallButton } from '../CallButton';
import { useCallEngine } from '../useCallEngine';
import { IncomingCallReply } from './IncomingCallReply';

/** Shows a second caller during a call. */
export function CallWaitingBanner() {
  const call = useAppStore((state) => state.waitingIncomingCall);
  // The key ties the banner to one call. Another waiting call mounts a new one, so a reply half
  // written to the former caller is not carried over.
  return call && <WaitingCaller key={call.callId} call={call} />;
}

function WaitingCaller({ call }: { call: WaitingCall }) {
  // Blocks both buttons during a switch, so that a second press cannot answer or decline in the
  // middle of it.
  const isSwitching = useCallEngine((state) => state.switchingIncomingCall);
  // Only the words depend on the countdown: at 0 they change to 'Returning busy…', and the banner
  // stays until the store lets go of the call.
  const seconds = useSecondsUntil(call.waitingUntil);
  return (
    <View accessibilityRole="alert" style={styles.card}>
      <View style={styles.row}>
        <Icon name={call.isVideo ? 'videocam' : 'call'} color="accent" />
        <View style={styles.words}>
          <Text variant="overline" color="mutedText">
            Call waiting
          </Text>
          <Text variant="strong" numberOfLines={1}>
            {callerOf(call).name || 'Orvanta caller'}
          </Text>
          <Text variant="caption" color="softText">
            {seconds > 0 ? `${seconds}s remaining` : 'Returning busy…'}
          </Text>
        </View>
        <CallButton
          icon="call"
          look="end"
          size={sizes.touch}
          disabled={isSwitching}
          label="Decline waiting call"
          onPress={() => void declineCall(call)}
        />
        <CallButton
          icon="call"
          look="answer"
          size={sizes.touch}
          disabled={isSwitching}
          label="End current call and answer waiting call"
          onPress={() => void answerCall(call)}
        />
      </View>
      <IncomingCallReply call={call} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: spacing.small,
    padding: spacing.medium,
    borderRadius: radii.large,
    backgroundColor: darkColors.raised,
    boxShadow: elevation.floating,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1, minWidth: 0 },
});
