/*
 * Sets the asking price, whether buyers may bargain, and two private limits for bargaining. The
 * pricing mode steers the rest of the page: it selects the text about bargaining and decides
 * whether the two limits can be edited. The three amounts are kept in the form as text and share
 * one set of field props, made by amount.
 */
import { StyleSheet, View } from 'react-native';

import { typedWhole } from '@/base/money';
import { Choices } from '@/ui/forms/Choices';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { changeListing, type MarketListingFormState } from '../../../listings/listingForm';
import { useListingForm } from './useListingForm';

/**
 * "as const" keeps the values as the two literal modes, so that onChoose can pass them straight to
 * the form.
 */
const modes = [
  {
    value: 'bargainable',
    label: 'Bargainable (T/B)',
    note: 'Price visible; buyers can make offers.',
  },
  { value: 'fixed', label: 'Fixed', note: 'Stated price only; no bargaining.' },
] as const;

/**
 * Keyed by the same values as the modes above, which lets the form's mode look up its text
 * directly. A new mode needs an entry in both.
 */
const bargaining = {
  bargainable: {
    state: 'ENABLED',
    note: 'Buyers can open a Market bargain on this listing. Final price is concluded through the governed Market bargain flow.',
  },
  fixed: {
    state: 'DISABLED',
    note: 'Buyers will see the stated selling price and cannot submit counter offers on this listing.',
  },
};

/**
 * The form fields that hold an amount. Their names are used as keys, both to read the value and to
 * write it.
 */
type Amount = 'askingPrice' | 'minimumPrice' | 'autoDeclineBelow';

export function PriceStep() {
  const workspace = useWorkspace();
  const colors = useColors();
  const form = useListingForm();
  const change = (changes: Partial<MarketListingFormState>) => changeListing(workspace, changes);
  // Fixed pricing dims and locks the two limits but does not clear them here, so amounts typed
  // before are still in the fields after a change back to bargaining.
  const isFixed = form.pricingMode === 'fixed';
  const { state, note } = bargaining[form.pricingMode];
  // Whole naira.
  const amount = (name: Amount) => ({
    placeholder: '0',
    inputMode: 'numeric' as const,
    value: form[name],
    // The name becomes the key of the change, so amount('minimumPrice') writes only minimumPrice.
    // Each edit passes through typedWhole before it is stored, and the field shows the stored
    // text, not the raw input.
    onChangeText: (text: string) => change({ [name]: typedWhole(text) }),
  });
  return (
    <Section
      title="Price Information"
      note="Set the T/B selling price and choose whether bargaining is allowed."
    >
      <MoneyField large label="ASKING PRICE" {...amount('askingPrice')} />
      <Text variant="overline" color="mutedText">
        PRICING MODE
      </Text>
      <Choices<'bargainable' | 'fixed'>
        choices={modes}
        chosen={form.pricingMode}
        onChoose={(pricingMode) => change({ pricingMode })}
      />
      <View style={[styles.box, { backgroundColor: colors.raised }]}>
        <Text variant="label">{`Bargain Feature: ${state}`}</Text>
        <Text variant="note" color="softText">
          {note}
        </Text>
      </View>
      <View style={[styles.limits, isFixed && styles.dimmed]}>
        <MoneyField
          label="MINIMUM ACCEPTABLE PRICE"
          editable={!isFixed}
          {...amount('minimumPrice')}
        />
        <MoneyField
          label="AUTO-DECLINE BELOW"
          editable={!isFixed}
          {...amount('autoDeclineBelow')}
        />
        <Text variant="caption" color="mutedText">
          Buyers never see these two amounts. Who offers less than the second one is told at once
          that you decline.
        </Text>
      </View>
    </Section>
  );
}

/**
 * The opacity applies to the whole group of limits, the explanation beneath them included.
 */
const styles = StyleSheet.create({
  box: { gap: 2, padding: 14, borderRadius: radii.medium },
  limits: { gap: spacing.snug },
  dimmed: { opacity: 0.5 },
});
