/*
 * Shows the client's money records in four sections, picked by a switch whose choice is kept in
 * the clientCenter slice rather than in the component. useRows turns the records of the chosen
 * section into elements, and the same array feeds the page, the empty state and the hint above the
 * proformas. Rows of all four kinds end in MoneyCard, which lays out finished strings, so currency
 * and status wording are settled before it. Proformas and requests open a detail page when
 * pressed, while official invoices and receipts don't react to a press.
 */
import { StyleSheet, View } from 'react-native';

import type { WalletReceipt } from '@/areas/wallet/receipts';
import { numberOf } from '@/base/fields';
import { inWords } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Pill } from '@/ui/records/Pill';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import type { BrovikOfficialInvoice, BrovikProformaInvoice } from '../../records/money/invoices';
import type { BrovikClientPaymentRequest } from '../../records/money/paymentRequests';
import { isUnverifiedBmReceipt } from '../../records/money/receipts';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { formatMoney } from '../amounts';
import {
  type ClientCenterSection,
  clientCenter,
  clientCenterLoader,
  isPayable,
  openProforma,
  openRequest,
} from '../clientCenter';
import {
  paymentRequestStatus,
  proformaDeliveryLabel,
  proformaPaymentLabel,
  type StateLabel,
} from '../states';
import { useOpenCofra } from './useOpenCofra';

/**
 * Keyed by section, so the type checker asks for a title and a note as soon as ClientCenterSection
 * gains a member.
 */
const emptySections: Record<ClientCenterSection, [title: string, note: string]> = {
  proforma: ['No Proforma Invoice yet', 'Proforma invoices sent by tailors will appear here.'],
  cofra: [
    'No Cofra Request yet',
    'Cofra payment requests linked to Proforma Invoices will appear here.',
  ],
  invoices: [
    'No Official Invoice yet',
    'Official invoices are issued after Cofra payment confirmation.',
  ],
  receipts: [
    'No Receipt yet',
    'Payment receipts from tailors will appear here after official invoice confirmation.',
  ],
};

/** Everything about money that tailors have sent the person. */
export function ClientInvoiceCenterScreen() {
  const workspace = useWorkspace();
  const section = useSlice(clientCenter, (now) => now.clientCenterSection);
  const rows = useRows(section);
  const [title, note] = emptySections[section];
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">IC</Text>
        <Text variant="note" color="mutedText">
          Interactive Center for PI, Cofra requests, invoices, and receipts
        </Text>
      </View>
      <Segments<ClientCenterSection>
        segments={[
          { value: 'proforma', label: 'PI' },
          { value: 'cofra', label: 'Cofra' },
          { value: 'invoices', label: 'Invoices' },
          { value: 'receipts', label: 'Receipts' },
        ]}
        selected={section}
        onSelect={(clientCenterSection) => clientCenter.change(workspace, { clientCenterSection })}
      />
      {section === 'proforma' && rows.length > 0 && (
        <Text variant="note" color="mutedText">
          A proforma invoice (PI) is what you pay before the work begins.
        </Text>
      )}
      <RecordsStatus
        loader={clientCenterLoader}
        records={rows}
        empty={{ icon: 'receipt-outline', title, note }}
      />
      {rows}
    </WorkspacePage>
  );
}

/**
 * Builds the rows of one section. Receipts are what is left after the other branches, so a new
 * section would show receipts until it gets a branch of its own.
 */
function useRows(section: ClientCenterSection) {
  // All four lists are read before the section is looked at, since hooks can't sit behind a
  // condition: a change of section would alter their order between renders.
  const proformas = useSlice(clientCenter, (now) => now.clientProformas);
  const requests = useSlice(clientCenter, (now) => now.clientCofraRequests);
  const invoices = useSlice(clientCenter, (now) => now.clientOfficialInvoices);
  const receipts = useSlice(clientCenter, (now) => now.clientReceipts);
  if (section === 'proforma') {
    return proformas.map((each) => <ClientProformaRow key={each.id} invoice={each} />);
  }
  if (section === 'cofra') {
    return requests.map((each) => <ClientCofraRequestRow key={each.id} request={each} />);
  }
  if (section === 'invoices') {
    return invoices.map((each) => (
      <Issued
        key={each.id}
        record={each}
        number={each.invoiceNo || 'Official Invoice'}
        note={`PI: ${each.piNo || '—'}`}
        amount={each.totalAmount}
      />
    ));
  }
  // A paid amount of 0 gives way to the total: paid 0 of 5,000 shows 5,000, while paid 2,000 of
  // 5,000 shows 2,000. Only receipts pass isUnverified and reissues, and numberOf turns the stored
  // count into the number that Issued compares with 0.
  return receipts.map((each) => (
    <Issued
      key={each.id}
      record={each}
      number={each.receiptNo || 'Receipt'}
      isUnverified={isUnverifiedBmReceipt(each)}
      reissues={numberOf(each.reissueCount)}
      note={`Invoice: ${each.invoiceNo || '—'}`}
      amount={each.paidAmount || each.totalAmount}
    />
  ));
}

interface MoneyCardProps {
  number: string;
  business: string;
  note: string;
  /**
   * Already formatted, since the card is given no currency.
   */
  amount: string;
  amountLabel?: string;
  /**
   * The labels serve as React keys, so two states of one card must not share a label.
   */
  states: readonly StateLabel[];
  /**
   * Without it the card is a plain View and doesn't respond to touch.
   */
  onPress?: () => void;
  footer?: string;
}

