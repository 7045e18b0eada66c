/*
 * Draws the deck of buttons for a call: the end button, with a row of switches above it while the
 * call is connected. Nothing is kept here: a press goes to the engine's functions, and icons,
 * looks and labels follow the state that comes back.
 */
import { StyleSheet, View } from 'react-native';

import { audioSession } from '@/platform/calls/audioSession';
import { spacing } from '@/ui/theme';
import { toggleCamera, toggleMute, toggleSpeaker } from '../engine/controls';
import { endCall } from '../engine/endCall';
import { callEngine } from '../phone/phoneEngine';
import { CallButton } from './CallButton';
import { useCallEngine } from './useCallEngine';

/**
 * Needs an entry for each audio route the engine can report. The literal types let the values pass
 * as icon names.
 */
const routeIcons = {
  earpiece: 'call',
  speaker: 'volume-high',
  bluetooth: 'bluetooth',
} as const;

/** The buttons of the current call. They are hidden after it has ended. */
export function CallControls() {
  const { callState, isVideoCall, isMuted, isCamOff, audioRoute } = useCallEngine((state) => state);
  // Makes the deck transparent and also disables the end button, because a transparent button
  // could still be pressed.
  const isOver = callState === 'ended' || callState === 'declined';
  // Before this the call can only be given up, so the button says "Cancel" and the switches are
  // absent.
  const isConnected = callState === 'connected';
  return (
    <View style={[styles.deck, isOver && styles.over]}>
      {isConnected && (
        <View style={styles.row}>
          <CallButton
            icon={isMuted ? 'mic-off' : 'mic'}
            look={isMuted ? 'off' : 'plain'}
            label={isMuted ? 'Unmute' : 'Mute'}
            showsLabel={!isVideoCall}
            onPress={() => void toggleMute(callEngine)}
          />
          {isVideoCall && (
            <CallButton
              icon={isCamOff ? 'videocam-off' : 'videocam'}
              look={isCamOff ? 'off' : 'plain'}
              label={isCamOff ? 'Turn camera on' : 'Turn camera off'}
              onPress={() => void toggleCamera(callEngine)}
            />
          )}
          {audioSession.hasRoutes && (
            <CallButton
              icon={routeIcons[audioRoute]}
              look={audioRoute === 'earpiece' ? 'plain' : 'live'}
              label="Speaker"
              showsLabel={!isVideoCall}
              onPress={() => void toggleSpeaker(callEngine)}
            />
          )}
        </View>
      )}
      <CallButton
        icon="call"
        look="end"
        size={60}
        showsLabel
        disabled={isOver}
        label={isConnected ? 'End call' : 'Cancel'}
        onPress={() => void endCall(callEngine)}
      />
    </View>
  );
}

/**
 * The deck stays mounted when it is over, so the room of its end button remains.
 */
const styles = StyleSheet.create({
  deck: {
    alignItems: 'center',
    gap: spacing.medium,
    padding: spacing.medium,
    borderRadius: 30,
    backgroundColor: 'rgba(8,15,30,0.84)',
  },
  over: { opacity: 0 },
  row: { flexDirection: 'row', alignSelf: 'stretch', justifyContent: 'space-evenly' },
});
