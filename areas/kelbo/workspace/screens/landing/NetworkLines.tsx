/*
 * Draws a decorative net of thin lines and dots that takes no touches. Points given as shares are
 * scaled to pixels, the middle is added after them, and each pair of indices becomes a
 * one-pixel-high view turned into place. The container is shifted so that the middle of the net,
 * not of the picture, lands on the centre of the parent.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { useColors } from '@/ui/theme';

/** In shares of the width and of the height of the picture. */
const points: [x: number, y: number][] = [
  [-0.02, 0.36],
  [0.1, 0.5],
  [0.28, 0.38],
  [0.34, 0.13],
  [0.61, 0.18],
  [0.74, 0.41],
  [0.86, 0.17],
  [0.9, 0.57],
  [1.02, 0.52],
  [0.14, 0.88],
  [0.85, 0.92],
];

/**
 * Indices into `places`, which is `points` followed by the middle, so 11 is the middle. Another
 * point would shift that number.
 */
const lines: [from: number, to: number][] = [
  [0, 1],
  [1, 2],
  [2, 3],
  [3, 4],
  [4, 5],
  [5, 6],
  [5, 7],
  [7, 8],
  [1, 9],
  [7, 10],
  [2, 11],
  [4, 11],
  [5, 11],
  [9, 11],
  [10, 11],
];

const height = 270;
const middle = { x: 0.5, y: 0.62 };

/** A faint net that meets in the middle of what lies around it. */
export function NetworkLines() {
  const { width: screen } = useWindowDimensions();
  const width = Math.min(screen, 640);
  const backgroundColor = useColors().border;
  const places = [...points, [middle.x, middle.y] as const].map(([x, y]) => ({
    x: x * width,
    y: y * height,
  }));
  return (
    <View aria-hidden style={[styles.picture, { width, marginLeft: -width * middle.x }]}>
      {lines.map(([from, to]) => {
        const [a, b] = [places[from], places[to]];
        if (!a || !b) return null;
        // A view turns about its centre, so the line is first laid flat around the midpoint. From
        // (0, 0) to (30, 40) the length is 50 and `left` is -10, which puts the centre at x = 15.
        const length = Math.hypot(b.x - a.x, b.y - a.y);
        const rotate = `${Math.atan2(b.y - a.y, b.x - a.x)}rad`;
        return (
          <View
            key={`${from}-${to}`}
            style={[
              styles.line,
              {
                left: (a.x + b.x - length) / 2,
                top: (a.y + b.y) / 2,
                width: length,
                backgroundColor,
                transform: [{ rotate }],
              },
            ]}
          />
        );
      })}
      {places.map(({ x, y }) => (
        <View key={x} style={[styles.dot, { left: x - 3, top: y - 3, backgroundColor }]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  picture: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    height,
    marginTop: -height * middle.y,
    opacity: 0.6,
    // The outer ends lie beside the screen, which must not get wider by them.
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  line: { position: 'absolute', height: 1 },
  dot: { position: 'absolute', width: 6, height: 6, borderRadius: 3 },
});
