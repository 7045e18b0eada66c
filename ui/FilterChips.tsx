import { StyleSheet } from 'react-native';

import { Chip } from './Chip';
import { RevealingRow } from './RevealingRow';
import { spacing } from './theme';

interface FilterChipsProps<Value extends string> {
  /** For screen readers: what is chosen here. */
  label?: string;
  filters: readonly { value: Value; label: string }[];
  chosen: Value;
  onChoose: (value: Value) => void;
}

/** Filters the list below it, on one line. */
export const FilterChips = <Value extends string>({
  label,
  filters,
  chosen,
  onChoose,
}: FilterChipsProps<Value>) => (
  <RevealingRow
    accessibilityRole="radiogroup"
    accessibilityLabel={label}
    chosen={filters.findIndex(({ value }) => value === chosen)}
    style={styles.row}
    contentContainerStyle={styles.chips}
  >
    {filters.map(({ value, label: name }) => (
      <Chip key={value} label={name} selected={value === chosen} onPress={() => onChoose(value)} />
    ))}
  </RevealingRow>
);

const styles = StyleSheet.create({
  // Scrolls up to the edges of the screen.
  row: { flexGrow: 0, marginHorizontal: -spacing.gutter },
  // Chips are lower than a finger is wide, and take touches around them.
  chips: { gap: spacing.small, paddingVertical: 5, paddingHorizontal: spacing.gutter },
});
