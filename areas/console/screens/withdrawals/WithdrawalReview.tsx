/*
 * Shows the panel in which staff decide on one withdrawal. WithdrawalReview watches the page's
 * withdrawalReview store and renders nothing while it holds no request. The inner Review keeps the
 * typed reason and passes it with the request to decideWithdrawal, which does the writing. Closing
 * the panel means setting the stored request back to null.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { inTitle, shortIds } from '@/base/inWords';
import { formatMoney, moneyOf } from '@/base/money';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { canSettle, decideWithdrawal, withdrawalReview } from '../../withdrawals/decisions';
import type { CofraPayoutRequest } from '../../withdrawals/payoutRequests';
import { ReviewPanel } from '../pieces/ReviewPanel';
import { useConsole } from '../useConsole';

export function WithdrawalReview() {
  const request = useStore(withdrawalReview(useConsole()), (state) => state.request);
  // The key makes React mount a fresh Review for another request, so a reason typed for one
  // withdrawal is not sent with the next.
  return request && <Review key={request.id} request={request} />;
}

function Review({ request }: { request: CofraPayoutRequest }) {
  const page = useConsole();
  const [reason, setReason] = useState('');
  // Read from the stored request, not from the live queue. SETTLE is therefore enabled only if the
  // status was already approved in the copy that was opened. It also makes APPROVE less prominent.
  const isApproved = canSettle(request);
  // Builds a press handler for one decision, with the reason as it stood at the last render. A
  // blank reason is fine, since decideWithdrawal then notes its own text. The promise is dropped
  // with void because a press handler has no use for it.
  const decide = (name: Parameters<typeof decideWithdrawal>[1]) => () =>
    void decideWithdrawal(page, name, request, reason);
  return (
    <ReviewPanel
      title="WITHDRAWAL REVIEW"
      subject="Cofra Request"
      reason={reason}
      onReason={setReason}
      onClose={() => withdrawalReview(page).setState({ request: null })}
      facts={[
        { label: 'User UID', value: shortIds(request.uid) || 'Unknown' },
        { label: 'Owner of the Wallet', value: request.ownerName || 'Without a name' },
        { label: 'Request Type', value: inTitle(request.requestType) },
        { label: 'Status', value: request.status.toUpperCase(), color: 'warning' },
        { label: 'Gross Amount', value: formatMoney(moneyOf(request.amount)) },
        { label: 'Fee', value: formatMoney(moneyOf(request.fee)) },
        { label: 'Net Amount', value: formatMoney(moneyOf(request.netAmount)), color: 'success' },
        { label: 'Destination', value: request.destinationAccountId || 'Not attached' },
        { label: 'Name at the Bank', value: request.accountName || 'Not available' },
      ]}
    >
      <Button
        compact
        icon="checkmark"
        kind={isApproved ? 'quiet' : 'filled'}
        label="APPROVE WITHDRAWAL"
        onPress={decide('approveWithdrawal')}
      />
      <Button
        compact
        icon="checkmark-done"
        disabled={!isApproved}
        label="SETTLE WITHDRAWAL"
        onPress={decide('settleWithdrawal')}
      />
      <Button
        compact
        icon="pause"
        kind="quiet"
        label="HOLD WITHDRAWAL"
        onPress={decide('holdWithdrawal')}
      />
      <Button
        compact
        icon="close"
        kind="danger"
        label="REJECT WITHDRAWAL"
        onPress={decide('rejectWithdrawal')}
      />
      <Text variant="note" color="mutedText">
        Reserved funds remain protected while the request is pending, approved, or held. Rejection
        refunds the reserved amount, while settlement completes the withdrawal.
      </Text>
    </ReviewPanel>
  );
}
