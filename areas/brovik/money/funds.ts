import {
  askForGovernedFunds,
  type BrovikGovernedFundRelease,
  type BrovikGovernedWithdrawalRequest,
  listGovernedFunds,
} from '../records/money/governedFunds';
import { sumOf } from '../records/money/sumOf';
import { workspaceAlert } from '../workspace/alerts';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { runTask } from '../workspace/tasks';
import type { Workspace } from '../workspace/workspace.types';
import type { StateLabel } from './states';

/** What clients have paid for, and how much of it the business can ask for before the handover. */
export const funds = slice('funds', () => ({
  governedFundReleases: [] as BrovikGovernedFundRelease[],
  /** Newest first. */
  governedWithdrawalRequests: [] as BrovikGovernedWithdrawalRequest[],
  /** Of the release whose money was asked for last. */
  governedWithdrawalSubmittingId: '',
}));

export const fundsLoader = loader({
  what: 'governed funds',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: listGovernedFunds,
  take: (workspace, { releases, withdrawalRequests }) =>
    funds.change(workspace, {
      governedFundReleases: releases,
      governedWithdrawalRequests: withdrawalRequests,
    }),
  failure:
    'Brovik Manager could not load your governed Cofra funds. Existing funds have not been treated as zero.',
  watch: ({ me }) => ({
    brovik_cofra_payments: `tailor_uid=eq.${me}`,
    cofra_payout_requests: '',
    cofra_wallets: `user_id=eq.${me}`,
  }),
});

export const isTransferred = (release: BrovikGovernedFundRelease): boolean =>
  release.wallet_transfer_state === 'transferred';

const isReturned = (release: BrovikGovernedFundRelease) =>
  release.wallet_transfer_state === 'returned';

/** A rejected or cancelled one doesn't stand in the way of the next. */
export const findActiveGovernedRequest = (
  release: BrovikGovernedFundRelease,
  requests: readonly BrovikGovernedWithdrawalRequest[],
): BrovikGovernedWithdrawalRequest | undefined =>
  requests.find(
    (request) =>
      release.id !== '' &&
      request.brovik_release_id === release.id &&
      !declined.includes(request.request_state),
  );

const requestLabels: Readonly<Record<string, StateLabel>> = {
  approved: { label: 'Approved · Awaiting Cofra Release', color: 'done' },
  held: { label: 'Held for Review', color: 'pending' },
  pending: { label: 'Ridaviv Ozozaz Review', color: 'negotiating' },
  rejected: { label: 'Rejected', color: 'dangerText' },
  cancelled: { label: 'Cancelled', color: 'mutedText' },
};

const declined = ['rejected', 'cancelled'];

/** How a payment stands, or one request for a part of it. A rejected request stays so after the money has come. */
export function governedFundStatusLabel(
  release?: BrovikGovernedFundRelease,
  request?: BrovikGovernedWithdrawalRequest,
): StateLabel {
  const state = request?.request_state ?? '';
  if (declined.includes(state)) return requestLabels[state]!;
  if (release && isTransferred(release)) return { label: 'Released to Cofra', color: 'done' };
  if (release && isReturned(release)) return { label: 'Returned to client', color: 'mutedText' };
  const asked = requestLabels[state];
  if (asked) return asked;
  return release && release.initial_access_amount > 0
    ? { label: 'Eligible to Request', color: 'accent' }
    : { label: 'Held until receipt', color: 'pending' };
}

/** What can be asked for now, in naira. */
export const requestableAmount = (
  release: BrovikGovernedFundRelease,
  requests: readonly BrovikGovernedWithdrawalRequest[],
): number =>
  isTransferred(release) || findActiveGovernedRequest(release, requests)
    ? 0
    : Math.max(release.initial_access_amount, 0);

export const governedRemainder = (release: BrovikGovernedFundRelease): number =>
  Math.max(release.total_tailor_amount - release.initial_access_amount, 0);

/** Where the business stands, over all payments. */
export function fundPosition(
  releases: readonly BrovikGovernedFundRelease[],
  requests: readonly BrovikGovernedWithdrawalRequest[],
) {
  const isOpen = (request: BrovikGovernedWithdrawalRequest) =>
    ['pending', 'held', 'approved'].includes(request.request_state) &&
    // What has arrived or gone back isn't pending any more.
    !releases.some(
      (release) =>
        (isTransferred(release) || isReturned(release)) && release.id === request.brovik_release_id,
    );
  return {
    entitlement: sumOf(releases, (each) => each.total_tailor_amount),
    available: sumOf(releases, (each) => requestableAmount(each, requests)),
    remainder: sumOf(releases, governedRemainder),
    pending: sumOf(requests.filter(isOpen), (each) => each.requested_amount),
    released: sumOf(
      releases.filter(isTransferred),
      (each) => each.approved_wallet_amount || each.initial_access_amount,
    ),
  };
}

/** One at a time. */
export const withdrawalTask = 'withdrawal';

const withdrawalFailure: [string, string] = [
  'Brovik Manager withdrawal',
  'Brovik Manager + Cofra Payment Policy could not submit this governed withdrawal request. Refresh the Order and confirm that the payment is eligible for withdrawal.',
];

/** Asks for the part of a payment that comes before the handover. The server knows how much that is. */
export async function requestGovernedWithdrawal(
  workspace: Workspace,
  release: BrovikGovernedFundRelease,
): Promise<void> {
  const { id } = release;
  if (!id) return;
  await runTask(workspace, withdrawalTask, withdrawalFailure, async () => {
    funds.change(workspace, { governedWithdrawalSubmittingId: id });
    const request = await askForGovernedFunds(release.cofra_reference);
    if (!request.id) throw new Error('Governed withdrawal request was not created.');
    funds.change(workspace, ({ governedWithdrawalRequests: others }) => ({
      governedWithdrawalRequests: [request, ...others.filter((other) => other.id !== request.id)],
    }));
    workspaceAlert(
      workspace,
      'success',
      'Withdrawal request submitted',
      'Your Brovik Manager governed withdrawal request has been submitted to Ridaviv Ozozaz for review.',
    );
  });
}
