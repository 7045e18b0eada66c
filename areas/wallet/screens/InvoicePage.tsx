/*
 * Shows one invoice with its charges and, while it is open, lets the person pay it. The footer
 * compares the invoice's balance with the wallet's and offers either to add the missing money or
 * to pay, each in its own sheet. Paying needs a PIN from PinForm, which goes to payInvoice
 * together with the invoice. The page takes wallet and invoice as props and changes neither, so a
 * new state shows once its parent passes it in.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoney, minorUnits } from '@/base/money';
import type { Wallet, WalletInvoice } from '@/contract/wallet';
import { useBack } from '@/navigation/useBack';
import { Avatar } from '@/ui/Avatar';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardParts } from '@/ui/records/CardParts';
import { type Fact, Facts } from '@/ui/records/Facts';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type EnteredPin, payInvoice } from '../spending';
import type { WalletSession } from '../walletSession';
import { AddMoneySheet } from './AddMoneySheet';
import { PinForm } from './PinForm';
import { PinNote } from './PinNote';

interface InvoicePageProps {
  session: WalletSession;
  wallet: Wallet;
  invoice: WalletInvoice;
}

/** By the state of the invoice. */
const endings: Partial<Record<string, string>> = {
  sold: 'Sold to somebody else. You haven’t paid.',
  cancelled: 'This invoice was cancelled. Nothing was taken from your wallet.',
};

/**
 * Names the early share only when there is one. With early at 0 the sentence ends after "garment".
 */
function whereItStays({ early }: WalletInvoice): string {
  const usual = 'Orvanta keeps the money until you have confirmed that you have the garment';
  return early > 0
    ? `${usual}, except ${inNaira(early)} that you agreed the business may get earlier.`
    : `${usual}.`;
}

/**
 * Takes kobo, the minor unit, so 150000 stands for 1,500 naira. Dividing before the call would
 * show a hundredth of the amount.
 */
const inNaira = (kobo: number) => formatMoney(minorUnits(kobo));

export function InvoicePage({ session, wallet, invoice }: InvoicePageProps) {
  const { reference, business, title, number, balance, total, refunded, state } = invoice;
  const notice = useStore(session.view, (view) => view.notice);
  useBack(session.leaveInvoice);
  // One state for both sheets, so opening one replaces the other.
  const [sheet, setSheet] = useState<'pin' | 'add' | null>(null);
  const isOpen = state === 'open';
  const ending = endings[state];
  // What the sheet names until it has slid out, when it is paid already.
  const [due, setDue] = useState(balance);
  // Follows the balance only while the invoice is open. Once it is paid, the sheet sliding out
  // still names the amount that was due, even if the balance has dropped to 0. The comparison
  // keeps this update during render from repeating.
  if (isOpen && balance !== due) setDue(balance);
  // A reopened invoice asks for nothing by itself.
  if (!isOpen && sheet) setSheet(null);
  // In kobo, and not below 0. An invoice of 1200000 with 900000 in the wallet lacks 300000, so the
  // footer offers to add it. With 1500000 in the wallet the difference is negative and becomes 0,
  // so the footer offers to pay.
  const missing = Math.max(balance - wallet.balance, 0);
  const close = () => setSheet(null);

  // Closes the sheet only when payInvoice reports success, so after a failure the person can try
  // again in the same place.
  async function pay(pin: EnteredPin) {
    if (await payInvoice(session, invoice, pin)) close();
  }

  return (
    <Screen
      header={
        <ScreenHeader title={isOpen ? 'Pay invoice' : 'Invoice'} onBack={session.leaveInvoice} />
      }
      footer={
        isOpen && (
          <View style={styles.footer}>
            {missing > 0 ? (
              <>
                <Text variant="note" color="mutedText" style={styles.centred}>
                  Your balance is {inNaira(missing)} too low for this.
                </Text>
                <Button label={`Add ${inNaira(missing)}`} onPress={() => setSheet('add')} />
              </>
            ) : (
              <>
                <PinNote />
                <Button label={`Pay ${inNaira(balance)}`} onPress={() => setSheet('pin')} />
              </>
            )}
          </View>
        )
      }
    >
      <View style={styles.subject}>
        <Avatar name={business} size={64} />
        <Text color="softText" style={styles.centred}>
          {business}
        </Text>
        <Text variant="display" numberOfLines={1} adjustsFontSizeToFit>
          {inNaira(isOpen ? balance : total)}
        </Text>
        <Text variant="note" color="mutedText" style={styles.centred}>
          {title}
        </Text>
      </View>
      {state === 'paid' && (
        <Banner
          message={
            refunded > 0
              ? `You have paid this invoice, and ${inNaira(refunded)} came back.`
              : 'This invoice is paid.'
          }
        />
      )}
      {ending && <Banner kind="warning" message={ending} />}
      {notice !== '' && <Banner kind="info" message={notice} />}
      <CardParts>
        <Facts
          facts={[
            ...(number ? [{ label: 'Proforma', value: number }] : []),
            { label: 'Cofra Ref', value: reference },
          ]}
        />
        <Charges invoice={invoice} />
      </CardParts>
      {(isOpen || invoice.isHeld) && (
        <Text variant="note" color="mutedText">
          {whereItStays(invoice)}
        </Text>
      )}
      {isOpen && missing === 0 && (
        <Card>
          <Facts
            facts={[
              { label: 'Balance now', value: inNaira(wallet.balance) },
              { label: 'After this payment', value: inNaira(wallet.balance - balance) },
            ]}
          />
        </Card>
      )}

      <Sheet visible={sheet === 'pin'} title="Confirm payment" onClose={close}>
        <PinForm
          session={session}
          hasPin={wallet.hasPin}
          task={reference}
          sentence={`You pay ${inNaira(due)} to ${business}.`}
          action={`Pay ${inNaira(due)}`}
          onPin={(pin) => void pay(pin)}
        />
      </Sheet>
      <AddMoneySheet
        session={session}
        invoice={reference}
        missing={minorUnits(missing)}
        isOpen={sheet === 'add'}
        onClose={close}
      />
    </Screen>
  );
}

