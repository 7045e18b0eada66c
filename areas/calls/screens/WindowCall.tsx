/*
 * Draws the call for a window too small for controls: one main video, with the own camera in a
 * corner. Without a video it falls back to a single line of text.
 */
import { StyleSheet, View } from 'react-native';

import { VideoView } from '@/platform/calls/VideoView';
import { initials } from '@/ui/initials';
import { Text } from '@/ui/Text';
import { mainVideo } from '../layers/mainVideo';
import { useCallEngine } from './useCallEngine';

/** Fills the app while it is in the system's small window. Nothing in it can be pressed. */
export function WindowCall() {
  const state = useCallEngine((all) => all);
  const { localVideoTrack: ownCamera, isVideoCall, contact } = state;
  const isMirrored = state.cameraFacing === 'front';
  const isGoingOn = state.callState === 'connected' && isVideoCall;
  // `mainVideo` is asked only during a connected video call, so a track left over after the end
  // isn't shown.
  const video = isGoingOn ? mainVideo(state) : null;
  // Either the call goes on without a picture, which gives the contact's initials, or no connected
  // video call is left.
  if (!video) {
    return (
      <View style={[styles.window, styles.middle]}>
        <Text variant="title" numberOfLines={1} style={styles.words}>
          {isGoingOn ? initials(contact?.name ?? '') : 'Call ended'}
        </Text>
      </View>
    );
  }
  // The tracks are compared by identity. If the main video is the own camera, it is mirrored like
  // the preview would be, and the corner stays empty so that it doesn't appear twice.
  return (
    <View style={styles.window}>
      <VideoView track={video} fit="contain" isMirrored={video === ownCamera && isMirrored} />
      {ownCamera && video !== ownCamera && (
        <View style={styles.own}>
          <VideoView track={ownCamera} isMirrored={isMirrored} isOnTop />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000000' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  words: { color: '#FFFFFF' },
  own: {
    position: 'absolute',
    right: 6,
    bottom: 6,
    width: '28%',
    aspectRatio: 0.72,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: '#FFFFFF',
    borderRadius: 7,
  },
});
