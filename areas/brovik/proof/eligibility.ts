/*
 * Keeps what the server last said about complaining of or returning a transaction, and puts it
 * into one line of words. The two refresh functions write to the same slice under
 * `transactionKey`: one replaces the eligibility and the cases of a single transaction, the other
 * only the cases of a list. `describeEligibility` doesn't read the slice; it works on the
 * eligibility it is handed.
 */
import { formatDay } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { inSentence } from '@/base/inWords';
import type { BrovikTransactionEligibility } from '@/contract/tailoringProof';
import { serverNow } from '@/server/clock';
import {
  listBrovikDisputeCasesForTransaction,
  listBrovikDisputeCasesForTransactions,
  type ReportedCase,
} from '../records/proof/cases';
import { getBrovikTransactionEligibility, type TransactionType } from '../records/proof/evidence';
import type { Transaction } from '../records/proof/transactions';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

/** What was last read about transactions, by names such as "order:BM-1". */
export const eligibility = slice('eligibility', () => ({
  /** Until when something can be complained of or given back. */
  transactionEligibility: {} as Readonly<Record<string, BrovikTransactionEligibility | null>>,
  /** Also those that have ended. */
  reportedCases: {} as Readonly<Record<string, readonly ReportedCase[]>>,
}));

export const transactionKey = (type: TransactionType, id: string): string => `${type}:${id}`;

/** Never fails: what was read before stays. */
export async function refreshTransactionEligibility(
  workspace: Workspace,
  type: TransactionType,
  id: string,
): Promise<void> {
  try {
    // Both reads must succeed before anything is written, so a failure of one leaves both old
    // entries in place.
    const [found, cases] = await Promise.all([
      getBrovikTransactionEligibility(type, id),
      listBrovikDisputeCasesForTransaction(type, id),
    ]);
    const key = transactionKey(type, id);
    // Builds on the records handed over at the moment of the change, not on any read before the
    // wait, so entries of other transactions written meanwhile aren't lost.
    eligibility.change(workspace, ({ transactionEligibility, reportedCases }) => ({
      transactionEligibility: { ...transactionEligibility, [key]: found },
      reportedCases: { ...reportedCases, [key]: cases },
    }));
  } catch (error) {
    console.warn('[BrovikManagerNative] eligibility refresh failed', type, id, error);
  }
}

/** For a list of orders or sales. Never fails, either. */
export async function refreshReportedCases(
  workspace: Workspace,
  type: TransactionType,
  ids: readonly string[],
): Promise<void> {
  try {
    const cases = await listBrovikDisputeCasesForTransactions(type, ids);
    // An id without cases gets an empty list, which also replaces a list read earlier.
    const found = ids.map((id) => [
      transactionKey(type, id),
      cases.filter(({ transactionId }) => transactionId === id),
    ]);
    eligibility.change(workspace, ({ reportedCases }) => ({
      reportedCases: { ...reportedCases, ...Object.fromEntries(found) },
    }));
  } catch (error) {
    console.warn('[BrovikManagerNative] reported cases not read', type, error);
  }
}

const msPerHour = 3_600_000;
const count = (number: number, unit: string) => `${number} ${unit}${number === 1 ? '' : 's'}`;

/** "2 days 6h" */
function timeLeft(remaining: number): string {
  // Rounds up to whole hours, and never below one: 53.2 hours become 54, so "2 days 6h"; 47.5
  // become 48, so "2 days"; 0 becomes "1 hour".
  const allHours = Math.max(Math.ceil(remaining / msPerHour), 1);
  const [days, hours] = [Math.floor(allHours / 24), allHours % 24];
  if (!days) return count(hours, 'hour');
  return hours ? `${count(days, 'day')} ${hours}h` : count(days, 'day');
}

/** One line on what a client can still do. */
export function describeEligibility(
  type: TransactionType,
  { receiptConfirmedAt }: Pick<Transaction, 'receiptConfirmedAt'>,
  found: BrovikTransactionEligibility | null | undefined,
): string {
  if (!found) {
    return receiptConfirmedAt
      ? 'Checking eligibility with Orvanta…'
      : 'Eligibility begins after governed receipt confirmation.';
  }
  // Comes before the dates are looked at: an active case counts even if the period has ended or
  // was never set.
  if (found.eligibilityPreservedByActiveCase) return 'Eligibility preserved · active Tovrin case';
  const isReturn = type === 'market';
  const [expiry, isEligible] = isReturn
    ? [found.returnEligibilityExpiryTimestamp, found.returnEligible]
    : [found.disputeEligibilityExpiryTimestamp, found.disputeEligible];
  const period = isReturn ? 'return period' : 'issue-reporting period';
  if (!expiry) {
    return `${inSentence(period)} is not yet configured by CC.`;
  }
  const [end, now] = [timeOf(expiry), timeOf(found.serverNow ?? serverNow())];
  // Comparisons with NaN are false, so an unreadable date would otherwise pass the next check and
  // show as "NaN hours".
  if (Number.isNaN(end) || Number.isNaN(now)) return 'Eligibility status unavailable.';
  // An end that equals now is still open; one millisecond earlier has ended.
  if (!isEligible || end < now) return `Standard ${period} ended ${formatDay(end)}`;
  const what = isReturn ? 'Return' : 'Problem reporting';
  return `${what} eligible · ${timeLeft(end - now)} remaining`;
}
