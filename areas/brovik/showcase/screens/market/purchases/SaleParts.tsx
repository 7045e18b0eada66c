/*
 * Draws a market sale the same way for buyer and seller: title, status, amount and a bar for each
 * fulfilment step. The status drives both the colour of the label and the number of lit bars.
 * Callers supply the rest of the note and put their own controls in as children, below the
 * progress. The small helpers for colour and delivery also serve the detail pages.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { ownDirection, Text } from '@/ui/Text';
import { type Colors, spacing, useColors } from '@/ui/theme';
import { formatAmount } from '../../../../records/money/formatAmount';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import {
  type FulfilmentStep,
  fulfilmentSteps,
  stepInWords,
  titleOfSale,
} from '../../../purchases/agreements';

/**
 * Lists just the exceptions. The keys are plain strings, so the compiler won't point out a status
 * that has no entry here.
 */
const stepColors: Readonly<Record<string, keyof Colors>> = {
  awaiting_payment: 'pending',
  sold_out: 'dangerText',
  cancelled: 'dangerText',
};

/**
 * A status without an entry counts as going well: 'in_transit' gets 'done', while 'sold_out' gets
 * 'dangerText'.
 */
export const colorOfStep = ({ fulfilmentStatus }: BrovikMarketAgreement): keyof Colors =>
  stepColors[fulfilmentStatus] ?? 'done';

/**
 * Anything other than 'delivery' reads as "Pickup", a missing method included.
 */
export const deliveryOf = ({ deliveryMethod }: BrovikMarketAgreement): string =>
  deliveryMethod === 'delivery' ? 'Delivery' : 'Pickup';

interface SaleCardProps {
  sale: BrovikMarketAgreement;
  /** The amount, and how things stand with it. */
  note: string;
  /**
   * Placed after the progress bars, inside the same card.
   */
  children?: ReactNode;
}

/** A sold garment, and how far it is on its way. */
export function SaleSummary({ sale, note, children }: SaleCardProps) {
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <Text variant="strong" style={[styles.title, ownDirection]}>
          {titleOfSale(sale)}
        </Text>
        <Text variant="overline" color={colorOfStep(sale)}>
          {stepInWords(sale.fulfilmentStatus)}
        </Text>
      </View>
      <Text variant="note" color="mutedText">
        {`${formatAmount(sale.totalAmount)} · ${note}`}
      </Text>
      <Progress sale={sale} />
      {children}
    </Card>
  );
}

function Progress({ sale }: { sale: BrovikMarketAgreement }) {
  const colors = useColors();
  // The position of the current status among the steps. A status that isn't one of them gives -1,
  // and then no bar is lit. The cast merely satisfies the type of `indexOf`; it checks nothing.
  const reached = fulfilmentSteps.indexOf(sale.fulfilmentStatus as FulfilmentStep);
  return (
    <View style={styles.steps}>
      {fulfilmentSteps.map((step, index) => {
        // The current step counts as done along with those before it. With `reached` at 1, the
        // bars at 0 and 1 are lit and those from 2 on are not.
        const isLit = index <= reached;
        // Each step is one accessible element with its state in words, since the colour of the bar
        // alone wouldn't tell a screen reader whether it is done.
        return (
          <View
            key={step}
            accessible
            aria-label={`${stepInWords(step)}: ${isLit ? 'done' : 'not yet'}`}
            style={styles.step}
          >
            <View style={[styles.bar, { backgroundColor: isLit ? colors.done : colors.pressed }]} />
            <Text
              variant="caption"
              color={isLit ? 'text' : 'mutedText'}
              numberOfLines={1}
              maxFontSizeMultiplier={1.1}
            >
              {stepInWords(step)}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

/**
 * `flex: 1` on `step` gives the bars equal widths however long their captions are, and on `title`
 * it leaves the status its place at the end of the line.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.small },
  title: { flex: 1 },
  steps: { flexDirection: 'row', gap: spacing.tiny, marginVertical: spacing.small },
  step: { flex: 1, gap: 6 },
  bar: { height: 3, borderRadius: 2 },
});
