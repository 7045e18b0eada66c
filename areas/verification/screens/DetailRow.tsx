/*
 * Draws a caption over its value as one row, which can be pressed only if it is given a handler.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';

interface DetailRowProps {
  label: string;
  value: string;
  /** Shown at the end if the row can be pressed. */
  trailing?: ReactNode;
  /** A line above, for all rows but the first. */
  separator?: boolean;
  onPress?: () => void;
}

export function DetailRow({ label, value, trailing, separator, onPress }: DetailRowProps) {
  const colors = useColors();
  const content = (
    <>
      <View style={styles.words}>
        <Text variant="caption" color="mutedText">
          {label}
        </Text>
        <Text variant="strong">{value}</Text>
      </View>
      {onPress && trailing}
    </>
  );
  // A false or undefined entry in a style array is ignored, so no separator means no border. The
  // colour is added here because it comes from a hook, which the static styles can't call.
  const style = [styles.row, separator && { borderTopWidth: 1, borderColor: colors.border }];
  // A row without an action is a plain View, so it gives no press feedback.
  if (!onPress) return <View style={style}>{content}</View>;
  return (
    <Touchable onPress={onPress} style={style}>
      {content}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: 64,
    paddingHorizontal: spacing.medium,
    paddingVertical: spacing.snug,
  },
  words: { flex: 1, gap: 2 },
});
