/*
 * Carries out the four moves staff can make on a withdrawal. The withdrawalReview store holds the
 * open request, and decideWithdrawal looks up the chosen move, has the server make it and
 * describes it for the audit log. The change itself is left to the transitionWithdrawal procedure;
 * no balance is worked out here. A successful answer must say so explicitly, or the move counts as
 * failed.
 */
import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { transitionWithdrawal, type WithdrawalMove } from '@/contract/withdrawals';
import { runProcedure } from '@/server/runProcedure';
import { pageState } from '@/store/pageState';
import type { NewAuditEntry } from '../audit/auditLog';
import type { ConsolePage } from '../consolePage';
import { runAction } from '../runAction';
import type { CofraPayoutRequest } from './payoutRequests';

/** The request under review, as it was when it was opened. */
export const withdrawalReview = pageState(() =>
  createStore<{ request: CofraPayoutRequest | null }>(() => ({ request: null })),
);

/**
 * Ignores case, so 'APPROVED' passes too. The review panel uses it for its button and
 * decideWithdrawal as its guard, which keeps the two in step.
 */
export const canSettle = ({ status }: CofraPayoutRequest) => status.toLowerCase() === 'approved';

interface Decision {
  move: WithdrawalMove;
  /** What is noted, if the staff give no reason of their own. */
  reason: string;
  action: NewAuditEntry['action'];
  summary: string;
  success: string;
  failure: string;
}

/**
 * The keys are what the panel's buttons pass as a name, and move is what the server is told. With
 * satisfies each entry is checked, while the exact names remain available as a type.
 */
const decisions = {
  approveWithdrawal: {
    move: 'approve',
    reason: 'Approved by Ridaviv Ozozaz staff',
    action: 'payout_approved',
    summary: 'Approved Cofra withdrawal request',
    success: 'Withdrawal approved ✓',
    failure: 'Withdrawal approval failed',
  },
  settleWithdrawal: {
    move: 'settle',
    reason: 'Marked as settled from Orvanta Ridaviv Ozozaz',
    action: 'settlement_processed',
    summary: 'Cofra withdrawal marked as settled',
    success: 'Withdrawal settled ✓',
    failure: 'Settlement failed',
  },
  holdWithdrawal: {
    move: 'hold',
    reason: 'Held for manual Ridaviv Ozozaz review',
    action: 'payout_held',
    summary: 'Withdrawal placed on hold from Ridaviv Ozozaz',
    success: 'Withdrawal placed on hold ✓',
    failure: 'Hold failed',
  },
  rejectWithdrawal: {
    move: 'reject',
    reason: 'Rejected by Ridaviv Ozozaz staff',
    action: 'payout_rejected',
    summary: 'Withdrawal rejected from Ridaviv Ozozaz',
    success: 'Withdrawal rejected ✓',
    failure: 'Failed to reject withdrawal',
  },
} satisfies Record<string, Decision>;

export async function decideWithdrawal(
  page: ConsolePage,
  name: keyof typeof decisions,
  request: CofraPayoutRequest,
  ownReason = '',
): Promise<void> {
  const { move, reason, action, summary, success, failure } = decisions[name];
  // Checked here as well as on the button, so the rule holds for any caller. It returns before
  // anything is written, and the review stays open.
  if (move === 'settle' && !canSettle(request)) {
    return page.showMsg('Only approved withdrawals can be settled', 'error');
  }
  const { id, uid, requestType, amount, fee, netAmount, currency } = request;
  // The wallet and the audit log get the same reference.
  const settlementReference = move === 'settle' ? `OV-SETTLE-${Date.now()}` : '';
  await runAction(page, {
    async write(staff) {
      // The reason is trimmed first, so one made of spaces gives way to the default text.
      const answer = await runProcedure(transitionWithdrawal, {
        p_request_id: id,
        p_action: move,
        p_actor_uid: staff.uid,
        p_reason: ownReason.trim() || reason,
        p_settlement_reference: settlementReference,
      });
      // The procedure can refuse without throwing. A missing answer, or one whose ok is anything
      // but true, is turned into an error here so that it does not pass for a success.
      if (answer?.ok !== true) throw new Error(`Withdrawal ${move} failed`);
    },
    audit: {
      action,
      targetType: 'wallet_payout_request',
      targetId: id,
      summary,
      metadata:
        move === 'reject'
          ? { amount, netAmount }
          : {
              uid,
              requestType,
              amount,
              fee,
              netAmount,
              currency,
              ...(settlementReference && { settlementReference }),
            },
    },
    // Empties the store that the review panel watches, which makes the panel disappear.
    close: () => withdrawalReview(page).setState({ request: null }),
    success,
    failure,
    ...(move === 'reject' && {
      // Only a rejection brings its own way to show a failure, an alert. The other moves leave
      // that to runAction.
      showFailure: (message: string) => brovikAlertAlert('Ridaviv Ozozaz', message),
    }),
  });
}
