import type { WalletReceipt } from '@/areas/wallet/receipts';
import { dayOf, parseDay } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import { isBilled, outstandingOf, paidOutsideCofra } from '../money/states';
import { isRefunded, stageOf } from '../orders/orderFacts';
import type { BrovikProformaInvoice } from '../records/money/invoices';
import { collectedIn } from '../records/money/receipts';
import { sumOf } from '../records/money/sumOf';
import type { BrovikOrder } from '../records/work/orders';
import { slice } from '../workspace/slices';

export type ReportPeriod = 'this_month' | 'three_months' | 'this_year' | 'all_time';
export type ReportSection = 'overview' | 'financial' | 'production' | 'clients' | 'sublet';

export const reports = slice('reports', () => ({
  reportPeriod: 'this_month' as ReportPeriod,
  reportSection: 'overview' as ReportSection,
}));

interface ReportRecords {
  orders: readonly BrovikOrder[];
  /** What clients are asked to pay. */
  proformas: readonly BrovikProformaInvoice[];
  receipts: readonly WalletReceipt[];
}

/** What went back to the client was neither billed nor paid in the end. Kept invoices may be older than this field. */
const refundedIn = ({ refundedAmount = 0 }: BrovikProformaInvoice) => refundedAmount;

const billings = new WeakMap<readonly BrovikProformaInvoice[], Billing>();

interface Billing {
  count: number;
  invoiced: number;
  paid: number;
  outstanding: number;
}

/**
 * What the business has billed and got, in naira, of all its proforma invoices. Added up once for each list,
 * as Home opens often.
 */
export function billingOf(proformas: readonly BrovikProformaInvoice[]): Billing {
  const known = billings.get(proformas);
  if (known) return known;
  // The charges may have stayed when the price went back.
  const billed = proformas.filter((each) => isBilled(each) || refundedIn(each) > 0);
  const billing = {
    count: billed.length,
    invoiced: sumOf(billed, (each) => each.totalAmount - refundedIn(each)),
    paid: sumOf(billed, (each) => each.paidAmount - refundedIn(each)),
    outstanding: sumOf(billed, outstandingOf),
  };
  billings.set(proformas, billing);
  return billing;
}

/** By the phone's own calendar. */
function startOf(period: ReportPeriod, now: number): number {
  const date = new Date(now);
  const [year, month] = [date.getFullYear(), date.getMonth()];
  if (period === 'all_time') return -Infinity;
  if (period === 'this_year') return new Date(year, 0).getTime();
  return new Date(year, period === 'this_month' ? month : month - 2).getTime();
}

interface Dated {
  createdAt: unknown;
  updatedAt?: unknown;
}

/** Finds the records of a period. */
export function within(period: ReportPeriod, now = serverNow()): (record: Dated) => boolean {
  if (period === 'all_time') return () => true;
  const start = startOf(period, now);
  return ({ createdAt, updatedAt }) => {
    const time = timeOf(createdAt || updatedAt);
    return time >= start && time <= now;
  };
}

const percent = (part: number, whole: number) => (whole ? (part / whole) * 100 : 0);

const lastMonths = 6;

interface Month {
  /** Its first moment. */
  start: number;
  orders: number;
  /** In naira. */
  collected: number;
}

/** The last six months, whatever the period. */
function trendOf({ orders, proformas, receipts }: ReportRecords, now: number): Month[] {
  const today = new Date(now);
  const startOfMonth = (index: number) =>
    new Date(today.getFullYear(), today.getMonth() - lastMonths + 1 + index).getTime();
  const months = Array.from({ length: lastMonths }, (_, index) => ({
    start: startOfMonth(index),
    orders: 0,
    amounts: [] as number[],
  }));
  const end = startOfMonth(lastMonths);
  const monthOf = (time: number) =>
    time < end ? months.findLast(({ start }) => time >= start) : undefined;
  for (const order of orders) {
    const month = monthOf(timeOf(order.createdAt ?? order.acceptedAt));
    if (month) month.orders += 1;
  }
  for (const receipt of receipts) {
    monthOf(timeOf(receipt.paidAt || receipt.createdAt))?.amounts.push(collectedIn(receipt));
  }
  for (const invoice of proformas) {
    monthOf(timeOf(invoice.createdAt))?.amounts.push(paidOutsideCofra(invoice));
  }
  return months.map(({ amounts, ...month }) => ({
    ...month,
    collected: sumOf(amounts, (amount) => amount),
  }));
}

/** The client got the money back before the garment, so that nobody works on it. */
export const isGivenUp = (order: BrovikOrder): boolean => stageOf(order) === 'refunded';

const isDone = (status: string) => ['delivered', 'completed'].includes(status);

