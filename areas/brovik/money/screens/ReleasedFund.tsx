/*
 * Shows how far one released fund has come and lets the business ask for the part that can be
 * requested. The release comes from the caller, while withdrawal requests and the id being
 * submitted are read from the funds slice, and the handover time from the orders slice. Callers
 * choose the wording and may put their own details between the facts and the note on the
 * remainder.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { hasLeft } from '../../orders/orderFacts';
import { orders } from '../../orders/orders';
import { formatAmount } from '../../records/money/formatAmount';
import {
  type BrovikGovernedFundRelease,
  type BrovikGovernedWithdrawalRequest,
} from '../../records/money/governedFunds';
import { useIsRunning } from '../../workspace/screens/useIsRunning';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  findActiveGovernedRequest,
  funds,
  governedFundStatusLabel,
  governedRemainder,
  requestableAmount,
  requestGovernedWithdrawal,
  withdrawalTask,
} from '../funds';

/**
 * The fallback also replaces an empty state, not only a missing one.
 */
export const stateInWords = (state: string, fallback: string) =>
  inWords(state || fallback).toUpperCase();

/**
 * A hook, so it has to be called on each render, before any early return. There may be no active
 * request, and callers check for that.
 */
export const useActiveRequest = (release: BrovikGovernedFundRelease) =>
  findActiveGovernedRequest(
    release,
    useSlice(funds, (now) => now.governedWithdrawalRequests),
  );

/** "Requested ₦60,500 · Ref BR-12", and below it what the office says of its decision. */
export const withReason = (request: BrovikGovernedWithdrawalRequest, state: string) =>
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
export function ReleasedFund({
  release,
  undecided,
  label,
  busyLabel,
  children,
}: PropsWithChildren<ReleasedFundProps>) {
  const workspace = useWorkspace();
  // Read once for two uses: the label in the pill, and the amount that can still be requested,
  // which decides whether the button shows.
  const requests = useSlice(funds, (now) => now.governedWithdrawalRequests);
  // The task below is shared by all releases, so this tells whose request is running. If release A
  // is being asked for, A's button is busy and B's is disabled, and no second request starts from
  // B's button.
  const isOwn = useSlice(funds, (now) => now.governedWithdrawalSubmittingId === release.id);
  const isAsking = useIsRunning(withdrawalTask);
  const state = governedFundStatusLabel(release, findActiveGovernedRequest(release, requests));
  // Only an order that has left gives a time. If it hasn't, or isn't in the slice, the sentence
  // about the client being asked is left out.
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
          { label: 'Ridaviv Ozozaz', value: stateInWords(release.cc_governance_status, undecided) },
          {
            label: 'Wallet transfer',
            value: stateInWords(release.wallet_transfer_state, 'not eligible'),
          },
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

/**
 * In a row the pill keeps its own width; in a column it would stretch across the card.
 */
const styles = StyleSheet.create({
  state: { flexDirection: 'row' },
});
