import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Cell, Cells } from '@/ui/records/Cells';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { hasLeft } from '../../orders/orderFacts';
import { orders } from '../../orders/orders';
import { invoiceOfOrder, proformas } from '../../orders/proformas';
import { refundFacts } from '../../orders/screens/refundFacts';
import { receivedFor } from '../../records/money/cofraPayments';
import { formatAmount } from '../../records/money/formatAmount';
import {
  type BrovikGovernedFundRelease,
  type BrovikGovernedWithdrawalRequest,
} from '../../records/money/governedFunds';
import type { BrovikOrder } from '../../records/work/orders';
import { frame } from '../../workspace/frame';
import { loads } from '../../workspace/jobs';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsRunning } from '../../workspace/screens/useIsRunning';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import {
  findActiveGovernedRequest,
  fundPosition,
  funds,
  fundsLoader,
  governedFundStatusLabel,
  governedRemainder,
  isTransferred,
  requestableAmount,
  requestGovernedWithdrawal,
  withdrawalTask,
} from '../funds';

const Heading = ({ title, note }: { title: string; note: string }) => (
  <View>
    <Text variant="heading">{title}</Text>
    <Text variant="note" color="mutedText">
      {note}
    </Text>
  </View>
);

/** What clients have paid, and how it reaches the business. */
export function FundsScreen() {
  const workspace = useWorkspace();
  const releases = useSlice(funds, (now) => now.governedFundReleases);
  const requests = useSlice(funds, (now) => now.governedWithdrawalRequests);
  const { hasLoaded, problem } = useSlice(loads, (now) => now[fundsLoader.what]) ?? {};
  const position = fundPosition(releases, requests);
  // Until the server has said how much it is.
  const amountOf = (amount: number) => (hasLoaded ? formatAmount(amount) : '—');
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">Funds & Withdrawals</Text>
        <Text variant="note" color="mutedText">
          Brovik Manager governed earnings and withdrawal lifecycle
        </Text>
      </View>
      {problem && (
        <View>
          <Banner kind="warning" message={problem} />
          <Button
            compact
            kind="link"
            label="Retry funds sync"
            onPress={() => void workspace.refresh()}
          />
        </View>
      )}
      <Heading
        title="Fund Position"
        note="Brovik Manager controls the job-specific entitlement and release rules. Cofra remains the generic wallet and bank-payout layer after funds are released."
      />
      <Cells>
        <Cell wide large label="Total entitlement" value={amountOf(position.entitlement)} />
        <Cell label="Available to request" value={amountOf(position.available)} color="accent" />
        <Cell label="Governed remainder" value={amountOf(position.remainder)} color="pending" />
        <Cell label="Pending withdrawal" value={amountOf(position.pending)} color="negotiating" />
        <Cell label="Released to Cofra" value={amountOf(position.released)} color="done" />
      </Cells>
      <Heading
        title="Paid Orders & Governed Funds"
        note="What clients have paid, and where it is."
      />
      {releases.map((release) => (
        <GovernedFundCard key={release.id} release={release} />
      ))}
      {!problem && (
        <RecordsStatus
          loader={fundsLoader}
          records={releases}
          empty={{
            icon: 'cash-outline',
            title: 'No governed Brovik Manager funds have been received yet.',
          }}
        />
      )}
      <Heading
        title="Withdrawal History"
        note="Submitted → Ridaviv Ozozaz review → Approved/Rejected → Released to Cofra → ordinary Cofra bank payout."
      />
      {requests.map((request) => (
        <PastRequest
          key={request.id}
          request={request}
          release={releases.find((each) => each.id === request.brovik_release_id)}
        />
      ))}
      {!requests.length && hasLoaded && (
        <Text color="mutedText">No governed withdrawal requests yet.</Text>
      )}
    </WorkspacePage>
  );
}

const words = (state: string, fallback: string) => inWords(state || fallback).toUpperCase();

function GovernedFundCard({ release }: { release: BrovikGovernedFundRelease }) {
  const workspace = useWorkspace();
  const order = useSlice(orders, (now) => now.orders.find(({ id }) => id === release.orderId));
  const request = useActiveRequest(release);
  const reference = release.cofra_reference || 'Cofra reference pending';
  return (
    <Card style={styles.card}>
      <Text variant="strong">
        {release.pi_reference || order?.piNo || order?.serialNo || 'Brovik payment'}
      </Text>
      <Text variant="note" color="mutedText">
        {`${order?.clientName || 'Client payment'} · ${reference}`}
      </Text>
      <ReleasedFund
        release={release}
        undecided="not required"
        label={`Request ${formatAmount(release.initial_access_amount)} Withdrawal`}
        busyLabel="Submitting…"
      >
        {request && !isTransferred(release) && (
          <Text variant="note" color="softText">
            {withReason(request, `Ref ${request.request_reference || '—'}`)}
          </Text>
        )}
      </ReleasedFund>
      {order && (
        <Button
          compact
          kind="link"
          label="Open source Order →"
          onPress={() => frame.change(workspace, { orderDetail: order.id })}
        />
      )}
    </Card>
  );
}

