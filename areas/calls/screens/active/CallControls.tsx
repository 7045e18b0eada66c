/*
 * Offers the buttons that fit the call's current phase and kind, and passes each press to the
 * engine. Most of them appear only once connected; before that there is the choice of audio and
 * the button that ends the call. That last button stays through every phase and changes its
 * meaning after the end. The two panels are opened by the parent through `onMore` and `onAudio`.
 */
import { StyleSheet, View } from 'react-native';

import { audioSession } from '@/platform/calls/audioSession';
import type { IconName } from '@/ui/Icon';
import { spacing } from '@/ui/theme';
import { dismissEndedCall } from '../../engine/closeCall';
import { requestVideoUpgrade, switchCamera, toggleCamera, toggleMute } from '../../engine/controls';
import { endCall } from '../../engine/endCall';
import { callEngine } from '../../phone/phoneEngine';
import { CallButton } from '../CallButton';
import { useCallEngine } from '../useCallEngine';
import { useIsLow } from './useIsLow';

/**
 * The key type is a plain string, so the compiler won't notice a route without an icon. Those who
 * look one up fall back to "call".
 */
export const routeIcons: Record<string, IconName> = {
  earpiece: 'call',
  speaker: 'volume-high',
  bluetooth: 'bluetooth',
};

interface CallControlsProps {
  onMore: () => void;
  onAudio: () => void;
}

/** The buttons of the current call. After its end, only one is left, which closes the screen. */
export function CallControls({ onMore, onAudio }: CallControlsProps) {
  const { callState, callRole, isVideoCall, isMuted, isCamOff, audioRoute } = useCallEngine(
    (state) => state,
  );
  // A declined call is treated just like an ended one.
  const isOver = callState === 'ended' || callState === 'declined';
  const isConnected = callState === 'connected';
  // A video call shows icons alone, to cover less of the picture. `label` is passed in either
  // case, so it must make sense without the icon.
  const hasLabels = !isVideoCall;
  // Browsers choose the speaker themselves.
  const audio = audioSession.hasRoutes && !isOver && (
    <CallButton
      icon={routeIcons[audioRoute] ?? 'call'}
      look={isVideoCall ? 'live' : 'plain'}
      label={isConnected && hasLabels ? 'Audio' : 'Choose call audio output'}
      showsLabel={isConnected && hasLabels}
      onPress={onAudio}
    />
  );
  // Before connecting, the caller reads "Cancel" and the receiver "End call", though both run
  // `endCall`. Once over, the button reads "Close call" and only dismisses the screen, as there is
  // no call left to end. An audio call has "Video" where a video call has "Switch camera", which
  // is disabled while the camera is off. `useIsLow` is a hook called inside the JSX, so no early
  // return may be put before it.
  return (
    <View style={[styles.deck, useIsLow() && styles.flat]}>
      <View style={styles.row}>
        {isConnected && (
          <CallButton
            icon={isMuted ? 'mic-off' : 'mic'}
            look={isMuted ? 'off' : 'plain'}
            label={isMuted ? 'Unmute' : 'Mute'}
            showsLabel={hasLabels}
            onPress={() => void toggleMute(callEngine)}
          />
        )}
        {isConnected && isVideoCall && (
          <CallButton
            icon={isCamOff ? 'videocam-off' : 'videocam'}
            look={isCamOff ? 'off' : 'plain'}
            label={isCamOff ? 'Turn camera on' : 'Turn camera off'}
            onPress={() => void toggleCamera(callEngine)}
          />
        )}
        {audio}
        {isConnected &&
          (isVideoCall ? (
            <CallButton
              icon="camera-reverse"
              label="Switch camera"
              disabled={isCamOff}
              onPress={() => void switchCamera(callEngine)}
            />
          ) : (
            <CallButton
              icon="videocam"
              label="Video"
              showsLabel
              onPress={() => void requestVideoUpgrade(callEngine)}
            />
          ))}
        {isConnected && (
          <CallButton
            icon="ellipsis-horizontal"
            label="More"
            showsLabel={hasLabels}
            onPress={onMore}
          />
        )}
      </View>
      <CallButton
        icon="call"
        look="end"
        size={60}
        showsLabel={!isOver}
        label={
          isOver ? 'Close call' : isConnected || callRole === 'receiver' ? 'End call' : 'Cancel'
        }
        onPress={() => (isOver ? dismissEndedCall(callEngine) : void endCall(callEngine))}
      />
    </View>
  );
}

/**
 * In the flat arrangement the end button stands beside the row, and `flexGrow` lets the row take
 * the remaining width.
 */
const styles = StyleSheet.create({
  deck: {
    alignItems: 'center',
    gap: spacing.medium,
    padding: spacing.medium,
    borderRadius: 30,
    backgroundColor: 'rgba(8,15,30,0.84)',
  },
  flat: { flexDirection: 'row', justifyContent: 'center' },
  row: {
    flexGrow: 1,
    flexDirection: 'row',
    alignSelf: 'stretch',
    justifyContent: 'space-evenly',
  },
});
