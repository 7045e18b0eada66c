/*
 * Lets the person set the size of a blank card with two orientation chips and two number fields.
 * It holds no state: an edit goes out through onChange as a partial draft, and the owner has to
 * merge it and pass the whole draft back down. A chip sends orientation, width and height
 * together, so it overwrites sizes already typed. Typing sends one text alone and leaves the
 * orientation as it is.
 */
import { StyleSheet, View } from 'react-native';

import { Chip } from '@/ui/Chip';
import { SectionLabel } from '@/ui/SectionLabel';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { blankLook, type Draft } from './draft';

interface BlankSizeProps {
  draft: Draft;
  /**
   * Sizes travel as typed text, so an empty or half-typed field is a valid value here. Pressing
   * Portrait sends the orientation with '600' and '1050'.
   */
  onChange: (part: Partial<Draft>) => void;
}

export function BlankSize({ draft, onChange }: BlankSizeProps) {
  return (
    <View style={styles.group}>
      <SectionLabel>F.04 — BLANK CARD DIMENSIONS</SectionLabel>
      <View style={styles.row}>
        <Chip
          label="Landscape"
          selected={draft.orientation === 'landscape'}
          onPress={() => onChange(blankLook('landscape'))}
        />
        <Chip
          label="Portrait"
          selected={draft.orientation === 'portrait'}
          onPress={() => onChange(blankLook('portrait'))}
        />
      </View>
      <View style={styles.row}>
        <View style={styles.fill}>
          <TextField
            label="Width px"
            accessibilityLabel="Blank card width pixels"
            placeholder="Width px"
            keyboardType="number-pad"
            value={draft.width}
            onChangeText={(width) => onChange({ width })}
          />
        </View>
        <View style={styles.fill}>
          <TextField
            label="Height px"
            accessibilityLabel="Blank card height pixels"
            placeholder="Height px"
            keyboardType="number-pad"
            value={draft.height}
            onChangeText={(height) => onChange({ height })}
          />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  group: { gap: spacing.snug },
  row: { flexDirection: 'row', gap: spacing.small },
  fill: { flex: 1 },
});