/** Its due day is over by this phone's calendar. */
const isDelayed = (order: BrovikOrder, now: number) => {
  const day = parseDay(String(order.dueDate ?? ''));
  const word = order.status.toLowerCase();
  const isOff = ['cancelled', 'draft'].includes(word) || isRefunded(order);
  return day !== null && day < dayOf(now) && !isDone(word) && !isOff;
};

const msPerDay = 86_400_000;

/** From the order to its handover, in days. Null if none has been handed over. */
function turnaroundOf(orders: readonly BrovikOrder[]): number | null {
  const days = orders
    .filter(({ status }) => isDone(status.toLowerCase()))
    .map((order) => {
      const start = timeOf(order.createdAt ?? order.acceptedAt);
      return (timeOf(order.deliveredAt || order.completedAt || order.updatedAt) - start) / msPerDay;
    })
    .filter((length) => length >= 0);
  return days.length ? days.reduce((total, each) => total + each, 0) / days.length : null;
}

export interface ClientContribution {
  key: string;
  name: string;
  /** In naira. */
  invoiced: number;
  outstanding: number;
  openInvoices: number;
}

type WithClient = Partial<
  Record<'clientUid' | 'clientId' | 'clientPhone' | 'clientName', string | null>
>;

/**
 * Finds the same key for all records of a client, who may have joined Orvanta between two of them. A family may
 * share a number, so that counts only where nothing else is known.
 */
function clientKeys(): (record: WithClient) => string {
  const known = new Map<string, string>();
  return ({ clientUid, clientId, clientPhone, clientName }) => {
    const ids = [clientUid, clientId].filter((id) => id) as string[];
    const key = ids.map((id) => known.get(id)).find(Boolean) ?? ids[0];
    for (const id of ids) known.set(id, key ?? id);
    return key || clientPhone || clientName || '';
  };
}

function contributionsOf(proformas: readonly BrovikProformaInvoice[]): ClientContribution[] {
  const byClient = new Map<string, BrovikProformaInvoice[]>();
  const keyOf = clientKeys();
  for (const invoice of proformas) {
    const key = keyOf(invoice);
    const others = byClient.get(key);
    if (others) others.push(invoice);
    else byClient.set(key, [invoice]);
  }
  return [...byClient]
    .map(([key, all]) => ({
      key,
      name: all[0]?.clientName || 'Client',
      ...billingOf(all),
      openInvoices: all.filter(outstandingOf).length,
    }))
    .filter(({ count }) => count > 0)
    .sort((one, other) => other.invoiced - one.invoiced);
}

const pipeline: Readonly<Record<string, readonly string[]>> = {
  Pending: ['pending'],
  'In Progress': ['in_progress', 'in progress', 'production'],
  Ready: ['ready'],
  Delivered: ['delivered'],
};

/** All figures of one period, in naira. */
export function reportOf(records: ReportRecords, period: ReportPeriod, now = serverNow()) {
  const isCounted = within(period, now);
  const orders = records.orders.filter(isCounted);
  const proformas = records.proformas.filter(isCounted);
  const collected =
    sumOf(records.receipts.filter(isCounted), collectedIn) + sumOf(proformas, paidOutsideCofra);
  // In a period with nothing but refunds, the sum is below zero.
  const paid = Math.max(collected, 0);
  const outstanding = sumOf(proformas, outstandingOf);
  const { invoiced } = billingOf(proformas);
  const statuses = orders
    .filter((order) => !isGivenUp(order))
    .map(({ status }) => status.toLowerCase());

  const ordersOfClients = new Map<string, number>();
  const keyOf = clientKeys();
  for (const order of orders) {
    const key = keyOf(order);
    if (key) ordersOfClients.set(key, (ordersOfClients.get(key) ?? 0) + 1);
  }
  const repeatClients = [...ordersOfClients.values()].filter((count) => count > 1).length;

  return {
    invoiced,
    collected,
    outstanding,
    openInvoices: proformas.filter(outstandingOf).length,
    collectionRate: percent(paid, paid + outstanding),
    totalOrders: orders.length,
    completed: statuses.filter(isDone).length,
    pipeline: Object.entries(pipeline).map(([label, words]) => ({
      label,
      count: statuses.filter((status) => words.includes(status)).length,
    })),
    // Also orders from before the period, as long as they are being made.
    delayedJobs: records.orders.filter((order) => isDelayed(order, now)).length,
    turnaround: turnaroundOf(orders),
    activeClients: ordersOfClients.size,
    repeatClients,
    repeatRate: percent(repeatClients, ordersOfClients.size),
    contributions: contributionsOf(proformas),
    trend: trendOf(records, now),
  };
}

export type Report = ReturnType<typeof reportOf>;
