/*
 * Turns rows of the payout request table into typed requests and offers them to the console as two
 * live lists: those still open, and the latest settled ones. Both listeners come from
 * `followRequests`, which loads with the query it is given, maps the rows and leaves the following
 * of the table to `followTable`. `liveList` then wraps each listener.
 */
import { type Fields, fieldsOf, firstText, numberOf, textOf } from '@/base/fields';
import { deskReaders } from '@/contract/staffRoles';
import { supabase } from '@/server/client';
import { followTable } from '@/server/documents';
import { type Listen, liveList } from '../liveList';

/** Somebody wants money from their wallet, in naira. */
export interface CofraPayoutRequest {
  id: string;
  uid: string;
  /** Of the wallet. */
  ownerName: string;
  /** With the fee. */
  amount: number;
  fee: number;
  netAmount: number;
  currency: string;
  status: string;
  requestType: string;
  /** The bank account, and whose it is there. */
  destinationAccountId: string;
  accountName: string;
  settlementReference: string;
}

/**
 * An empty currency, status or request type gets a default, as `||` replaces empty texts. The net
 * amount uses `??` instead, so a stored 0 is kept and the row's amount steps in just for a missing
 * one: an amount of 5000 without a net amount gives 5000.
 */
export function toPayoutRequest(row: Fields): CofraPayoutRequest {
  const metadata = fieldsOf(row.metadata);
  return {
    id: textOf(row.id),
    uid: textOf(row.uid),
    ownerName: textOf(metadata.ownerName),
    amount: numberOf(row.amount),
    fee: numberOf(metadata.fee),
    netAmount: numberOf(metadata.netAmount ?? row.amount),
    currency: textOf(row.currency) || 'NGN',
    status: textOf(row.status) || 'pending',
    requestType:
      firstText(metadata, 'requestType', 'purpose') || firstText(row, 'reason') || 'wallet_payout',
    destinationAccountId: textOf(row.bank_account_id),
    accountName: textOf(metadata.accountName),
    settlementReference: textOf(metadata.settlementReference),
  };
}

/** "Zuma Bank …6789" */
export const destinationOf = ({ destinationAccountId }: CofraPayoutRequest): string =>
  destinationAccountId.replace(/\d+(?=\d{4}$)/, '…');

const table = 'cofra_payout_requests';
const requests = () => supabase.from(table).select();

const followRequests =
  (
    name: string,
    channel: string,
    find: (all: ReturnType<typeof requests>) => ReturnType<typeof requests>,
  ): Listen<CofraPayoutRequest> =>
  (onList, onError) => {
    // `throwOnError` makes a failed query reject. Without it the error would come back as a value,
    // with null as the data.
    const load = async () => (await find(requests()).throwOnError()).data.map(toPayoutRequest);
    return followTable(table, channel, load, onList, (error) => {
      console.warn(`[CommandCenter] ${name} listener failed:`, error);
      onError(error);
    });
  };

/**
 * A status that is neither here nor 'settled' shows up in neither list.
 */
const openStatuses = ['pending', 'simulation_pending', 'held', 'approved'];

/** All that are open: whoever has waited longest comes first. */
export const listenForWithdrawalQueue = followRequests(
  'withdrawal queue',
  'durvane_cofra_withdrawals',
  (all) => all.in('status', openStatuses).order('requested_at'),
);

/**
 * Shared by the query and the list's `max`, so that both stop at the same count.
 */
const newestSettled = 50;

export const listenForSettlementHistory = followRequests(
  'settlement history',
  'durvane_cofra_settlements',
  (all) =>
    all.eq('status', 'settled').order('settled_at', { ascending: false }).limit(newestSettled),
);

export const withdrawalQueue = liveList(
  listenForWithdrawalQueue,
  'Could not load withdrawal queue',
  { readers: deskReaders.withdrawals },
);

export const settlementHistory = liveList(
  listenForSettlementHistory,
  'Could not load settlement history',
  { readers: deskReaders.withdrawals, max: newestSettled },
);
