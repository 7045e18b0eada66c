/*
 * Derives action items from a workspace's orders and proforma invoices: fittings, payments, orders
 * ready to leave, and one alert for unpaid invoices. The source reads both lists and today's date,
 * and builds the items again only if one of the three differs from the last call. Otherwise it
 * returns the very same array.
 */
import { compareTexts } from '@/base/compareTexts';
import { type Day, dayOf, parseDay } from '@/base/dates';
import { outstandingOf, proformaPaymentLabel } from '../money/states';
import { isReadyToLeave, isRefunded } from '../orders/orderFacts';
import { orders } from '../orders/orders';
import { proformas } from '../orders/proformas';
import { formatAmount } from '../records/money/formatAmount';
import type { BrovikProformaInvoice } from '../records/money/invoices';
import type { BrovikOrder } from '../records/work/orders';
import type { BrovikActionItem } from '../workspace/actionItems';
import type { ActionSource } from '../workspace/workspace.types';

/** Of each kind: more would bury the rest. */
const maxReminders = 12;

/** Reminders come before notices of the same priority. */
const createdAt = Infinity;

const ofOrders = {
  actionTab: 'businessOrders',
  actionLabel: 'Open Order',
  sourceModule: 'Orders',
  priority: 'normal',
  createdAt,
} as const;

const about = ({ id, clientName, clientPhone }: BrovikOrder) => ({
  sourceId: id,
  clientName,
  clientPhone,
});

/**
 * Ends fitting reminders only. The status is lower-cased first, so 'Delivered' counts too.
 */
const isOver = (order: BrovikOrder) =>
  ['delivered', 'cancelled'].includes(order.status.toLowerCase()) || isRefunded(order);

/**
 * One answer for the whole module, not one per workspace. Another workspace brings other lists,
 * which replaces it.
 */
let latest: {
  today: Day;
  jobs: readonly BrovikOrder[];
  invoices: readonly BrovikProformaInvoice[];
  items: readonly BrovikActionItem[];
} = { today: dayOf(), jobs: [], invoices: [], items: [] };

/** What orders and invoices ask for by themselves. Worked out anew only when they have changed. */
export const reminders: ActionSource = (workspace) => {
  const jobs = orders.of(workspace).orders;
  const invoices = proformas.of(workspace).businessProformas;
  const today = dayOf();
  // Lists are compared by identity, so a list changed in place would go unnoticed. The day counts
  // as well, because the order of the fittings depends on it.
  if (latest.jobs !== jobs || latest.invoices !== invoices || latest.today !== today) {
    latest = { today, jobs, invoices, items: remindersOf(jobs, invoices, today) };
  }
  return latest.items;
};

/** The next one first, and last those of former days. */
function fittingsOf(jobs: readonly BrovikOrder[], today: Day): BrovikOrder[] {
  // A date that can't be parsed becomes an empty text, which is before any day and so ends up
  // among the former ones.
  const fittings = jobs
    .filter((order) => order.fittingDate && !isOver(order))
    .map((order) => ({ order, day: parseDay(order.fittingDate ?? '') ?? '' }))
    .sort((one, other) => compareTexts(one.day, other.day));
  // Needs the sorted list. With fittings on the 10th, 15th and 20th and today the 15th, next is 1,
  // the 10th is cut off, and the result is 15th, 20th, 10th. If all are past, next is -1 and the
  // list stays as sorted.
  const next = fittings.findIndex(({ day }) => day >= today);
  const former = next < 0 ? [] : fittings.splice(0, next);
  return [...fittings, ...former].map(({ order }) => order);
}

function remindersOf(
  jobs: readonly BrovikOrder[],
  invoices: readonly BrovikProformaInvoice[],
  today = dayOf(),
): BrovikActionItem[] {
  // The outstanding amount itself is the test: zero drops the invoice.
  const open = invoices.filter(outstandingOf);
  const unpaid = open.filter((invoice) => proformaPaymentLabel(invoice).label === 'UNPAID').length;
  // The id prefixes keep the items of one order apart, as it may have both a fitting and a ready
  // reminder.
  const items: BrovikActionItem[] = [
    ...fittingsOf(jobs, today)
      .slice(0, maxReminders)
      .map((order) => ({
        id: `FIT-${order.id}`,
        type: 'fitting_reminder',
        title: 'Fitting Reminder',
        message: `${order.clientName || 'Client'} fitting date: ${order.fittingDate}`,
        version: String(order.fittingDate),
        ...about(order),
        ...ofOrders,
      })),
    ...open.slice(0, maxReminders).map(({ id, balance, piNo, clientName, clientPhone }) => ({
      id: `PAY-${id}`,
      type: 'payment_reminder',
      title: 'Payment Reminder',
      message: `${clientName || 'Client'} owes ${formatAmount(balance)} on ${piNo || 'invoice'}.`,
      sourceId: id,
      opens: ['business_invoice', id] as const,
      clientName,
      clientPhone,
      priority: 'high',
      createdAt,
      actionTab: 'invoices' as const,
      actionLabel: 'Open Invoice',
      sourceModule: 'Invoices',
    })),
    ...jobs
      .filter(isReadyToLeave)
      .slice(0, maxReminders)
      .map((order) => ({
        id: `READY-${order.id}`,
        type: 'order_ready',
        title: 'Order Ready',
        message: `${order.serialNo || 'Order'} is ready and requires the next business action.`,
        ...about(order),
        ...ofOrders,
      })),
  ];
  // Counted over all open invoices, before the limit. With 15 of them unpaid, there are 12 payment
  // reminders and this alert says 15.
  if (unpaid > 0) {
    items.push({
      id: 'BA-unpaid',
      type: 'business_alert',
      title: 'Unpaid Invoices',
      message: `${unpaid} unpaid invoice(s) need follow-up.`,
      priority: 'high',
      createdAt,
      actionTab: 'invoices',
      actionLabel: 'Review Invoices',
      sourceModule: 'Invoices',
    });
  }
  return items;
}
