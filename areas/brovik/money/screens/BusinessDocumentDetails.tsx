/*
 * Shows one official invoice or one receipt of a business on a full page, with a button to share a
 * line of text about it. The frame holds the id of the open record; useOpenRecord finds the record
 * in the documents slice, and going back sets that id to null. documentOf turns either kind into
 * common fields such as number, amount and currency, while details special to one kind are read
 * from the record itself. A receipt that isn't verified can be looked at but not shared.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inTitle } from '@/base/inWords';
import { shareText } from '@/platform/links/phoneApps';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { documentOf } from '../../records/money/documents';
import type { BrovikOfficialInvoice } from '../../records/money/invoices';
import { isUnverifiedBmReceipt } from '../../records/money/receipts';
import { sumOf } from '../../records/money/sumOf';
import { workspaceAlert } from '../../workspace/alerts';
import { frame } from '../../workspace/frame';
import { useOpenRecord } from '../../workspace/screens/useOpenRecord';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { formatMoney } from '../amounts';
import { documentStatusWord, documents } from '../documents';
import { colorOfWord } from '../states';
import { BalanceBox, DocumentHead, Named } from './InvoiceParts';

/**
 * With a problem set, the button stays visible and explains itself when pressed instead of
 * sharing.
 */
interface ShareButtonProps {
  label: string;
  text: string;
  /** Why this is not to be shared. */
  problem?: [title: string, message: string];
}

/** Without another app that takes it, the person sees the text. */
function ShareButton({ label, text, problem }: ShareButtonProps) {
  const workspace = useWorkspace();
  // The problem is checked first, so the text doesn't leave the app when there is one. If
  // shareText fails, the same text is shown in an alert under the button's label.
  const share = async () =>
    problem
      ? workspaceAlert(workspace, 'warning', ...problem)
      : shareText(text).catch(() => workspaceAlert(workspace, 'info', label, text));
  return (
    <View style={styles.footer}>
      <Button icon="share-social-outline" label={label} onPress={() => void share()} />
    </View>
  );
}

export function BusinessOfficialInvoiceDetail() {
  const workspace = useWorkspace();
  // The name is the frame field that the back button clears below; the two must stay the same, or
  // the page couldn't be closed.
  const invoice = useOpenRecord('businessOfficialInvoiceDetail', (shown, id) =>
    documents.of(shown).businessOfficialInvoices.find((each) => each.id === id),
  );
  // There may be no record to show, for instance when none has the id. The hooks stand above this
  // return because React needs them in the same order in each render.
  if (!invoice) return null;
  const document = documentOf('official', invoice);
  const { number, currency, amount, orderNo, clientName } = document;
  // One word gives both the label and its colour, so the two can't disagree.
  const word = documentStatusWord(document);
  const total = formatMoney(amount, currency);
  return (
    <Screen
      aboveTabs
      header={
        <ScreenHeader
          title="Official Invoice Detail"
          onBack={() => frame.change(workspace, { businessOfficialInvoiceDetail: null })}
        />
      }
      footer={<ShareButton label="Share Invoice" text={`Invoice ${number} · ${total}`} />}
    >
      <DocumentHead
        icon="receipt-outline"
        number={number}
        note={`Order: ${orderNo || '—'}`}
        state={{ label: inTitle(word), color: colorOfWord(word) }}
      />
      <Card>
        <Named label="CLIENT" name={clientName} />
      </Card>
      <Card>
        <Facts
          facts={[
            { label: 'Labour Amount', value: formatMoney(invoice.subtotal, currency) },
            ...otherCharges(invoice),
          ]}
          total={{ label: 'Total', value: total }}
        />
      </Card>
      <BalanceBox invoice={invoice} />
    </Screen>
  );
}

/** What the total has beside the labour, so that the rows add up to it. A refund lowers it. */
function otherCharges(invoice: BrovikOfficialInvoice) {
  // Example: gross 100, total 70, subtotal 60 and VAT 4.5. Then 30 was given back, the rest is 70
  // + 30 - 60 - 4.5 = 35.5, and the rows 60 + 4.5 + 35.5 - 30 come to the total of 70.
  const { grossAmount, totalAmount, subtotal, vatAmount, currency } = invoice;
  const sum = (...amounts: number[]) => sumOf(amounts, (amount) => amount);
  // A total above the gross amount is no refund, so the difference is cut off at 0 and ends up in
  // the rest.
  const refunded = Math.max(sum(grossAmount, -totalAmount), 0);
  // The refund is added back first, since the total is already lowered by it. Without that, the
  // rest would be too small by the refund, which would then be taken off twice.
  const rest = sum(totalAmount, refunded, -subtotal, -vatAmount);
  // Rows of 0 are dropped below. That includes the refund row when nothing was given back, as -0
  // equals 0 in the comparison.
  return [
    { label: 'VAT', amount: vatAmount },
    { label: 'Fabric and charges', amount: rest },
    { label: 'Given Back', amount: -refunded },
  ]
    .filter(({ amount }) => amount !== 0)
    .map(({ label, amount }) => ({ label, value: formatMoney(amount, currency) }));
}

/**
 * Title and message in the order that ShareButton spreads into workspaceAlert.
 */
const notVerified: [title: string, message: string] = [
  'Receipt Not Verified',
  'This legacy record has not been certified as proof of payment.',
];

export function BusinessReceiptDetail() {
  const workspace = useWorkspace();
  const receipt = useOpenRecord('businessReceiptDetail', (shown, id) =>
    documents.of(shown).businessReceipts.find((each) => each.id === id),
  );
  if (!receipt) return null;
  // This outranks the refund in the state shown, so an unverified refund is labelled as unverified
  // and not as refunded.
  const isUnverified = isUnverifiedBmReceipt(receipt);
  // The remaining fields stay together in paid, which leaves the name amount free for the
  // formatted text.
  const { number, orderNo, invoiceNo, clientName, ...paid } = documentOf('receipt', receipt);
  // The sign of the amount decides, not the receipt's status. The amount keeps its minus sign on
  // the page and in the shared text.
  const isRefund = paid.amount < 0;
  const amount = formatMoney(paid.amount, paid.currency);
  return (
    <Screen
      aboveTabs
      header={
        <ScreenHeader
          title="Receipt Detail"
          onBack={() => frame.change(workspace, { businessReceiptDetail: null })}
        />
      }
      footer={
        <ShareButton
          label="Share Receipt"
          text={`Receipt ${number} · ${amount}`}
          problem={isUnverified ? notVerified : undefined}
        />
      }
    >
      <DocumentHead
        icon="checkmark-done-outline"
        number={number}
        note={isRefund ? 'Refund receipt' : 'Payment receipt'}
        state={
          isUnverified
            ? { label: 'Unverified record', color: 'pending' }
            : isRefund
              ? { label: 'Refunded', color: 'mutedText' }
              : { label: 'Successful', color: 'done' }
        }
      />
      <Text variant="display">{amount}</Text>
      <Card>
        <Facts
          facts={[
            { label: 'Client', value: clientName },
            { label: 'Order', value: orderNo || '—' },
            {
              label: 'Invoice',
              value: invoiceNo || '—',
            },
            { label: 'Proforma', value: receipt.piNo || '—' },
            { label: 'Payment Method', value: inTitle(receipt.provider || 'Cofra') },
            { label: 'Reference', value: receipt.reference || '—' },
            { label: 'Status', value: inTitle(receipt.status || 'completed') },
            {
              label: 'Transaction Date',
              value: formatMoment(receipt.paidAt || receipt.createdAt) || '—',
            },
          ]}
        />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  footer: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
