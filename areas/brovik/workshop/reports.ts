import { dayOf, parseDay } from '@/base/dates';
import { type Fields, firstOf, firstText, numberOf, timeOf } from '@/base/fields';
import { isUnverifiedBmReceipt } from '../records/money/receipts';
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
  /** The official ones. */
  invoices: readonly Fields[];
  receipts: readonly Fields[];
}

/** In whole kobo, so that long sums are right. */
const koboOf = (fields: Fields, ...names: string[]) => {
  const amount = names.map((name) => numberOf(fields[name])).find(Boolean) ?? 0;
  return Math.round(amount * 100);
};

export const invoiceTotal = (invoice: Fields): number =>
  koboOf(invoice, 'total', 'grandTotal', 'totalAmount', 'amount', 'invoiceTotal');

export const invoicePaid = (invoice: Fields): number =>
  koboOf(invoice, 'paidAmount', 'depositPaid', 'amountPaid');

/** A balance of 0 counts: only without one, it is worked out. */
export function invoiceOutstanding(invoice: Fields): number {
  const balance = invoice.balance ?? invoice.outstanding ?? invoice.amountDue;
  const open =
    balance === undefined || balance === null
      ? invoiceTotal(invoice) - invoicePaid(invoice)
      : Math.round(numberOf(balance) * 100);
  return Math.max(open, 0);
}

const receiptAmount = (receipt: Fields) =>
  isUnverifiedBmReceipt(receipt)
    ? 0
    : koboOf(receipt, 'amount', 'paidAmount', 'paymentAmount', 'total');

const sum = (list: readonly Fields[], koboIn: (fields: Fields) => number) =>
  list.reduce((total, each) => total + koboIn(each), 0);

const billings = new WeakMap<readonly Fields[], Billing>();

interface Billing {
  count: number;
  invoiced: number;
  paid: number;
  outstanding: number;
}

/** What the business has billed and got, in naira. Added up once for each list, as Home opens often. */
export function billingOf(invoices: readonly Fields[]): Billing {
  const known = billings.get(invoices);
  if (known) return known;
  const billing = {
    count: invoices.length,
    invoiced: sum(invoices, invoiceTotal) / 100,
    paid: sum(invoices, invoicePaid) / 100,
    outstanding: sum(invoices, invoiceOutstanding) / 100,
  };
  billings.set(invoices, billing);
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

const dateNames = [
  ...['createdAt', 'created_at', 'issuedAt', 'issued_at', 'generatedAt', 'paidAt', 'paid_at'],
  ...['date', 'updatedAt', 'updated_at'],
];

export function isWithin(record: Fields, period: ReportPeriod, now = Date.now()): boolean {
  if (period === 'all_time') return true;
  const time = timeOf(firstOf(record, ...dateNames));
  return time >= startOf(period, now) && time <= now;
}

const percent = (part: number, whole: number) => (whole ? (part / whole) * 100 : 0);

const lastMonths = 6;
const monthKey = (date: Date) => date.getFullYear() * 12 + date.getMonth();

interface Month {
  /** Its first moment. */
  start: number;
  orders: number;
  /** In naira. */
  collected: number;
}

/** The last six months, whatever the period. */
function trendOf({ orders, receipts }: ReportRecords, now: number): Month[] {
  const today = new Date(now);
  const first = monthKey(today) - lastMonths + 1;
  const months = Array.from({ length: lastMonths }, (_, index) => ({
    start: new Date(today.getFullYear(), today.getMonth() - lastMonths + 1 + index).getTime(),
    orders: 0,
    collected: 0,
  }));
  const monthOf = (time: number) =>
    Number.isNaN(time) ? undefined : months[monthKey(new Date(time)) - first];
  for (const order of orders) {
    const month = monthOf(timeOf(order.createdAt ?? order.acceptedAt));
    if (month) month.orders += 1;
  }
  for (const receipt of receipts) {
    const month = monthOf(timeOf(firstOf(receipt, 'paidAt', 'paid_at', 'createdAt', 'created_at')));
    if (month) month.collected += receiptAmount(receipt);
  }
  return months.map((month) => ({ ...month, collected: month.collected / 100 }));
}

const isDone = (status: string) => ['delivered', 'completed'].includes(status);

/** Its due day is over by this phone's calendar. */
const isDelayed = ({ status, dueDate }: BrovikOrder, now: number) => {
  const day = parseDay(String(dueDate ?? ''));
  const word = status.toLowerCase();
  return day !== null && day < dayOf(now) && !isDone(word) && word !== 'cancelled';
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
  invoices: number;
}

function contributionsOf(invoices: readonly Fields[]): ClientContribution[] {
  const byClient = new Map<string, ClientContribution>();
  for (const invoice of invoices) {
    const name = firstText(invoice, 'clientName', 'customerName') || 'Client';
    const key = firstText(invoice, 'clientId', 'clientUid', 'clientPhone') || name;
    const client = byClient.get(key) ?? { key, name, invoiced: 0, outstanding: 0, invoices: 0 };
    client.invoiced += invoiceTotal(invoice);
    client.outstanding += invoiceOutstanding(invoice);
    client.invoices += 1;
    byClient.set(key, client);
  }
  return [...byClient.values()]
    .map((client) => ({
      ...client,
      invoiced: client.invoiced / 100,
      outstanding: client.outstanding / 100,
    }))
    .sort((one, other) => other.invoiced - one.invoiced);
}

const pipeline: Readonly<Record<string, readonly string[]>> = {
  Pending: ['pending'],
  'In Progress': ['in_progress', 'in progress', 'production'],
  Ready: ['ready'],
  Delivered: ['delivered'],
};

/** All figures of one period, in naira. */
export function reportOf(records: ReportRecords, period: ReportPeriod, now = Date.now()) {
  const isCounted = (record: Fields) => isWithin(record, period, now);
  const orders = records.orders.filter(isCounted);
  const invoices = records.invoices.filter(isCounted);
  const collected = sum(records.receipts.filter(isCounted), receiptAmount) / 100;
  const { invoiced, outstanding } = billingOf(invoices);
  const statuses = orders.map(({ status }) => status.toLowerCase());

  const ordersOfClients = new Map<string, number>();
  for (const order of orders) {
    const key = firstText(order, 'clientId', 'clientUid', 'clientPhone', 'clientName');
    if (key) ordersOfClients.set(key, (ordersOfClients.get(key) ?? 0) + 1);
  }
  const repeatClients = [...ordersOfClients.values()].filter((count) => count > 1).length;

  return {
    invoiced,
    collected,
    outstanding,
    openInvoices: invoices.filter((invoice) => invoiceOutstanding(invoice) > 0).length,
    collectionRate: Math.min(percent(collected, invoiced), 100),
    totalOrders: orders.length,
    completed: statuses.filter(isDone).length,
    pipeline: Object.entries(pipeline).map(([label, words]) => ({
      label,
      count: statuses.filter((status) => words.includes(status)).length,
    })),
    delayedJobs: orders.filter((order) => isDelayed(order, now)).length,
    turnaround: turnaroundOf(orders),
    activeClients: ordersOfClients.size,
    repeatClients,
    repeatRate: percent(repeatClients, ordersOfClients.size),
    contributions: contributionsOf(invoices),
    trend: trendOf(records, now),
  };
}

export type Report = ReturnType<typeof reportOf>;
