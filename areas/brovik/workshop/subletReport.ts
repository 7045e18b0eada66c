/*
 * Sums up the work that a business gives to others and takes from them. Each sublet is outgoing or
 * incoming by comparing its two business ids with `me`; counts, amounts and times come from these
 * lists. A second pass groups the sublets by partner and ranks the partners.
 */
import { timeOf } from '@/base/fields';
import { sumOf } from '../records/money/sumOf';
import type { BrovikSublet } from '../records/work/sublets';

const msPerDay = 86_400_000;

interface Counterparty {
  uid: string;
  name: string;
  jobs: number;
  completed: number;
  /** Completed ones that had an agreed day, and those of them that kept it. */
  dated: number;
  onTime: number;
}

const isCompleted = ({ status }: BrovikSublet) => status.toLowerCase() === 'completed';
/**
 * Cancelled and disputed sublets are neither active nor completed, so they don't count towards
 * what is payable or receivable.
 */
const isActive = ({ status }: BrovikSublet) =>
  !['completed', 'cancelled', 'disputed'].includes(status.toLowerCase());

/** Null without both dates. Any moment of the agreed day is in time. */
function wasOnTime({ completionDate, completedAt }: BrovikSublet): boolean | null {
  // With an agreed day that starts at 00:00, completion at 18:00 is 18 hours after it and in time;
  // 00:00 of the next day is a full day after it and late. A missing date makes the difference
  // NaN.
  const late = timeOf(completedAt) - timeOf(completionDate);
  return Number.isNaN(late) ? null : late < msPerDay;
}

const amountOf = (sublets: readonly BrovikSublet[]) =>
  sumOf(sublets, ({ agreedAmount }) => Number(agreedAmount));

/** How work with other businesses goes, in naira. `me` is the business, `names` are those of its partners. */
export function subletReportOf(
  all: readonly BrovikSublet[],
  me: string,
  names: Readonly<Record<string, string>> = {},
) {
  const outgoing = all.filter(({ originBusinessUid }) => originBusinessUid === me);
  const incoming = all.filter(({ receivingBusinessUid }) => receivingBusinessUid === me);
  const completed = all.filter(isCompleted);
  // The filter also drops NaN, so sublets without both dates, or completed before they were
  // accepted, don't distort the average.
  const days = completed
    .map(({ acceptedAt, completedAt }) => (timeOf(completedAt) - timeOf(acceptedAt)) / msPerDay)
    .filter((length) => length >= 0);
  const punctual = completed.map(wasOnTime).filter((kept) => kept !== null);

  const others = new Map<string, Counterparty>();
  for (const sublet of all) {
    const isOrigin = sublet.originBusinessUid === me;
    const uid = isOrigin ? sublet.receivingBusinessUid : sublet.originBusinessUid;
    if (!uid) continue;
    const shopId = isOrigin ? sublet.receivingShopId : sublet.originShopId;
    const name = names[sublet.b2bRelationshipId] || shopId || 'Connected T/B';
    // The name comes from the partner's first sublet in the list and isn't changed by later ones.
    const other = others.get(uid) ?? { uid, name, jobs: 0, completed: 0, dated: 0, onTime: 0 };
    // Three completed sublets, one in time, one late and one without an agreed day, give
    // `completed` 3, `dated` 2 and `onTime` 1. Measured against `dated`, the missing day doesn't
    // count as late.
    const kept = isCompleted(sublet) ? wasOnTime(sublet) : null;
    other.jobs += 1;
    other.completed += Number(isCompleted(sublet));
    other.dated += Number(kept !== null);
    other.onTime += Number(kept === true);
    others.set(uid, other);
  }
  return {
    activeOutgoing: outgoing.filter(isActive).length,
    activeIncoming: incoming.filter(isActive).length,
    completedOutgoing: outgoing.filter(isCompleted).length,
    completedIncoming: incoming.filter(isCompleted).length,
    payable: amountOf(outgoing.filter(isActive)),
    receivable: amountOf(incoming.filter(isActive)),
    /** In days. Null if nothing has been completed. */
    average: days.length ? days.reduce((sum, each) => sum + each, 0) / days.length : null,
    onTimeRate: punctual.length ? (punctual.filter(Boolean).length / punctual.length) * 100 : 0,
    counterparties: [...others.values()].sort(
      (one, other) => other.completed - one.completed || other.jobs - one.jobs,
    ),
  };
}
