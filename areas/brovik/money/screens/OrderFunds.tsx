/*
 * Draws the payment card of one order from three sources: the order itself, its governed fund
 * release and its invoice. Whether a release exists, and whether anything came through Cofra,
 * decides which section stands below the facts. With a release, OrderRelease hands over to
 * ReleasedFund and adds the active withdrawal request. TakeBack appears only for money paid
 * outside Cofra by a client without an account, and writes to the order through takeBackPayment
 * after a confirmation.
 */
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { invoiceOfOrder, proformas } from '../../orders/proformas';
import { refundFacts } from '../../orders/screens/refundFacts';
import { receivedFor } from '../../records/money/cofraPayments';
import { formatAmount } from '../../records/money/formatAmount';
import type { BrovikGovernedFundRelease } from '../../records/money/governedFunds';
import type { BrovikOrder } from '../../records/work/orders';
import { workspaceAlert } from '../../workspace/alerts';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { funds } from '../funds';
import { takeBackPayment } from '../sendProforma';
import { ReleasedFund, stateInWords, useActiveRequest, withReason } from './ReleasedFund';

/** In the order's own page: what its client has paid, and where that money is. */
export function OrderFunds({ order }: { order: BrovikOrder }) {
  // Undefined as long as no release names this order. The sections below then tell money that
  // waits for its release from no Cofra money at all.
  const release = useSlice(funds, (now) =>
    now.governedFundReleases.find(({ orderId }) => orderId === order.id),
  );
  const invoice = useSlice(proformas, invoiceOfOrder(order.id));
  const { inCofra, outside } = receivedFor(order);
  // The invoice's balance goes before the order's, which counts only if there is no invoice. It
  // also decides the status when everything was paid outside: with 20,000 outside and 5,000 open
  // it reads 'part paid', with 0 open 'paid'. Once anything came through Cofra, the order's own
  // status stands.
  const { balance } = invoice ?? order;
  // The server's status counts only what was paid in Cofra.
  const status = inCofra || !outside ? order.paymentStatus : balance > 0 ? 'part paid' : 'paid';
  // An empty reference on the release falls through to the invoice's, which is why this is || and
  // not ??.
  const reference = release?.cofra_reference || invoice?.cofraReference;
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>Cofra Payment & Fund Control</CardTitle>
        <Text variant="note" color="mutedText">
          Financial inflow for this Brovik Manager Order and the current governed-fund position.
        </Text>
      </View>
      <Facts
        facts={[
          { label: 'Payment status', value: stateInWords(status, 'unpaid') },
          { label: 'Cofra received', value: formatAmount(inCofra) },
          ...(outside ? [{ label: 'Paid outside Cofra', value: formatAmount(outside) }] : []),
          ...refundFacts(order),
          { label: 'Outstanding balance', value: formatAmount(balance) },
          { label: 'Cofra reference', value: reference || 'Not linked yet' },
        ]}
      />
      {release && (
        <>
          <SectionLabel>BROVIK MANAGER GOVERNED FUNDS</SectionLabel>
          <OrderRelease release={release} />
        </>
      )}
      {!release && inCofra > 0 && (
        <>
          <SectionLabel>PAYMENT RECEIVED · GOVERNED FUND RECORD SYNCING</SectionLabel>
          <Text variant="note" color="softText">
            The client payment is recorded on this Order. Brovik Manager is waiting for the governed
            Cofra release record before a withdrawal request can be made.
          </Text>
        </>
      )}
      {!release && inCofra === 0 && (
        <Text variant="note" color="mutedText">
          {outside
            ? 'Your client has paid you directly, so nothing of it comes through Cofra.'
            : 'No Cofra payment has been received for this Order yet.'}
        </Text>
      )}
      {/* Clients in Orvanta know what they have paid. */}
      {outside > 0 && inCofra === 0 && !order.clientUid && <TakeBack order={order} />}
    </Card>
  );
}

function TakeBack({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  // Also keeps the button busy while the order is being changed.
  const change = useTask('This could not be noted.');
  const confirm = () => {
    // The whole deposit, because takeBackPayment sets depositPaid to 0 and not to a lower sum. The
    // card therefore offers this only while inCofra is 0.
    const amount = formatAmount(order.depositPaid);
    const message = `Choose this if you gave the ${amount} back, or noted it by mistake. The client then owes it again, unless you cancel the order.`;
    // Nothing is written until 'Not Paid' is pressed.
    workspaceAlert(workspace, 'info', 'No Longer Paid?', message, [
      { text: 'Still Paid', style: 'cancel' },
      { text: 'Not Paid', onPress: () => void change.run(() => takeBackPayment(workspace, order)) },
    ]);
  };
  return <Button kind="quiet" label="No longer paid" busy={change.isBusy} onPress={confirm} />;
}

/**
 * A component of its own, because its hook needs a release and hooks can't be called under a
 * condition in OrderFunds.
 */
function OrderRelease({ release }: { release: BrovikGovernedFundRelease }) {
  const request = useActiveRequest(release);
  return (
    <ReleasedFund
      release={release}
      undecided="pending"
      label="Request Governed Withdrawal"
      busyLabel="Submitting Withdrawal…"
    >
      {request && (
        <View>
          <SectionLabel accessibilityRole="none">
            {`WITHDRAWAL REQUEST · ${stateInWords(request.request_state, 'pending')}`}
          </SectionLabel>
          <Text variant="note" color="softText">
            {withReason(request, `Ridaviv Ozozaz ${stateInWords(request.cc_decision, 'pending')}`)}
          </Text>
        </View>
      )}
    </ReleasedFund>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.small },
});
