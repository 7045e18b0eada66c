/*
 * Shows the invoice that the frame holds open, with its charges and balance, and offers the ways
 * to hand it to the client. Sending in the app, SMS and sharing go to sendProforma, which stores
 * the results. A balance paid outside is noted on the order after a confirmation. A cancelled
 * invoice keeps its facts but loses the whole footer.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { inTitle } from '@/base/inWords';
import { groupNumber } from '@/base/phoneCountries';
import { openDialer } from '@/platform/links/phoneApps';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { Facts } from '@/ui/records/Facts';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { proformaOf } from '../../orders/proformas';
import { documentOf } from '../../records/money/documents';
import type { BrovikProformaInvoice } from '../../records/money/invoices';
import { workspaceAlert } from '../../workspace/alerts';
import { frame } from '../../workspace/frame';
import { useIsRunning } from '../../workspace/screens/useIsRunning';
import { useOpenRecord } from '../../workspace/screens/useOpenRecord';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { chargesOf, formatMoney } from '../amounts';
import { documentStatusWord } from '../documents';
import {
  isToBePaidOutside,
  sendingTask,
  sendProformaBySms,
  sendProformaInApp,
  shareProforma,
  takeBalance,
} from '../sendProforma';
import { colorOfWord, hasOldTotal, isBilled, isCancelled } from '../states';
import { BalanceBox, DocumentHead, Named } from './InvoiceParts';

/** One invoice of the business, and the ways to its client. */
export function ProformaPreviewScreen() {
  const shown = useOpenRecord('proformaPreview', proformaOf);
  // Preview gets an invoice that is surely there, so its hooks and sums need no check for a
  // missing one.
  return shown && <Preview invoice={shown} />;
}

function Preview({ invoice }: { invoice: BrovikProformaInvoice }) {
  const workspace = useWorkspace();
  // The task has one name for all invoices, so a sending that was started from another invoice
  // holds these buttons too.
  const isSending = useIsRunning(sendingTask);
  const { currency, clientName, clientPhone } = invoice;
  const word = documentStatusWord(documentOf('proforma', invoice));
  const payment = useTask('This could not be noted.', { alertTitle: 'Balance Not Noted' });
  // Something must have been paid: with a total, a payment and a balance of 0 this is false, and
  // 'Send to Client' stays. With 60,000 paid and 0 left it is true, and the button goes.
  const isPaid = invoice.paidAmount > 0 && invoice.balance <= 0;
  const isSent = invoice.deliveryStatus === 'sent';
  // The delivery status chooses which of the two times counts. A missing or unreadable time
  // becomes 0, which hides the note in the footer.
  const sentAt = timeOf(isSent ? invoice.sentInAppAt : invoice.sentSmsAt) || 0;
  // Turns the note red and names the total that was sent, so that the business sees why it has to
  // send again.
  const isOld = hasOldTotal(invoice);
  // Clearing the id in the frame is what leaves this screen.
  const close = () => frame.change(workspace, { proformaPreview: null });
  // The question names only the balance, but takeBalance stores the whole total as the deposit.
  // With a total of 50,000 and 20,000 paid, it asks about 30,000 and then sets depositPaid to
  // 50,000.
  const confirmBalance = () => {
    const payer = clientName || 'Your client';
    const message = `${payer} has paid you ${formatMoney(invoice.balance, currency)}. You can take this back on the order’s page.`;
    workspaceAlert(workspace, 'info', 'Balance Paid?', message, [
      { text: 'Not Yet', style: 'cancel' },
      { text: 'Paid', onPress: () => void payment.run(() => takeBalance(workspace, invoice)) },
    ]);
  };

  // The footer's buttons depend on separate tests: 'Balance paid' needs a client without an
  // account and something outstanding, 'Send to Client' an invoice that isn't paid, while Share
  // and SMS stay for a paid one. SMS waits while an invoice is being sent in the app.
  return (
    <Screen
      aboveTabs
      header={<ScreenHeader title="Proforma Detail" onBack={close} />}
      footer={
        // Nobody is asked to pay what is cancelled.
        !isCancelled(invoice) && (
          <View style={styles.footer}>
            {sentAt > 0 && (
              <Text variant="note" color={isOld ? 'dangerText' : 'mutedText'} style={styles.sent}>
                {isOld
                  ? `Sent ${formatMoment(sentAt)} with ${formatMoney(invoice.sentSmsTotal, currency)}. Send it again.`
                  : `Sent ${formatMoment(sentAt)}`}
              </Text>
            )}
            {isToBePaidOutside(invoice) && (
              <Button label="Balance paid" busy={payment.isBusy} onPress={confirmBalance} />
            )}
            {!isPaid && (
              <Button
                kind={isBilled(invoice) ? 'quiet' : 'filled'}
                label="Send to Client"
                busy={isSending}
                busyLabel="Sending..."
                onPress={() => void sendProformaInApp(workspace, invoice)}
              />
            )}
            <ButtonRow>
              <Button
                compact
                kind="quiet"
                icon="share-social-outline"
                label="Share"
                onPress={() => void shareProforma(workspace, invoice)}
              />
              <Button
                compact
                kind="quiet"
                icon="chatbox-outline"
                label="SMS"
                disabled={isSending}
                onPress={() => void sendProformaBySms(workspace, invoice)}
              />
            </ButtonRow>
          </View>
        )
      }
    >
      <DocumentHead
        icon="document-text-outline"
        number={invoice.piNo}
        note={`Order: ${invoice.orderSerialNo || '—'}`}
        state={{ label: inTitle(word), color: colorOfWord(word) }}
      />
      <Card style={styles.client}>
        <Named label="CLIENT" name={clientName || 'Client'} note={groupNumber(clientPhone)} />
        {clientPhone !== '' && (
          <IconButton
            icon="call"
            color="accent"
            label={`Call ${clientName || 'client'}`}
            onPress={() => void openDialer(clientPhone)}
          />
        )}
      </Card>
      <Card>
        <Facts
          facts={chargesOf(invoice).map(({ label, amount }) => ({
            label,
            value: formatMoney(amount, currency),
          }))}
          total={{ label: 'Total', value: formatMoney(invoice.totalAmount, currency) }}
        />
      </Card>
      <BalanceBox invoice={invoice} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  footer: { gap: 10, paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
  sent: { textAlign: 'center' },
  client: { flexDirection: 'row', alignItems: 'center' },
});
