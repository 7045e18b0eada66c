/*
 * Shows a number between two buttons that ask the parent for one less or one more. The parent
 * holds the number, and nothing changes until it passes a new value.
 */
import { StyleSheet, View } from 'react-native';

import { IconButton } from '../IconButton';
import { Text } from '../Text';
import { radii, spacing, useColors } from '../theme';

interface StepperProps {
  label: string;
  value: number;
  /**
   * The lower button is disabled from here down: with 0, a value of 1 can still go to 0, but no
   * further. There is no upper limit.
   */
  min?: number;
  onChange: (value: number) => void;
}

/** A small number, which changes by one. */
export function Stepper({ label, value, min = 0, onChange }: StepperProps) {
  const colors = useColors();
  return (
    <View style={styles.line}>
      <Text style={styles.label}>{label}</Text>
      <View style={[styles.stepper, { backgroundColor: colors.surface }]}>
        <IconButton
          icon="remove"
          label={`${label}: one less`}
          size={20}
          disabled={value <= min}
          onPress={() => onChange(value - 1)}
        />
        <Text
          variant="heading"
          accessibilityRole="none"
          accessibilityLiveRegion="polite"
          style={styles.value}
        >
          {value}
        </Text>
        <IconButton
          icon="add"
          label={`${label}: one more`}
          size={20}
          onPress={() => onChange(value + 1)}
        />
      </View>
    </View>
  );
}

/**
 * The least width of the number keeps the buttons in place when 9 becomes 10.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  label: { flex: 1 },
  stepper: { flexDirection: 'row', alignItems: 'center', borderRadius: radii.medium },
  value: { minWidth: 32, textAlign: 'center' },
});