function MoneyCard({
  number,
  business,
  note,
  amount,
  amountLabel,
  states,
  onPress,
  footer,
}: MoneyCardProps) {
  const colors = useColors();
  // Built once and placed in either wrapper below, so pressable and plain cards can't drift apart
  // in layout.
  const content = (
    <>
      <View style={styles.line}>
        <View style={styles.words}>
          <Text variant="strong">{number}</Text>
          <Text variant="note" color="softText">
            {business || 'Brovik Manager Business'}
          </Text>
          <Text variant="caption" color="mutedText">
            {note}
          </Text>
        </View>
        <View style={styles.amount}>
          {amountLabel && (
            <Text variant="caption" color="mutedText">
              {amountLabel}
            </Text>
          )}
          <Text variant="strong">{amount}</Text>
        </View>
      </View>
      {footer && (
        <Text variant="note" color="mutedText">
          {footer}
        </Text>
      )}
      <View style={styles.states}>
        {states.map((state) => (
          <Pill key={state.label} {...state} />
        ))}
      </View>
    </>
  );
  const style = [styles.card, { backgroundColor: colors.surface }];
  return onPress ? (
    <Touchable style={style} onPress={onPress}>
      {content}
    </Touchable>
  ) : (
    <View style={style}>{content}</View>
  );
}

/**
 * Writes the line under the balance, for example a total of 5,000 with 2,000 paid. The balance
 * beside it comes from the record and isn't worked out from these two.
 */
const sums = (
  { totalAmount, currency }: BrovikProformaInvoice | BrovikClientPaymentRequest,
  paid: number,
) => `Total ${formatMoney(totalAmount, currency)} · Paid ${formatMoney(paid, currency)}`;

function ClientProformaRow({ invoice }: { invoice: BrovikProformaInvoice }) {
  const workspace = useWorkspace();
  const payment = proformaPaymentLabel(invoice);
  const delivery = proformaDeliveryLabel(invoice);
  // Payment and delivery are judged separately and might give the same word. The prefix tells the
  // pills apart for the reader and keeps MoneyCard's keys distinct.
  return (
    <MoneyCard
      number={invoice.piNo || 'PI unavailable'}
      business={invoice.businessName}
      note={`Order: ${invoice.orderSerialNo || '—'}`}
      amountLabel="Balance"
      amount={formatMoney(invoice.balance, invoice.currency)}
      footer={sums(invoice, invoice.paidAmount)}
      states={[
        { ...payment, label: `PAYMENT · ${payment.label}` },
        { ...delivery, label: `DELIVERY · ${delivery.label}` },
      ]}
      onPress={() => openProforma(workspace, invoice)}
    />
  );
}

function ClientCofraRequestRow({ request }: { request: BrovikClientPaymentRequest }) {
  const workspace = useWorkspace();
  const openCofra = useOpenCofra();
  // The same order of fallbacks as on the request's detail page, so a request keeps its name when
  // opened.
  const reference = request.cofraReference || request.masterRef;
  // The pay button sits beside the MoneyCard, not inside it, because that card is itself
  // touchable: the button opens Cofra, the rest opens the request. The outer Card has no padding
  // since MoneyCard brings its own, and styles.pay gives the button the same margin at the sides
  // and below.
  return (
    <Card padded={false}>
      <MoneyCard
        number={reference || 'Cofra reference unavailable'}
        business={request.businessName}
        note={`PI: ${request.piNo || '—'}`}
        amountLabel="Balance"
        amount={formatMoney(request.balance, request.currency)}
        footer={sums(request, request.paidAmount)}
        states={[paymentRequestStatus(request)]}
        onPress={() => openRequest(workspace, request)}
      />
      {isPayable(request) && (
        <View style={styles.pay}>
          <Button
            compact
            kind="outlined"
            label="Pay / Open Cofra"
            onPress={() => openCofra(request)}
          />
        </View>
      )}
    </Card>
  );
}

interface IssuedProps {
  record: BrovikOfficialInvoice | WalletReceipt;
  number: string;
  note: string;
  amount: number;
  isUnverified?: boolean;
  reissues?: number;
}

/** An official invoice or a receipt, which stays as it is. */
function Issued({ record, number, note, amount, isUnverified, reissues = 0 }: IssuedProps) {
  // For the pill's color, isUnverified wins over a refund: an unverified refunded receipt is
  // "pending", a verified one "mutedText", and other records "accent". An empty status reads
  // ISSUED. The LOCKED pill needs exactly true, so a missing or merely truthy value adds none.
  const { status, businessName, currency, locked } = record;
  const isRefund = status === 'refunded';
  return (
    <MoneyCard
      number={number}
      business={businessName}
      note={note}
      amount={formatMoney(amount, currency || 'NGN')}
      footer={reissues > 0 ? `Reissued ${reissues} time(s)` : undefined}
      states={[
        {
          label: inWords(status || 'issued').toUpperCase(),
          color: isUnverified ? 'pending' : isRefund ? 'mutedText' : 'accent',
        },
        ...(locked === true ? [{ label: 'LOCKED', color: 'mutedText' } as const] : []),
      ]}
    />
  );
}

/**
 * The automatic left margin in amount holds the sum at the right edge even after it has wrapped
 * onto a line of its own.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small, padding: spacing.medium, borderRadius: radii.large },
  pay: { paddingHorizontal: spacing.medium, paddingBottom: spacing.medium },
  line: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug, rowGap: spacing.tiny },
  // What a number takes. The amount goes below it where both don't fit.
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 145 },
  amount: { alignItems: 'flex-end', marginLeft: 'auto' },
  states: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
