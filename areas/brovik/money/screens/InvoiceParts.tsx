/*
 * Holds the pieces that invoice pages are put together from: a heading, status pills, a captioned
 * name and a box of payments. They keep no state and look nothing up. The caller passes an invoice
 * or finished strings, and amounts and status words come from shared helpers, so pages that use
 * them agree.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { type Fact, Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { refundFacts } from '../../orders/screens/refundFacts';
import type { BrovikOfficialInvoice, BrovikProformaInvoice } from '../../records/money/invoices';
import { formatMoney } from '../amounts';
import { proformaDeliveryLabel, proformaPaymentLabel, type StateLabel } from '../states';

interface DocumentHeadProps {
  icon: IconName;
  number: string;
  note: string;
  /**
   * Left out where the state is shown elsewhere, as on the client's proforma page, which puts
   * ProformaStatusPills under the heading.
   */
  state?: StateLabel;
}

export const DocumentHead = ({ icon, number, note, state }: DocumentHeadProps) => (
  <View style={styles.head}>
    <IconTile icon={icon} tint="mauve" size={48} />
    <View style={styles.words}>
      <Text variant="heading">{number}</Text>
      <Text variant="note" color="mutedText">
        {note}
      </Text>
    </View>
    {state && <Pill {...state} />}
  </View>
);

/**
 * Payment and delivery are judged separately, so each gets a pill. The prefixes match those of the
 * rows in ClientInvoiceCenterScreen, so change both together.
 */
export function ProformaStatusPills({ invoice }: { invoice: BrovikProformaInvoice }) {
  const payment = proformaPaymentLabel(invoice);
  const delivery = proformaDeliveryLabel(invoice);
  return (
    <View style={styles.pills}>
      <Pill label={`PAYMENT · ${payment.label}`} color={payment.color} />
      <Pill label={`DELIVERY · ${delivery.label}`} color={delivery.color} />
    </View>
  );
}

/** A name under a small caption. */
export const Named = ({ label, name, note }: { label: string; name: string; note?: string }) => (
  <View style={styles.named}>
    <SectionLabel>{label}</SectionLabel>
    <Text variant="strong">{name}</Text>
    {Boolean(note) && (
      <Text variant="note" color="mutedText">
        {note}
      </Text>
    )}
  </View>
);

interface BalanceBoxProps {
  invoice: BrovikProformaInvoice | BrovikOfficialInvoice;
}

/** What counts of an invoice: red while money is open. */
export function BalanceBox({ invoice }: BalanceBoxProps) {
  // The balance is taken from the record and not worked out as total less paid, so it can't
  // disagree with other places that show the stored one.
  const { paidAmount: paid, balance, currency } = invoice;
  // With 4,000 paid and 6,000 open, the paid line is "done" and the balance "dangerText". With
  // nothing paid, the paid line is "dangerText" too. A balance of 0 or below turns to "done".
  const facts: Fact[] = [
    {
      label: 'Amount Paid',
      value: formatMoney(paid, currency),
      color: paid > 0 ? 'done' : 'dangerText',
    },
    ...refundFacts(invoice, (amount) => formatMoney(amount, currency)),
  ];
  return (
    <Card>
      <Facts
        facts={facts}
        total={{
          label: 'Balance',
          value: formatMoney(balance, currency),
          color: balance > 0 ? 'dangerText' : 'done',
        }}
      />
    </Card>
  );
}

/**
 * words asks for a width of 150 and may grow or shrink, so a status pill that doesn't fit beside
 * it wraps to the next line.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.medium },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 150 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  named: { flex: 1, gap: 2 },
});
