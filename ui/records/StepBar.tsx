import { StyleSheet, View } from 'react-native';

import { mixColours } from '@/base/mixColours';
import { spacing, useColors } from '../theme';

interface StepBarProps {
  /** Whether each step is done. */
  steps: readonly boolean[];
  /** The step that shows, from 0. */
  open: number;
}

/** How far a long form has come. Say it in words too, such as "5 of 9". */
export function StepBar({ steps, open }: StepBarProps) {
  const colors = useColors();
  const done = mixColours(colors.surface, colors.accent, 0.42);
  return (
    <View aria-hidden style={styles.bar}>
      {steps.map((isDone, index) => (
        <View
          key={index}
          style={[
            styles.step,
            {
              backgroundColor: index === open ? colors.accent : isDone ? done : colors.pressed,
            },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flex: 1, flexDirection: 'row', gap: spacing.tiny },
  step: { flex: 1, height: 6, borderRadius: 3 },
});
