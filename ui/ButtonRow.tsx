import { Children, isValidElement, type PropsWithChildren, type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { spacing, typeScale } from './theme';

const gap = 10;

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
  const padding = 2 * (compact ? spacing.medium : spacing.gutter) + (icon ? 28 : 0);
  return label.length * fontSize * fontScale * 0.5 + padding;
}

/** Buttons side by side, equally wide if the labels allow it. They stack when a label would have to wrap. */
export function ButtonRow({ children }: PropsWithChildren) {
  const { width, fontScale } = useWindowDimensions();
  const [room, setRoom] = useState(width - 2 * spacing.gutter);
  const buttons = Children.toArray(children);
  const share = (room - gap * (buttons.length - 1)) / buttons.length;
  const areEqual = buttons.every((button) => widthOf(button, fontScale) <= share);
  return (
    <View style={styles.row} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      {buttons.map((button, index) => (
        <View
          key={isValidElement(button) ? button.key : index}
          style={areEqual ? styles.equal : styles.cell}
        >
          {button}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap },
  cell: { flexGrow: 1, minWidth: '46%', maxWidth: '100%' },
  equal: { flex: 1 },
});
