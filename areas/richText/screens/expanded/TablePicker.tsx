/*
 * Draws a heading with an Insert button above a grid of cells, where a press on a cell picks the
 * table's size. The picker holds no state: the size comes from the owner, a press reports a new
 * one through onChange, and that size must be passed back in before the grid and the words change.
 * onInsert carries no size, so the owner has to insert the one it last passed in.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';

export interface TableSize {
  rows: number;
  cols: number;
}

interface TablePickerProps {
  size: TableSize;
  onChange: (size: TableSize) => void;
  onInsert: () => void;
}

/**
 * The bounds of the grid, so a press reports from 1 by 1 up to 5 by 6. A larger size passed in
 * just lights every cell.
 */
const mostRows = 5;
const mostColumns = 6;

/** Chooses how large a new table is. */
export function TablePicker({ size: { rows, cols }, onChange, onInsert }: TablePickerProps) {
  const colors = useColors();
  return (
    <View style={styles.picker}>
      <View style={styles.heading}>
        <View style={styles.words}>
          <Text variant="strong">Insert table</Text>
          <Text variant="note" color="mutedText">
            {rows} rows × {cols} columns
          </Text>
        </View>
        <Button compact label="Insert" onPress={onInsert} />
      </View>
      <View>
        {Array.from({ length: mostRows }, (_, row) => (
          <View key={row} style={styles.row}>
            {Array.from({ length: mostColumns }, (_, column) => {
              // Cells count from 0 and sizes from 1: at 2 rows by 3 columns, rows 0 and 1 and
              // columns 0 to 2 are lit, six cells in all.
              const isWithin = row < rows && column < cols;
              return (
                <Touchable
                  key={column}
                  feedback="fade"
                  accessibilityLabel={`${row + 1} by ${column + 1} table`}
                  aria-pressed={isWithin}
                  onPress={() => onChange({ rows: row + 1, cols: column + 1 })}
                  style={styles.cellArea}
                >
                  <View
                    style={[
                      styles.cell,
                      isWithin
                        ? { backgroundColor: colors.accentSoft, borderColor: colors.accent }
                        : { borderColor: colors.outline },
                    ]}
                  />
                </Touchable>
              );
            })}
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  picker: { gap: spacing.small, paddingHorizontal: spacing.medium, paddingVertical: spacing.tiny },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1, minWidth: 0 },
  row: { flexDirection: 'row' },
  // Without gaps: a finger between two cells still finds one.
  cellArea: { flex: 1, height: 30, padding: 2 },
  cell: { flex: 1, borderWidth: 1, borderRadius: 5 },
});
