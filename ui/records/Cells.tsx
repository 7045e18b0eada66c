import { type PropsWithChildren, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '../Card';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { type Colors, spacing, useColors } from '../theme';
import { useIsNarrow } from '../useIsNarrow';

/** Figures and facts side by side in one card, cut by lines. */
export function Cells({ children }: PropsWithChildren) {
  const colors = useColors();
  return (
    <Card padded={false}>
      <View style={[styles.cells, { backgroundColor: colors.border }]}>{children}</View>
    </Card>
  );
}

interface CellProps {
  label?: string;
  value?: string | number;
  /** For the figure or the date that counts. */
  large?: boolean;
  color?: keyof Colors;
  /** Takes a whole line. */
  wide?: boolean;
  /** At the right end: what can be done with it. */
  trailing?: ReactNode;
  onPress?: () => void;
  /** Below, or in place of a fact. */
  children?: ReactNode;
}

export function Cell({
  label,
  value,
  large = false,
  color,
  wide,
  trailing,
  onPress,
  children,
}: CellProps) {
  const colors = useColors();
  // Half a line is too little for a long amount in large letters.
  const isWide = (useIsNarrow(300) && String(value ?? '').length > 8) || wide;
  const style = [styles.cell, isWide && styles.wide, { backgroundColor: colors.surface }];
  const words = (
    <>
      {Boolean(label) && (
        <Text variant="caption" color="mutedText">
          {label}
        </Text>
      )}
      {value !== undefined && (
        <Text variant={large ? 'heading' : 'strong'} accessibilityRole="none" color={color}>
          {value}
        </Text>
      )}
      {children}
    </>
  );
  const content = trailing ? (
    <View style={styles.line}>
      <View style={styles.words}>{words}</View>
      {trailing}
    </View>
  ) : (
    words
  );
  return onPress ? (
    <Touchable onPress={onPress} style={style}>
      {content}
    </Touchable>
  ) : (
    <View style={style}>{content}</View>
  );
}

const styles = StyleSheet.create({
  cells: { flexDirection: 'row', flexWrap: 'wrap', gap: 1 },
  cell: {
    flexGrow: 1,
    flexBasis: '40%',
    minWidth: 0,
    paddingVertical: spacing.snug,
    paddingHorizontal: spacing.medium,
  },
  wide: { flexBasis: '100%' },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  words: { flex: 1, minWidth: 0 },
});
