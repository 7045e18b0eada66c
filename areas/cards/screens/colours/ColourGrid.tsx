/*
 * Shows the visual colours as a grid of seven rows with twelve cells each, and hands the touched
 * colour to the caller.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { Touchable } from '@/ui/Touchable';
import { radii } from '@/ui/theme';
import { visualColours } from '../../colours/palettes';

interface ColourGridProps {
  disabled?: boolean;
  onChoose: (colour: string) => void;
}

/**
 * Cut once, when the module loads. Row 0 takes places 0 to 11 and row 6 takes 72 to 83, so a
 * colour beyond the 84th would need another row to be seen.
 */
const rows = Array.from({ length: 7 }, (_, row) => visualColours.slice(row * 12, row * 12 + 12));

/** Colours to choose by eye. */
export const ColourGrid = memo(function ColourGrid({ disabled, onChoose }: ColourGridProps) {
  return (
    <View style={styles.grid}>
      {rows.map((colours) => (
        <View key={colours[0]} style={styles.row}>
          {colours.map((colour) => (
            <Touchable
              key={colour}
              feedback="fade"
              accessibilityLabel={`Select visual colour ${colour}`}
              disabled={disabled}
              onPress={() => onChoose(colour)}
              style={[styles.cell, { backgroundColor: colour }]}
            >
              {null}
            </Touchable>
          ))}
        </View>
      ))}
    </View>
  );
});

/**
 * Cells share the width equally, and the hidden overflow clips those in the corners to the rounded
 * edge.
 */
const styles = StyleSheet.create({
  grid: { borderRadius: radii.small, overflow: 'hidden' },
  row: { flexDirection: 'row' },
  cell: { flex: 1, height: 30 },
});
