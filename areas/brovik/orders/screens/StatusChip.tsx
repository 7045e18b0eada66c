/*
 * Draws one status as a radio option, tinted in the status's own colour when chosen and neutral
 * otherwise. It holds no choice itself: the parent passes isChosen and reacts to onPress.
 */
import { StyleSheet } from 'react-native';

import { translucent } from '@/ui/colors';
import { Radio } from '@/ui/forms/Radio';
import { Text } from '@/ui/Text';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { colorOfStatus } from './statusColors';

interface StatusChipProps {
  status: string;
  label: string;
  isChosen: boolean;
  /** Shares the line with others. */
  isWide?: boolean;
  onPress: () => void;
}

/** Gives an order a status. That of the order has its colour. */
export function StatusChip({ status, label, isChosen, isWide = false, onPress }: StatusChipProps) {
  const colors = useColors();
  // This is the name of a theme colour. Text takes the name as it is, whereas the background needs
  // the value behind it, thinned to 18 percent.
  const color = colorOfStatus(status);
  return (
    <Radio
      isChosen={isChosen}
      onPress={onPress}
      style={[
        styles.chip,
        isWide ? styles.wide : styles.round,
        { backgroundColor: isChosen ? translucent(colors[color], 0.18) : colors.raised },
      ]}
    >
      <Text
        variant="label"
        color={isChosen ? color : 'softText'}
        maxFontSizeMultiplier={1.4}
        style={styles.label}
      >
        {label}
      </Text>
    </Radio>
  );
}

/**
 * Later styles win in the chip's style array, so the 14 of a round chip replaces the small
 * padding.
 */
const styles = StyleSheet.create({
  chip: {
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: sizes.touch,
    paddingHorizontal: spacing.small,
  },
  wide: { flex: 1, borderRadius: radii.medium },
  round: { paddingHorizontal: 14, borderRadius: radii.round },
  label: { textAlign: 'center' },
});
