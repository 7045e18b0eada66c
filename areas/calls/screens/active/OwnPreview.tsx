/*
 * Floats a small video that can be dragged within the window and pressed to swap.
 */
import { Animated, StyleSheet, useWindowDimensions } from 'react-native';

import type { VideoTrack } from '@/platform/calls/mediaRoom.types';
import { VideoView } from '@/platform/calls/VideoView';
import { Touchable } from '@/ui/Touchable';
import { darkColors, radii, spacing } from '@/ui/theme';
import { useDrag } from '@/ui/useDrag';

/**
 * Shared by the style and the drag limits, which would disagree if only one changed.
 */
const size = { width: 104, height: 150 };
/**
 * The gap that a drag leaves to the window's edges.
 */
const margin = 8;

interface OwnPreviewProps {
  track: VideoTrack;
  isMirrored: boolean;
  /** Its distance from the screen's upper edge. Null without a video that it could cover. */
  top: number | null;
  onPress: () => void;
}

/** The small video above the large one. */
export function OwnPreview({ track, isMirrored, top, onPress }: OwnPreviewProps) {
  const { width, height } = useWindowDimensions();
  // Limits are distances from the resting place, which is taken to be `spacing.snug` from the
  // right edge. In a window 844 high with `top` 100, it can move up 92 and down 844 - 150 - 100 -
  // 8 = 586. With a null `top` all limits are zero, so it stays in place.
  const drag = useDrag(
    top === null
      ? { left: 0, right: 0, up: 0, down: 0 }
      : {
          left: width - size.width - spacing.snug - margin,
          right: spacing.snug - margin,
          up: top - margin,
          down: height - size.height - top - margin,
        },
  );
  // The empty Touchable lies over the video to catch presses, and `unlessDragged` keeps a drag
  // from counting as one.
  return (
    <Animated.View
      {...drag.handlers}
      style={[styles.preview, top === null ? styles.atBottom : styles.atTop, drag.style]}
    >
      <VideoView track={track} isMirrored={isMirrored} isOnTop />
      <Touchable
        accessibilityLabel="Swap main and picture-in-picture video"
        onPress={drag.unlessDragged(onPress)}
        style={StyleSheet.absoluteFill}
      >
        {null}
      </Touchable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  preview: {
    ...size,
    position: 'absolute',
    right: 0,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.18)',
    borderRadius: radii.bubble,
    backgroundColor: darkColors.surface,
  },
  atTop: { top: 0 },
  /** Beside the name, as the avatar is above. */
  atBottom: { bottom: 0 },
});
