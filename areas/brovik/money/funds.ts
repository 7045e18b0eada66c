import { type Fields, fieldsOf, firstOf, firstText, numberOf } from '@/base/fields';
import { listMyFunds, requestGovernedFunds } from '@/contract/wallet';
import { runProcedure } from '@/server/runProcedure';
import { sumOf } from '../records/money/sumOf';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { runTask } from '../workspace/tasks';
import type { Workspace } from '../workspace/workspace.types';
import type { StateLabel } from './states';

/** What clients have paid for, and how much of it the business can ask for before the handover. */
export const funds = slice('funds', () => ({
  governedFundReleases: [] as Fields[],
  /** Newest first. */
  governedWithdrawalRequests: [] as Fields[],
  /** Of the release whose money was asked for last. */
  governedWithdrawalSubmittingId: '',
}));

export const fundsLoader = loader({
  what: 'governed funds',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: () => runProcedure(listMyFunds, {}),
  take: (workspace, { releases, withdrawalRequests }) =>
    funds.change(workspace, {
      governedFundReleases: releases as Fields[],
      governedWithdrawalRequests: withdrawalRequests as Fields[],
    }),
  failure:
    'Brovik Manager could not load your governed Cofra funds. Existing funds have not been treated as zero.',
  watch: ({ me }) => ({
    brovik_cofra_payments: `tailor_uid=eq.${me}`,
    cofra_payout_requests: '',
    cofra_wallets: `user_id=eq.${me}`,
  }),
});

const textsOf = (fields: Fields, names: string): string[] =>
  names
    .split(' ')
    .map((name) => firstText(fields, name))
    .filter(Boolean);

const piKeys = 'piNo pi_no proformaNo proforma_no masterRef master_ref piV2Id pi_v2_id piId pi_id';
const jobKeys = 'jobRef job_ref serialNo serial_no orderId order_id id';

/** How an order names what a release names, from the surest to the vaguest. */
const orderNames: readonly [release: string, order: string][] = [
  ['cofra_reference', 'cofraReference cofra_reference'],
  [
    'receivable_id',
    'receivableId receivable_id cofraReceivableId receivableReference receivable_reference',
  ],
  ['pi_reference', piKeys],
  ['job_reference', jobKeys],
];

const metadataNames: readonly [metadata: string, order: string][] = [
  ['orderId order_id orderSerialNo order_serial_no jobRef job_ref', jobKeys],
  ['piNo pi_no proformaNo proforma_no masterRef master_ref piId pi_id', piKeys],
];

/** In a payment of the order, only the first name that says something counts. */
const paymentNames: readonly [release: string, payment: string][] = [
  ['cofra_reference', 'cofraReference cofra_reference'],
  ['receivable_id', 'receivableId receivable_id'],
  ['pi_reference', 'piNo pi_no piId pi_id'],
  ['job_reference', 'jobRef job_ref orderId order_id'],
];

/** Whether the money was paid for this order. */
export function matchesGovernedFund(release: Fields, order: Fields): boolean {
  const metadata = fieldsOf(release.metadata);
  // Two orders may have the same number.
  const orderId = firstText(metadata, 'orderId', 'order_id');
  if (orderId) return orderId === order.id;
  const payments: unknown = order.cofraPayments;
  const shares = (from: Fields, names: string, others: string) => {
    const known = textsOf(order, others);
    return textsOf(from, names).some((text) => known.includes(text));
  };
  return (
    orderNames.some(([name, others]) => shares(release, name, others)) ||
    metadataNames.some(([names, others]) => shares(metadata, names, others)) ||
    (Array.isArray(payments) &&
      payments.some((payment: Fields) =>
        paymentNames.some(([name, names]) => {
          const text = firstText(payment, ...names.split(' '));
          return text !== '' && text === firstText(release, name);
        }),
      ))
  );
}

export const findGovernedFundOrder = (
  release: Fields,
  all: readonly BrovikOrder[],
): BrovikOrder | undefined => all.find((order) => matchesGovernedFund(release, order));

const stateOf = (fields: Fields | undefined, name: string) =>
  firstText(fields ?? {}, name).toLowerCase();

export const isTransferred = (release: Fields): boolean =>
  stateOf(release, 'wallet_transfer_state') === 'transferred';

const isReturned = (release: Fields) => stateOf(release, 'wallet_transfer_state') === 'returned';

/** A rejected or cancelled one doesn't stand in the way of the next. */
export const findActiveGovernedRequest = (
  release: Fields,
  requests: readonly Fields[],
): Fields | undefined =>
  requests.find(
    (request) =>
      firstText(release, 'id') !== '' &&
      firstText(request, 'brovik_release_id') === firstText(release, 'id') &&
      !['cancelled', 'rejected'].includes(stateOf(request, 'request_state')),
  );

const requestLabels: Readonly<Record<string, StateLabel>> = {
  approved: { label: 'Approved · Awaiting Cofra Release', color: 'done' },
  held: { label: 'Held for Review', color: 'pending' },
  pending: { label: 'Ridaviv Ozozaz Review', color: 'negotiating' },
  rejected: { label: 'Rejected', color: 'dangerText' },
  cancelled: { label: 'Cancelled', color: 'mutedText' },
};

export function governedFundStatusLabel(release: Fields = {}, request?: Fields): StateLabel {
  if (isTransferred(release)) return { label: 'Released to Cofra', color: 'done' };
  if (isReturned(release)) return { label: 'Returned to client', color: 'mutedText' };
  const asked = requestLabels[stateOf(request, 'request_state')];
  if (asked) return asked;
  return numberOf(release.initial_access_amount) > 0
    ? { label: 'Eligible to Request', color: 'accent' }
    : { label: 'Held until receipt', color: 'pending' };
}

/** What can be asked for now, in naira. */
export const requestableAmount = (release: Fields, requests: readonly Fields[]): number =>
  isTransferred(release) || findActiveGovernedRequest(release, requests)
    ? 0
    : Math.max(numberOf(release.initial_access_amount), 0);

export const governedRemainder = (release: Fields): number =>
  Math.max(numberOf(release.total_tailor_amount) - numberOf(release.initial_access_amount), 0);

/** Where the business stands, over all payments. */
export function fundPosition(releases: readonly Fields[], requests: readonly Fields[]) {
  const isOpen = (request: Fields) =>
    ['pending', 'held', 'approved'].includes(stateOf(request, 'request_state')) &&
    // What has arrived or gone back isn't pending any more.
    !releases.some(
      (release) =>
        (isTransferred(release) || isReturned(release)) &&
        firstText(release, 'id') === firstText(request, 'brovik_release_id'),
    );
  return {
    entitlement: sumOf(releases, (each) => numberOf(each.total_tailor_amount)),
    available: sumOf(releases, (each) => requestableAmount(each, requests)),
    remainder: sumOf(releases, governedRemainder),
    pending: sumOf(requests.filter(isOpen), (each) => numberOf(each.requested_amount)),
    released: sumOf(releases.filter(isTransferred), (each) =>
      numberOf(numberOf(each.approved_wallet_amount) || firstOf(each, 'initial_access_amount')),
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
  release: Fields,
): Promise<void> {
  const id = firstText(release, 'id');
  if (!id) return;
  await runTask(workspace, withdrawalTask, withdrawalFailure, async () => {
    funds.change(workspace, { governedWithdrawalSubmittingId: id });
    const request = await runProcedure(requestGovernedFunds, {
      p_cofra_reference: firstText(release, 'cofra_reference'),
    });
    if (!request?.id) throw new Error('Governed withdrawal request was not created.');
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
