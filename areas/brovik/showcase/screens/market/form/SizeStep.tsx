/*
 * Records a standard size, the unit, the measurements and a note on the fit. Every edit goes
 * straight into the form through changeListing. The measurement fields are not listed here but
 * come from measurementFields, which the saving module provides, so the inputs follow that list,
 * and each is stored under its key as text.
 */
import { StyleSheet, View } from 'react-native';

import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { changeListing } from '../../../listings/listingForm';
import { measurementFields } from '../../../listings/saveListing';
import { useListingForm } from './useListingForm';

/**
 * "Custom" is stored like the other sizes. ReviewStep shows the same word when no size has been
 * chosen.
 */
const sizes = ['XS', 'S', 'M', 'L', 'XL', 'XXL', '3XL', 'Custom'];
/**
 * The values are the two literal units of the form. The chosen one is also shown at the end of
 * each measurement field.
 */
const units = [
  { value: 'cm', label: 'cm' },
  { value: 'in', label: 'in' },
] as const;

export function SizeStep() {
  const workspace = useWorkspace();
  // The measurements are one object, so an edit copies the others and replaces a single key;
  // passing only that key would drop the rest. A comma becomes a point and other characters go:
  // "102,5" is stored as "102.5" and "40 cm" as "40". Choosing another unit passes on the unit
  // alone, without converting numbers here. A key without a value shows as an empty field.
  const { sizePreset, measurementUnit, measurements, fitNote } = useListingForm();
  return (
    <Section
      title="Size & Measurements"
      note="Use a standard size and add the actual garment measurements where known."
    >
      <ChipChoices
        caption="STANDARD SIZE"
        choices={sizes.map((size) => ({ value: size, label: size }))}
        chosen={sizePreset}
        onChoose={(size) => changeListing(workspace, { sizePreset: size })}
      />
      <ChipChoices<'cm' | 'in'>
        caption="MEASUREMENT UNIT"
        choices={units}
        chosen={measurementUnit}
        onChoose={(unit) => changeListing(workspace, { measurementUnit: unit })}
      />
      <View style={styles.fields}>
        {measurementFields.map(({ key, label }) => (
          <View key={key} style={styles.field}>
            <TextField
              label={label}
              placeholder="—"
              inputMode="decimal"
              value={measurements[key] ?? ''}
              right={
                <Text variant="note" color="mutedText">
                  {measurementUnit}
                </Text>
              }
              onChangeText={(text) =>
                changeListing(workspace, {
                  measurements: {
                    ...measurements,
                    [key]: text.replace(',', '.').replace(/[^\d.]/g, ''),
                  },
                })
              }
            />
          </View>
        ))}
      </View>
      <TextField
        label="Fit note (optional)"
        placeholder="e.g. slim fit, relaxed fit"
        value={fitNote}
        onChangeText={(text) => changeListing(workspace, { fitNote: text })}
      />
    </Section>
  );
}

/**
 * With a basis of 40% two fields fit in a row and a third wraps, and growing fills the space left
 * over. A single field on the last row takes its full width.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  field: { flexGrow: 1, flexBasis: '40%' },
});
