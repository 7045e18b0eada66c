/*
 * Draws a call over the locked app with only the controls that work without unlocking: mute,
 * camera, speaker and end. Everything shown comes from the engine's state, and each press goes to
 * a control that changes that state, which then redraws the buttons. There is no way from here to
 * the panels, the chat or a minimised call.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { VideoView } from '@/platform/calls/VideoView';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { darkColors, radii, spacing } from '@/ui/theme';
import { toggleCamera, toggleMute, toggleSpeaker } from '../engine/controls';
import { endCall } from '../engine/endCall';
import { callEngine } from '../phone/phoneEngine';
import { CallButton } from './CallButton';
import { CallStatus } from './CallStatus';
import { useCallEngine } from './useCallEngine';

/** The call on the lock screen. Covers the app, which stays locked. */
export function LockedCall() {
  // The view fills the whole display, so it has to keep clear of the system's bars itself.
  const { top, bottom } = useSafeAreaInsets();
  // Takes the whole state, so any change of the call renders this again.
  const call = useCallEngine((state) => state);
  // The own picture needs three things: a video call, a local track and a camera that isn't off.
  // It is mirrored for the front camera only, as people expect to see themselves as in a mirror.
  const { isVideoCall, isMuted, isCamOff, audioRoute, localVideoTrack } = call;
  // The first participant with a camera fills the background. In a group the others aren't shown
  // here, and if nobody has a camera the plain background stays.
  const camera = call.callParticipants.find((person) => person.camera)?.camera;
  const isSpeaker = audioRoute === 'speaker';
  // The buttons stay in place but are disabled once the call is over, so a late press can't act on
  // an ended call while its last status is still on display.
  const isOver = call.callState === 'ended' || call.callState === 'declined';
  // The order of the children is the order of drawing. The video comes first with its shade
  // directly on it, so that the name, status and buttons lie above both. The bottom padding is the
  // larger of the inset and 20: an inset of 34 gives 34, and none gives 20.
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: Math.max(bottom, 20) }]}>
      {isVideoCall && camera && (
        <View style={StyleSheet.absoluteFill}>
          <VideoView track={camera} />
          <View style={[StyleSheet.absoluteFill, styles.shade]} />
        </View>
      )}
      <View style={styles.heading}>
        <Icon name="lock-closed" size={16} color="accent" />
        <Text variant="overline" color="accent" style={styles.brand}>
          Orvanta call
        </Text>
      </View>
      <Text variant="display" numberOfLines={2} style={styles.centred}>
        {call.contact?.name || 'Orvanta call'}
      </Text>
      <CallStatus variant="body" />
      {isVideoCall && localVideoTrack && !isCamOff && (
        <View style={styles.preview}>
          <VideoView track={localVideoTrack} isMirrored={call.cameraFacing === 'front'} isOnTop />
        </View>
      )}
      <View style={styles.space} />
      <Text variant="note" color="softText" style={styles.centred}>
        Unlock your phone to use other features
      </Text>
      <View style={styles.buttons}>
        <CallButton
          icon={isMuted ? 'mic-off' : 'mic'}
          look={isMuted ? 'off' : 'plain'}
          size={58}
          disabled={isOver}
          label={isMuted ? 'Unmute' : 'Mute'}
          onPress={() => void toggleMute(callEngine)}
        />
        {isVideoCall && (
          <CallButton
            icon={isCamOff ? 'videocam-off' : 'videocam'}
            look={isCamOff ? 'off' : 'plain'}
            size={58}
            disabled={isOver}
            label="Toggle camera"
            onPress={() => void toggleCamera(callEngine)}
          />
        )}
        <CallButton
          icon={isSpeaker ? 'volume-high' : 'volume-low'}
          look={isSpeaker ? 'live' : 'plain'}
          size={58}
          disabled={isOver}
          label="Speaker"
          onPress={() => void toggleSpeaker(callEngine)}
        />
      </View>
      <CallButton
        icon="call"
        look="end"
        size={70}
        disabled={isOver}
        label="End call"
        onPress={() => void endCall(callEngine)}
      />
    </View>
  );
}

/**
 * `space` takes all the height left over, which pushes the buttons to the bottom edge. `preview`
 * is positioned absolutely and so doesn't move the name or the status.
 */
const styles = StyleSheet.create({
  screen: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    paddingHorizontal: spacing.gutter,
    backgroundColor: darkColors.background,
  },
  /** Keeps the words readable on any video. */
  shade: { backgroundColor: 'rgba(8,15,30,0.45)' },
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    marginTop: spacing.huge,
    marginBottom: spacing.medium,
  },
  brand: { letterSpacing: 3 },
  centred: { textAlign: 'center' },
  preview: {
    position: 'absolute',
    top: 150,
    right: spacing.medium,
    width: 100,
    height: 150,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: darkColors.text,
    borderRadius: radii.large,
  },
  space: { flex: 1 },
  buttons: { flexDirection: 'row', gap: 20, marginVertical: spacing.large },
});
