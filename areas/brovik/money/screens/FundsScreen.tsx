/*
 * Shows what clients' payments entitle the business to and what became of its withdrawal requests.
 * Releases and requests come from the funds slice: fundPosition condenses both into the five sums
 * at the top, then releases become cards and requests become history rows. A request points at its
 * release through brovik_release_id. The state of loading is read from the loads slice and decides
 * between figures, dashes, the retry banner and the empty notes.
 */
import { StyleSheet, View } from 'react-native';

import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Cell, Cells } from '@/ui/records/Cells';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { orders } from '../../orders/orders';
import { formatAmount } from '../../records/money/formatAmount';
import {
  type BrovikGovernedFundRelease,
  type BrovikGovernedWithdrawalRequest,
} from '../../records/money/governedFunds';
import { frame } from '../../workspace/frame';
import { loads } from '../../workspace/jobs';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { fundPosition, funds, fundsLoader, governedFundStatusLabel, isTransferred } from '../funds';
import { ReleasedFund, useActiveRequest, withReason } from './ReleasedFund';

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
  // There may be no entry for this loader yet. The empty object then leaves both values undefined,
  // which gives dashes and no banner.
  const { hasLoaded, problem } = useSlice(loads, (now) => now[fundsLoader.what]) ?? {};
  // Works on whatever lists are there, so with nothing loaded its sums mean little. The cells
  // therefore go through amountOf, while the cards format their amounts directly, as they exist
  // just for releases already held.
  const position = fundPosition(releases, requests);
  // Until the server has said how much it is.
  const amountOf = (amount: number) => (hasLoaded ? formatAmount(amount) : '—');
  // A problem doesn't hide releases already held: the banner joins them and RecordsStatus stands
  // aside, so a failed load isn't also reported as having no funds. The note about no requests
  // waits for hasLoaded for a similar reason. The lookup of a request's release may find nothing,
  // which PastRequest allows for.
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

function GovernedFundCard({ release }: { release: BrovikGovernedFundRelease }) {
  const workspace = useWorkspace();
  // Undefined when the orders slice doesn't hold the order. The title then falls from pi_reference
  // straight to "Brovik payment", the client's name to "Client payment", and the link to the order
  // is left out.
  const order = useSlice(orders, (now) => now.orders.find(({ id }) => id === release.orderId));
  // Shown as a note until isTransferred says yes for the release. After that the note goes, even
  // if a request is still found.
  const request = useActiveRequest(release);
  const reference = release.cofra_reference || 'Cofra reference pending';
  // The label names initial_access_amount, so with 6,000 there the button offers a withdrawal of
  // 6,000, whatever other amounts the release holds.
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

function PastRequest({
  request,
  release,
}: {
  request: BrovikGovernedWithdrawalRequest;
  /**
   * Missing when no release in the list has the id that the request names.
   */
  release?: BrovikGovernedFundRelease;
}) {
  // Gets the request and, when found, its release. The one result colors the amount and fills the
  // pill, which keeps the two in agreement.
  const state = governedFundStatusLabel(release, request);
  // The line under the reference prefers the release's pi_reference, then the request's own
  // cofra_reference, so the row can still be told apart without its release.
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

/**
 * fill takes the width that the amount leaves, so a long reason wraps inside its column and the
 * amount keeps its place.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small },
  past: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  amount: { alignItems: 'flex-end', gap: spacing.tiny },
});
