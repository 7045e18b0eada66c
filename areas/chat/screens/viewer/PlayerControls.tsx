/*
 * Draws the seek bar, times, play buttons and options for a sound or video. All that it shows
 * comes from the viewer's store and each press goes to one of the viewer's methods, so a button
 * changes its look only once the store has changed.
 */
import { useRef } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, sizes, spacing, useColors } from '@/ui/theme';
import { formatNoteDuration, mediaTypeOf } from '../../media/attachment';
import { progressOf, type Viewer } from '../../viewer/viewer';

/** For sounds and videos. */
export function PlayerControls({ viewer }: { viewer: Viewer }) {
  const colors = useColors();
  // There may be no player or status yet. The play button is then disabled and greyed, while the
  // other controls can still be pressed.
  const { item, player, status, rate, isMuted, isRepeating, fits } = useStore(viewer.store);
  // The strict comparison makes a missing status count as not playing.
  const isPlaying = status?.isPlaying === true;
  return (
    <View style={styles.controls}>
      <SeekBar share={progressOf(status)} onSeek={viewer.seek} />
      <View style={styles.times}>
        <Text variant="caption" color="mutedText" style={styles.time}>
          {formatNoteDuration(status?.position)}
        </Text>
        <Text variant="caption" color="mutedText" style={styles.time}>
          {formatNoteDuration(status?.duration)}
        </Text>
      </View>
      <View style={styles.row}>
        <IconButton
          icon="play-back"
          label="Back ten seconds"
          color="text"
          onPress={() => viewer.skip(-1)}
        />
        <Touchable
          accessibilityLabel={isPlaying ? 'Pause' : 'Play'}
          disabled={!player}
          feedback="fade"
          onPress={() => void viewer.play()}
          style={[styles.play, { backgroundColor: player ? colors.accent : colors.pressed }]}
        >
          <Icon
            name={isPlaying ? 'pause' : 'play'}
            size={28}
            color={player ? 'onAccent' : 'disabledText'}
          />
        </Touchable>
        <IconButton
          icon="play-forward"
          label="Forward ten seconds"
          color="text"
          onPress={() => viewer.skip(1)}
        />
      </View>
      <View style={styles.row}>
        <Option label={`${rate}×`} onPress={viewer.changeRate} />
        <Option
          label="Repeat"
          color={isRepeating ? 'accent' : 'softText'}
          onPress={viewer.toggleRepeating}
        />
        <Option label={isMuted ? 'Unmute' : 'Mute'} onPress={viewer.toggleMuted} />
        {mediaTypeOf(item) === 'video' && (
          <Option label={fits ? 'Fit' : 'Fill'} onPress={viewer.toggleFit} />
        )}
      </View>
    </View>
  );
}

/**
 * Works with shares from 0 to 1 both ways, so it needs no knowledge of the duration. The touch
 * area is taller than the thin track, and the track ignores touches so that locationX is measured
 * from the outer view and not from the coloured part.
 */
function SeekBar({ share, onSeek }: { share: number; onSeek: (share: number) => void }) {
  const colors = useColors();
  // Kept in a ref because only the touch handler reads it, so a new layout needs no render. It
  // begins at 1 so that a touch before the first layout doesn't divide by zero.
  const width = useRef(1);
  // Runs for the first touch and for each move. On a bar 200 wide, a touch at 50 gives 0.25; a
  // finger dragged to 230 or -10 is held at 1 or 0.
  const seek = ({ nativeEvent }: GestureResponderEvent) =>
    onSeek(Math.min(Math.max(0, nativeEvent.locationX / width.current), 1));
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel="Seek playback"
      accessibilityValue={{ min: 0, max: 100, now: Math.round(share * 100) }}
      onLayout={({ nativeEvent }) => {
        // A layout of zero width falls back to 1, for the sake of the same division.
        width.current = nativeEvent.layout.width || 1;
      }}
      onStartShouldSetResponder={() => true}
      onResponderGrant={seek}
      onResponderMove={seek}
      style={styles.seek}
    >
      <View style={[styles.track, { backgroundColor: colors.outline }]}>
        <View style={[styles.done, { width: `${share * 100}%`, backgroundColor: colors.accent }]} />
      </View>
    </View>
  );
}

/**
 * The color is a name from the theme, not a colour value.
 */
interface OptionProps {
  label: string;
  color?: keyof Colors;
  onPress: () => void;
}

const Option = ({ label, color = 'softText', onPress }: OptionProps) => (
  <Touchable onPress={onPress} style={styles.option}>
    <Text variant="label" color={color}>
      {label}
    </Text>
  </Touchable>
);

/**
 * Digits of equal width keep the times from shifting as they count. The negative margin pulls them
 * up into the seek bar's touch area, which is much taller than its track.
 */
const styles = StyleSheet.create({
  controls: { paddingHorizontal: spacing.gutter },
  seek: { height: sizes.touch, justifyContent: 'center' },
  track: { height: 4, borderRadius: 2, overflow: 'hidden', pointerEvents: 'none' },
  done: { height: 4 },
  times: { flexDirection: 'row', justifyContent: 'space-between', marginTop: -8 },
  time: { fontVariant: ['tabular-nums'] },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.medium,
    marginTop: spacing.small,
  },
  play: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 30,
  },
  option: {
    minWidth: 56,
    minHeight: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.small,
    borderRadius: radii.medium,
  },
});