const useActiveRequest = (release: BrovikGovernedFundRelease) =>
  findActiveGovernedRequest(
    release,
    useSlice(funds, (now) => now.governedWithdrawalRequests),
  );

/** "Requested ₦60,500 · Ref BR-12", and below it what the office says of its decision. */
const withReason = (request: BrovikGovernedWithdrawalRequest, state: string) =>
  [`Requested ${formatAmount(request.requested_amount)} · ${state}`, request.cc_decision_reason]
    .filter(Boolean)
    .join('\n');

interface ReleasedFundProps {
  release: BrovikGovernedFundRelease;
  /** What the office says before anybody has asked it. */
  undecided: string;
  /** Of the button, before and while it asks. */
  label: string;
  busyLabel: string;
}

/** How far the money has come, and the button that asks for the part that comes early. */
function ReleasedFund({
  release,
  undecided,
  label,
  busyLabel,
  children,
}: PropsWithChildren<ReleasedFundProps>) {
  const workspace = useWorkspace();
  const requests = useSlice(funds, (now) => now.governedWithdrawalRequests);
  const isOwn = useSlice(funds, (now) => now.governedWithdrawalSubmittingId === release.id);
  const isAsking = useIsRunning(withdrawalTask);
  const state = governedFundStatusLabel(release, findActiveGovernedRequest(release, requests));
  const waitsSince = useSlice(orders, (now) => {
    const order = now.orders.find(({ id }) => id === release.orderId);
    return order && hasLeft(order) ? order.dispatchHandoverAt : null;
  });
  return (
    <>
      <View style={styles.state}>
        <Pill {...state} />
      </View>
      <Facts
        facts={[
          { label: 'Tailor entitlement', value: formatAmount(release.total_tailor_amount) },
          { label: 'Initial access', value: formatAmount(release.initial_access_amount) },
          { label: 'Governed remainder', value: formatAmount(governedRemainder(release)) },
          { label: 'Ridaviv Ozozaz', value: words(release.cc_governance_status, undecided) },
          { label: 'Wallet transfer', value: words(release.wallet_transfer_state, 'not eligible') },
        ]}
      />
      {children}
      {governedRemainder(release) > 0 && (
        <Text variant="note" color="mutedText">
          The rest comes into your Cofra wallet once the client confirms the receipt.
          {waitsSince ? ` They have been asked for it since ${formatMoment(waitsSince)}.` : ''}
        </Text>
      )}
      {requestableAmount(release, requests) > 0 && (
        <Button
          label={label}
          busy={isAsking && isOwn}
          busyLabel={busyLabel}
          disabled={isAsking && !isOwn}
          onPress={() => void requestGovernedWithdrawal(workspace, release)}
        />
      )}
    </>
  );
}

function PastRequest({
  request,
  release,
}: {
  request: BrovikGovernedWithdrawalRequest;
  release?: BrovikGovernedFundRelease;
}) {
  const state = governedFundStatusLabel(release, request);
  return (
    <Card style={styles.past}>
      <View style={styles.fill}>
        <Text variant="strong">{request.request_reference || 'Withdrawal request'}</Text>
        <Text variant="note" color="mutedText">
          {release?.pi_reference || request.cofra_reference || 'Brovik Manager governed funds'}
        </Text>
        {request.cc_decision_reason !== '' && (
          <Text variant="note" color="softText">
            {request.cc_decision_reason}
          </Text>
        )}
      </View>
      <View style={styles.amount}>
        <Text variant="strong" color={state.color}>
          {formatAmount(request.requested_amount)}
        </Text>
        <Pill {...state} />
      </View>
    </Card>
  );
}

/** In the order's own page: what its client has paid, and where that money is. */
export function OrderFunds({ order }: { order: BrovikOrder }) {
  const release = useSlice(funds, (now) =>
    now.governedFundReleases.find(({ orderId }) => orderId === order.id),
  );
  const invoice = useSlice(proformas, invoiceOfOrder(order.id));
  const { inCofra, outside } = receivedFor(order);
  const { balance } = invoice ?? order;
  // The server's status counts only what was paid in Cofra.
  const status = inCofra || !outside ? order.paymentStatus : balance > 0 ? 'part paid' : 'paid';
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
          { label: 'Payment status', value: words(status, 'unpaid') },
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
    </Card>
  );
}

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
            {`WITHDRAWAL REQUEST · ${words(request.request_state, 'pending')}`}
          </SectionLabel>
          <Text variant="note" color="softText">
            {withReason(request, `Ridaviv Ozozaz ${words(request.cc_decision, 'pending')}`)}
          </Text>
        </View>
      )}
    </ReleasedFund>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.small },
  state: { flexDirection: 'row' },
  past: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  amount: { alignItems: 'flex-end', gap: spacing.tiny },
});