/**
 * Lists what the invoice is made up of, ending in the total or, after a deposit, in what is left
 * to pay. The sums come from the invoice as they are; nothing is added up here, so the rows match
 * the last line only if the invoice's own figures do.
 */
function Charges({ invoice }: Pick<InvoicePageProps, 'invoice'>) {
  const { isPurchase, title, total, deposit, balance, state } = invoice;
  // Pairs of label and kobo, in the order they are shown. Only the first label depends on whether
  // the invoice is a purchase.
  const charges: [label: string, kobo: number][] = [
    [isPurchase ? 'Garment' : 'Labour / Tailoring', invoice.labour],
    ['Fabric', invoice.fabric],
    ['VAT', invoice.vat],
    ['VANTIC', invoice.vantic],
    ['FGC', invoice.fgc],
    ['Delivery', invoice.delivery],
    ['DGC', invoice.dgc],
  ];
  // Charges of 0 are dropped, so an invoice without delivery has no empty "Delivery" row.
  const facts: Fact[] = charges
    .filter(([, kobo]) => kobo > 0)
    .map(([label, kobo]) => ({ label, value: inNaira(kobo) }));
  // Looks that Orvanta itself once sold have no charges.
  if (!facts.length) facts.push({ label: title, value: inNaira(total) });
  // A deposit matters only while something is still to be paid. With a total of 5000000 kobo, a
  // deposit of 2000000 and a balance of 3000000, the rows end in the total of 50,000 naira, 20,000
  // paid before as a negative amount, and 30,000 to pay. In any other state the list simply ends
  // in the total.
  const hasDeposit = deposit > 0 && state === 'open';
  if (hasDeposit) {
    facts.push({ label: 'Total', value: inNaira(total) });
    facts.push({ label: 'Paid before', value: inNaira(-deposit) });
  }
  return (
    <Facts
      facts={facts}
      total={
        hasDeposit
          ? { label: 'To pay', value: inNaira(balance) }
          : { label: 'Total', value: inNaira(total) }
      }
    />
  );
}

const styles = StyleSheet.create({
  subject: { alignItems: 'center', gap: spacing.tiny, paddingVertical: spacing.small },
  centred: { textAlign: 'center' },
  footer: { gap: spacing.snug, paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
