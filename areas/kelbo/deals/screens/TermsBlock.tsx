/*
 * Lays out commercial terms for reading, from the scope down to a total with the caller's own
 * words before it. Amounts arrive in minor units and go through `money` with the one currency of
 * the terms, so 1500 reads as 1.500 in KWD but as 1,500 in JPY. `Moment` is the matching line for
 * a date, which callers place below the block themselves.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import type { CommercialTerms } from '@/contract/kelbo/terms';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { money } from '../terms';

interface TermsBlockProps {
  terms: CommercialTerms;
  /** Before the total. */
  total: string;
}

/** What one side offers, or both have agreed on. */
export function TermsBlock({ terms, total }: TermsBlockProps) {
  const colors = useColors();
  // `amountMinor` is shown as it came and isn't added up from the lines here.
  const { scope, deliveryTerms, currency, lines, amountMinor } = terms;
  return (
    <View style={styles.terms}>
      <Text color="softText">{scope}</Text>
      <Text variant="note" color="mutedText">
        {deliveryTerms}
      </Text>
      {lines.map(({ label, quantity, unitAmountMinor }, index) => (
        <Text key={index} variant="note">
          {`${label} · `}
          <Text variant="note" color="mutedText">
            {`${quantity} × ${money(unitAmountMinor, currency)}`}
          </Text>
        </Text>
      ))}
      <View accessible style={[styles.total, { borderColor: colors.border }]}>
        <Text variant="strong" color="softText">
          {total}
        </Text>
        <Text variant="heading" style={styles.amount}>
          {money(amountMinor, currency)}
        </Text>
      </View>
    </View>
  );
}

/** "Valid until 10 Nov 2026, 18:00", or nothing without a moment. */
export const Moment = ({ words, moment }: { words: string; moment: string }) =>
  moment ? (
    <Text variant="note" color="mutedText">{`${words} ${formatMoment(moment)}`}</Text>
  ) : null;

/**
 * A long amount wraps below its label or shrinks instead of running out of the row. The border
 * colour is missing here because it depends on the theme and is set while rendering.
 */
const styles = StyleSheet.create({
  terms: { gap: spacing.small },
  total: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: spacing.small,
    marginTop: spacing.tiny,
    paddingTop: spacing.snug,
    borderTopWidth: 1,
  },
  amount: { flexShrink: 1, fontVariant: ['tabular-nums'] },
});
