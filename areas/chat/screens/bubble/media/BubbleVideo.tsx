/*
 * Draws videos in the chat as still pictures with a play sign, either in a frame of the video's
 * own shape or as a round note with its length below. Both get the address from the same hook,
 * show the sign alone until it is there, and leave the playing to the viewer.
 */
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { VideoFrame } from '@/platform/media/VideoFrame';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { fitMediaSize } from '../../../media/attachment';
import { useChatScreen } from '../../chatContext';
import { useMediaAddress } from '../../useMediaAddress';
import { Frame } from './Frame';
import { MediaTouch } from './MediaTouch';
import { usePictureSize } from './usePictureSize';

/** Before the first frame is there. */
const unknownSize = { width: 252, height: 190 };

/** The first frame of a video. It plays in the viewer. */
export function BubbleVideo({ message }: { message: ChatMessage }) {
  const { previewMedia } = useChatScreen();
  // VideoFrame reports the size, which is kept by message id. A row that comes back therefore
  // starts with the right shape instead of the stand-by one.
  const [size, setSize] = usePictureSize(message);
  const address = useMediaAddress(message);
  return (
    <Frame
      message={message}
      label="Open video"
      onPress={() => previewMedia(message)}
      size={size ? fitMediaSize(size.width, size.height) : unknownSize}
    >
      {address && <VideoFrame address={address} onSize={setSize} />}
      <PlaySign />
    </Frame>
  );
}

/** The same as a circle. */
export function BubbleVideoNote({ message }: { message: ChatMessage }) {
  const { previewMedia } = useChatScreen();
  const address = useMediaAddress(message);
  // Milliseconds become whole seconds, at least one: 400 rounds to 0 and shows as 1s, 2600 shows
  // as 3s. A duration of zero or none stays falsy, and the label then has no length.
  const seconds = message.duration && Math.max(1, Math.round(message.duration / 1000));
  // Only the circle reacts to a press; the line below lies outside it. The circle has a fixed
  // size, so the frame's size is not asked for.
  return (
    <View style={styles.note}>
      <MediaTouch
        message={message}
        label="Open video note"
        onPress={() => previewMedia(message)}
        style={styles.circle}
      >
        {address && <VideoFrame address={address} />}
        <PlaySign />
      </MediaTouch>
      <View style={styles.line}>
        <Icon name="videocam-outline" size={16} color="bubbleNote" />
        <Text variant="caption" color="bubbleNote">
          Video note{seconds ? ` · ${seconds}s` : ''}
        </Text>
      </View>
    </View>
  );
}

/** White on a shade: it lies on whatever was filmed. */
const PlaySign = () => (
  <View style={styles.cover}>
    <View style={styles.sign}>
      <Icon name="play" size={24} style={styles.white} />
    </View>
  </View>
);

/**
 * Half of it is the corner radius, which makes the square a circle.
 */
const diameter = 188;

/**
 * The cover lets touches through to the picture beneath, so the play sign never swallows the
 * press. The padding on the left moves the triangle a little to the right, as its weight lies on
 * that side.
 */
const styles = StyleSheet.create({
  note: { alignItems: 'center', gap: spacing.small },
  circle: {
    width: diameter,
    height: diameter,
    borderRadius: diameter / 2,
    overflow: 'hidden',
    backgroundColor: 'rgba(0,0,0,0.25)',
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  white: { color: '#FFFFFF' },
  sign: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingLeft: 3,
    borderRadius: 24,
    backgroundColor: 'rgba(8,15,30,0.62)',
  },
});
