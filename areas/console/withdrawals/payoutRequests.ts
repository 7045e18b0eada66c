import { type Fields, fieldsOf, firstText, numberOf, textOf } from '@/base/fields';
import { supabase } from '@/server/client';
import { followTable } from '@/server/documents';
import { type Listen, liveList } from '../liveList';

/** Somebody wants money from their wallet, in naira. */
export interface CofraPayoutRequest {
  id: string;
  uid: string;
  /** With the fee. */
  amount: number;
  fee: number;
  netAmount: number;
  currency: string;
  status: string;
  requestType: string;
  /** The bank account. */
  destinationAccountId: string;
  settlementReference: string;
}

export function toPayoutRequest(row: Fields): CofraPayoutRequest {
  const metadata = fieldsOf(row.metadata);
  return {
    id: textOf(row.id),
    uid: textOf(row.uid),
    amount: numberOf(row.amount),
    fee: numberOf(metadata.fee),
    netAmount: numberOf(metadata.netAmount ?? row.amount),
    currency: textOf(row.currency) || 'NGN',
    status: textOf(row.status) || 'pending',
    requestType:
      firstText(metadata, 'requestType', 'purpose') || firstText(row, 'reason') || 'wallet_payout',
    destinationAccountId: textOf(row.bank_account_id),
    settlementReference: textOf(metadata.settlementReference),
  };
}

const table = 'cofra_payout_requests';
const maxRequests = 50;

/** The newest requests with one of these statuses. */
const requestsWith =
  (
    name: string,
    channel: string,
    statuses: string[],
    time: 'requested_at' | 'settled_at',
  ): Listen<CofraPayoutRequest> =>
  (onList, onError) => {
    const load = async () => {
      const { data } = await supabase
        .from(table)
        .select()
        .in('status', statuses)
        .order(time, { ascending: false })
        .limit(maxRequests)
        .throwOnError();
      return data.map(toPayoutRequest);
    };
    return followTable(table, channel, load, onList, (error) => {
      console.warn(`[CommandCenter] ${name} listener failed:`, error);
      onError(error);
    });
  };

export const listenForWithdrawalQueue = requestsWith(
  'withdrawal queue',
  'durvane_cofra_withdrawals',
  ['pending', 'simulation_pending', 'held', 'approved'],
  'requested_at',
);

export const listenForSettlementHistory = requestsWith(
  'settlement history',
  'durvane_cofra_settlements',
  ['settled'],
  'settled_at',
);

export const withdrawalQueue = liveList(
  listenForWithdrawalQueue,
  'Could not load withdrawal queue',
);

export const settlementHistory = liveList(
  listenForSettlementHistory,
  'Could not load settlement history',
);
