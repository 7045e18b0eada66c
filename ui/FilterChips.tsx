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
  /** How far the row stands from the edges up to which it scrolls. */
  margin?: number;
}

/** Filters the list below it, on one line. */
export const FilterChips = <Value extends string>({
  label,
  filters,
  chosen,
  onChoose,
  margin = spacing.gutter,
}: FilterChipsProps<Value>) => (
  <RevealingRow
    accessibilityRole="radiogroup"
    accessibilityLabel={label}
    chosen={filters.findIndex(({ value }) => value === chosen)}
    style={[styles.row, { marginHorizontal: -margin }]}
    contentContainerStyle={[styles.chips, { paddingHorizontal: margin }]}
  >
    {filters.map(({ value, label: name }) => (
      <Chip key={value} label={name} selected={value === chosen} onPress={() => onChoose(value)} />
    ))}
  </RevealingRow>
);

const styles = StyleSheet.create({
  row: { flexGrow: 0 },
  // Chips are lower than a finger is wide, and take touches around them.
  chips: { gap: spacing.small, paddingVertical: 5 },
});
