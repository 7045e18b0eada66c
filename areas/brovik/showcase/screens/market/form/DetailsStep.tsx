/*
 * Edits the quantity, condition, features, texts and status of a listing. The step keeps no state
 * of its own: it reads the form with useListingForm and sends each edit through change to
 * changeListing as just the fields concerned. The quantity is held as text, so that the field may
 * be empty while someone types, and becomes a number only for the two buttons beside it.
 */
import { StyleSheet, View } from 'react-native';

import { Chip } from '@/ui/Chip';
import { ChipChoices } from '@/ui/forms/Choices';
import { FieldLabel } from '@/ui/forms/FieldLabel';
import { IconButton } from '@/ui/IconButton';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { conditions, features, listingStatuses } from '../../../listings/choices';
import { changeListing, type MarketListingFormState } from '../../../listings/listingForm';
import { useListingForm } from './useListingForm';

/**
 * Serves both as the limit of the field and as the second number of its counter, such as 120/500,
 * so the two cannot differ.
 */
const maxDescription = 500;
const maxNote = 300;

export function DetailsStep() {
  const workspace = useWorkspace();
  const form = useListingForm();
  // Takes any part of the form's state, so a handler names the one field it edits and leaves out
  // the rest.
  const change = (changes: Partial<MarketListingFormState>) => changeListing(workspace, changes);
  // Builds a new array either way and leaves the form's own one untouched. A feature is added at
  // the end, so the order is that of the presses: with "A" and "B" chosen, pressing "A" leaves
  // "B", and pressing it again gives "B", "A". ReviewStep joins them in this order.
  const toggle = (feature: string) =>
    change({
      features: form.features.includes(feature)
        ? form.features.filter((each) => each !== feature)
        : [...form.features, feature],
    });
  // An empty field gives 0. "One piece more" then makes it 1, and "One piece less" takes 0 as 1,
  // subtracts to 0 and is lifted back to 1 by Math.max. From 5 the buttons lead to 6 and 4. The
  // field strips everything but digits as one types, which keeps signs and decimal points out of
  // this conversion.
  const pieces = Number(form.quantity);
  return (
    <Section title="Details" note="Number of pieces currently available.">
      <TextField
        label="Available Quantity *"
        inputMode="numeric"
        maxLength={6}
        value={form.quantity}
        onChangeText={(text) => change({ quantity: text.replace(/\D/g, '') })}
        style={styles.quantity}
        left={
          <IconButton
            icon="remove"
            label="One piece less"
            size={20}
            onPress={() => change({ quantity: String(Math.max(1, (pieces || 1) - 1)) })}
          />
        }
        right={
          <IconButton
            icon="add"
            label="One piece more"
            size={20}
            onPress={() => change({ quantity: String(pieces + 1) })}
          />
        }
      />
      <ChipChoices
        caption="Condition *"
        choices={conditions}
        chosen={form.condition}
        onChoose={(condition) => change({ condition })}
      />
      <View style={styles.features}>
        <View style={styles.label}>
          <FieldLabel label="Garment Features" aside="(optional)" />
        </View>
        {features.map((feature) => (
          <Chip
            key={feature}
            isMultiple
            label={feature}
            selected={form.features.includes(feature)}
            onPress={() => toggle(feature)}
          />
        ))}
      </View>
      <TextField
        multiline
        label="Description *"
        aside={`${form.description.length}/${maxDescription}`}
        maxLength={maxDescription}
        placeholder="Describe condition, finish, fit, design details and what the buyer should inspect..."
        value={form.description}
        onChangeText={(description) => change({ description })}
      />
      <TextField
        multiline
        label="Inspection Notes"
        aside="(optional)"
        maxLength={maxNote}
        placeholder="Additional information for buyers before viewing media..."
        value={form.inspectionNote}
        onChangeText={(inspectionNote) => change({ inspectionNote })}
      />
      <ChipChoices
        caption="Listing Status"
        choices={listingStatuses}
        chosen={form.listingStatus}
        onChoose={(listingStatus) => change({ listingStatus })}
      />
    </Section>
  );
}

/**
 * The label takes a full row of the wrapping container, so the chips begin beneath it.
 */
const styles = StyleSheet.create({
  quantity: { textAlign: 'center' },
  features: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
  label: { width: '100%' },
});
