import {
  Children,
  createContext,
  isValidElement,
  type PropsWithChildren,
  type ReactNode,
  useState,
} from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { spacing, typeScale } from './theme';

const gap = 10;

/** There, buttons are wider than their labels anyway, and need less room at the sides. */
export const IsInRow = createContext(false);

interface ButtonWords {
  label?: string;
  icon?: string;
  compact?: boolean;
}

/** About how wide a button has to be for its label to stay on one line. */
function widthOf(button: ReactNode, fontScale: number): number {
  const { label, icon, compact }: ButtonWords = isValidElement<ButtonWords>(button)
    ? button.props
    : {};
  // Only buttons themselves tell what they say.
  if (!label) return Infinity;
  const { fontSize } = typeScale[compact ? 'label' : 'strong'];
  const others = 2 * spacing.snug + (icon ? 28 : 0);
  return label.length * fontSize * fontScale * 0.54 + others;
}

/**
 * Buttons side by side, equally wide if the labels allow it: all of them, else two on a line. They stack when
 * a label would have to wrap.
 */
export function ButtonRow({ children }: PropsWithChildren) {
  const { width, fontScale } = useWindowDimensions();
  const [room, setRoom] = useState(width - 2 * spacing.gutter);
  const buttons = Children.toArray(children);
  const fit = (perLine: number) =>
    buttons.every((button) => widthOf(button, fontScale) <= (room - gap * (perLine - 1)) / perLine);
  const cell = fit(buttons.length) ? styles.equal : fit(2) ? styles.half : styles.cell;
  return (
    <View style={styles.row} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      {buttons.map((button, index) => (
        <View key={isValidElement(button) ? button.key : index} style={cell}>
          <IsInRow value={true}>{button}</IsInRow>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap },
  cell: { flexGrow: 1, minWidth: '46%', maxWidth: '100%' },
  half: { flexGrow: 1, flexBasis: '46%' },
  equal: { flex: 1 },
});
