import { PlainFailure } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { onReturnToForeground } from '@/platform/app/appState';
import { refreshBrovikOrders } from '../records/work/allOrders';
import {
  type BrovikOrder,
  brovikOrderFromRow,
  brovikOrderToRow,
  changesOfOrder,
  deleteBrovikOrder,
  getOrder,
} from '../records/work/orders';
import { frame, isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { listIn, slice } from '../workspace/slices';
import { answersTo, sendUnsent, showRecord, withUnsent } from '../workspace/unsent';
import type { UnsentKind, Workspace, WorkspaceJob } from '../workspace/workspace.types';
import { sendOrder } from './sendOrder';

export type OrdersSubTab = 'jobs' | 'incoming' | 'manual';

/** The business's jobs, whatever their status, the newest first. */
export const orders = slice(
  'orders',
  () => ({
    orders: [] as BrovikOrder[],
    businessOrdersSubTab: 'jobs' as OrdersSubTab,
    /** Rises whenever the Orders tab opens, which loads them again. */
    visits: 0,
  }),
  ['orders'],
);

export const orderOf = (workspace: Workspace, id: string): BrovikOrder | undefined =>
  orders.of(workspace).orders.find((order) => order.id === id);

/** Gives a new order the fields that every order has. */
export const completeOrder = (fields: Fields): BrovikOrder =>
  brovikOrderFromRow(brovikOrderToRow(fields));

export const orderChanges: UnsentKind<BrovikOrder> = {
  name: 'order',
  refusal: 'Order not saved',
  nameOf: ({ serialNo, garmentType }) => serialNo || garmentType,
  list: listIn(orders, 'orders'),
  changesOf: changesOfOrder,
  save: sendOrder,
  remove: (_workspace, id) => deleteBrovikOrder(id),
  // Deleted on another phone, and wanted after all: it is a new one, of which the server takes everything.
  mended(_workspace, refused, isGone) {
    const order = refused as Fields & BrovikOrder;
    return isGone ? { ...order, createdAt: Date.now(), steps: undefined } : order;
  },
};

/** Shows an order, in place of its earlier state. */
export const showOrder = (workspace: Workspace, shown: BrovikOrder): void =>
  showRecord(workspace, orderChanges, shown);

const newestFirst = (one: BrovikOrder, other: BrovikOrder) =>
  (other.createdAt ?? 0) - (one.createdAt ?? 0);

export const ordersLoader = loader({
  what: 'orders',
  inputs: (workspace) => isBusiness(workspace) && [orders.of(workspace).visits],
  load: (workspace) => refreshBrovikOrders(workspace.me, orders.of(workspace).orders),
  changes: answersTo(orderChanges),
  take: (workspace, loaded) =>
    orders.change(workspace, {
      orders: withUnsent(workspace, orderChanges, loaded).sort(newestFirst),
    }),
  failure: 'Your jobs could not be loaded.',
  // Clients pay and receive them, and other phones of the business change them.
  watch: ({ me }) => ({ brovik_orders: `business_uid=eq.${me}` }),
  gather: 500,
});

/** Loads an order that this phone has only in short, and shows it. */
export async function loadWhole(workspace: Workspace, { id }: BrovikOrder): Promise<BrovikOrder> {
  const whole = await getOrder(id);
  if (!whole) throw new PlainFailure('This order is not there any more.');
  showOrder(workspace, whole);
  return whole;
}

const shownOrder = (workspace: Workspace) =>
  orderOf(workspace, frame.of(workspace).orderDetail ?? '');

export const openedOrder = loader({
  what: 'opened order',
  inputs(workspace) {
    const order = shownOrder(workspace);
    return order?.isShort === true && [order.id];
  },
  load: (workspace) => loadWhole(workspace, shownOrder(workspace)!),
  take() {},
  failure: 'The history of this order could not be loaded.',
});

/** Sends what waits, and loads them again. */
export function visitOrders(workspace: Workspace): void {
  void sendUnsent(workspace);
  orders.change(workspace, ({ visits }) => ({ visits: visits + 1 }));
}

/** Other phones of the business may have changed them meanwhile. */
export const ordersReturn: WorkspaceJob = {
  inputs: () => [],
  start: (workspace) => onReturnToForeground(() => visitOrders(workspace)),
};
