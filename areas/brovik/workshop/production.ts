/*
 * Groups orders into the board's columns and counts the figures shown above them. Both read the
 * order list they are given and store nothing, so each call counts afresh. An order's column comes
 * from productionQueueStage, and the pending figure uses that same mapping, while ready and
 * delivered are compared with the raw status.
 */
import { inTitle, inWords } from '@/base/inWords';
import { isActiveProductionStage, productionStages } from '@/contract/tailoringOrders';
import { productionQueueStage } from '../orders/statuses';
import type { BrovikOrder } from '../records/work/orders';
import { isMarketPurchase } from '../requests/terms';
import { percent } from './staff';

/** The columns of the board, and the steps that an order can be given there. */
export const boardStages: readonly { status: string; label: string }[] = [
  ...productionStages,
  'ready',
  'delivered',
].map((status) => ({
  status,
  label: inTitle(status),
}));

/** What the business makes itself: garments of the market are made already. */
export const madeHere = (orders: readonly BrovikOrder[]): BrovikOrder[] =>
  orders.filter((order) => !isMarketPurchase(order));

export interface BoardColumn {
  status: string;
  label: string;
  orders: BrovikOrder[];
}

/** All orders by stage. Stages that the board doesn't know, such as drafts, come after its own. */
export function boardOf(orders: readonly BrovikOrder[]): BoardColumn[] {
  // Filled in board order before any order is read, so empty stages still get a column. The spread
  // and the new array keep the pushes below out of boardStages.
  const columns = new Map<string, BoardColumn>(
    boardStages.map((stage) => [stage.status, { ...stage, orders: [] }]),
  );
  for (const order of orders) {
    const status = productionQueueStage(order.status);
    // An unknown stage gets a column when its first order turns up. Setting a key that the map
    // already has keeps its place.
    const column = columns.get(status) ?? { status, label: inWords(status), orders: [] };
    columns.set(status, column);
    column.orders.push(order);
  }
  return [...columns.values()];
}

interface StaffLoad {
  key: string;
  label: string;
  total: number;
  pending: number;
  active: number;
  ready: number;
  delivered: number;
}

/**
 * The prefixes keep an id from meeting a name with the same letters. Orders with only a name are
 * grouped apart from those that carry the id.
 */
const keyOf = ({ assignedTailorId, assignedTailorName }: BrovikOrder) => {
  if (assignedTailorId) return `id:${assignedTailorId}`;
  return assignedTailorName ? `name:${assignedTailorName}` : 'unassigned';
};

const mostGroups = 8;

function loadsOf(orders: readonly BrovikOrder[]): StaffLoad[] {
  const groups = new Map<string, StaffLoad>();
  for (const order of orders) {
    const key = keyOf(order);
    // Only the first order of a group gives the label; later spellings of the name are ignored.
    const label = order.assignedTailorName || order.assignedTailorId || 'Unassigned';
    const group = groups.get(key) ?? {
      key,
      label,
      total: 0,
      pending: 0,
      active: 0,
      ready: 0,
      delivered: 0,
    };
    groups.set(key, group);
    group.total += 1;
    if (productionQueueStage(order.status) === 'pending') group.pending += 1;
    if (isActiveProductionStage(order.status)) group.active += 1;
    if (order.status === 'ready') group.ready += 1;
    if (order.status === 'delivered') group.delivered += 1;
  }
  // Cut after counting and sorting, so with ten groups the two smallest drop out and the workload
  // totals add up to less than all orders.
  return [...groups.values()].sort((one, other) => other.total - one.total).slice(0, mostGroups);
}

/** What the production queue says above its board. */
export function productionFigures(orders: readonly BrovikOrder[]) {
  const count = (isCounted: (order: BrovikOrder) => unknown) => orders.filter(isCounted).length;
  const total = orders.length;
  const delivered = count(({ status }) => status === 'delivered');
  const assigned = count((order) => order.assignedTailorName || order.assignedTailorId);
  return {
    total,
    pending: count(({ status }) => productionQueueStage(status) === 'pending'),
    active: count(({ status }) => isActiveProductionStage(status)),
    ready: count(({ status }) => status === 'ready'),
    delivered,
    assigned,
    unassigned: total - assigned,
    completion: percent(delivered, total),
    workload: loadsOf(orders),
  };
}
