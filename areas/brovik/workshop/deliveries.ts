/*
 * Keeps the plans for pickup or delivery of finished orders and tells clients about them.
 * createDeliveryRequest turns the typed form into a plan, stores it and sends the first
 * notification; updateDeliveryStatus moves a stored plan on and sends the next. Both change the
 * slice before they notify, and tellClient doesn't wait for the result, so a plan stands whatever
 * becomes of its message.
 */
import { inWords } from '@/base/inWords';
import { isRefunded } from '../orders/orderFacts';
import { orderOf } from '../orders/orders';
import { amountIn } from '../records/money/formatAmount';
import type { BrovikOrder } from '../records/work/orders';
import { slice } from '../workspace/slices';
import { createNotification } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';

type DeliveryMode = 'pickup' | 'delivery';

/**
 * The order number and the client's details are copied from the order when the plan is made, and
 * don't follow later changes to it.
 */
export interface BrovikDeliveryRequest {
  id: string;
  orderId: string;
  orderNo: string;
  clientName: string;
  clientPhone: string;
  mode: DeliveryMode;
  address: string;
  /** As typed, such as "Friday, 3 pm". */
  scheduledDate: string;
  /** What the client is to pay for the delivery, in naira. Nothing collects it. */
  fee: number;
  note: string;
  /**
   * Doubles as the type of the notification that tells the client about it.
   */
  status: string;
  createdAt: number;
  updatedAt: number;
}

/** How finished orders are to reach their clients. Only this phone knows the plans. */
export const deliveries = slice(
  'deliveries',
  () => ({ deliveryRequests: [] as BrovikDeliveryRequest[] }),
  ['deliveryRequests'],
);

/** Those of orders that are still made. A cancelled or deleted one goes nowhere. */
export const plansFor = (
  requests: readonly BrovikDeliveryRequest[],
  orders: readonly BrovikOrder[],
): BrovikDeliveryRequest[] =>
  requests.filter(({ orderId }) => {
    // A plan isn't removed with its order, so a missing order has to be ruled out here.
    const order = orders.find(({ id }) => id === orderId);
    return order !== undefined && order.status !== 'cancelled' && !isRefunded(order);
  });

/**
 * Also the type of the form. The fee is text as typed, and feeIn reads it.
 */
export const emptyDelivery = {
  mode: 'pickup' as DeliveryMode,
  scheduledDate: '',
  address: '',
  fee: '',
  note: '',
};

/**
 * The pair in told is the title and the message. The date goes along as typed, even if it is
 * blank.
 */
const tellClient = (
  workspace: Workspace,
  order: BrovikOrder,
  { id, scheduledDate: date }: BrovikDeliveryRequest,
  type: string,
  told: string[],
) =>
  void createNotification(workspace, {
    type,
    title: told[0],
    message: told[1],
    priority: type === 'delivery_requested' ? 'high' : 'normal',
    clientUid: order.clientUid || null,
    clientPhone: order.clientPhone,
    clientName: order.clientName,
    sourceId: order.id,
    action: { screen: 'delivery', deliveryRequestId: id, orderId: order.id, date },
  });

/** Null while it can't be read. Whoever picks the order up pays none. */
export const feeIn = ({ mode, fee }: typeof emptyDelivery): number | null =>
  amountIn(mode === 'pickup' ? '0' : fee.trim() || '0');

/**
 * A fee that can't be read is stored as 0, so a caller that wants to refuse it has to check feeIn
 * first. For a pickup the address is dropped, even if one was typed before the mode changed.
 */
export function createDeliveryRequest(
  workspace: Workspace,
  order: BrovikOrder,
  form: typeof emptyDelivery,
): void {
  const now = Date.now();
  const isPickup = form.mode === 'pickup';
  const scheduledDate = form.scheduledDate.trim();
  const orderNo = order.serialNo || 'Order';
  const added: BrovikDeliveryRequest = {
    id: `DLV-${now}`,
    orderId: order.id,
    orderNo,
    clientName: order.clientName,
    clientPhone: order.clientPhone,
    mode: form.mode,
    address: isPickup ? '' : form.address.trim(),
    scheduledDate,
    fee: feeIn(form) ?? 0,
    note: form.note.trim(),
    status: isPickup ? 'pickup_scheduled' : 'delivery_requested',
    createdAt: now,
    updatedAt: now,
  };
  // The newest plan comes first.
  deliveries.change(workspace, ({ deliveryRequests }) => ({
    deliveryRequests: [added, ...deliveryRequests],
  }));
  // Only the pickup message uses this wording for a blank date; the plan itself keeps the blank.
  const date = scheduledDate || 'the selected date';
  tellClient(
    workspace,
    order,
    added,
    added.status,
    isPickup
      ? ['Pickup Scheduled', `${orderNo} pickup has been scheduled for ${date}.`]
      : ['Delivery Requested', `${orderNo} is going to be delivered to you.`],
  );
}

const titles: Record<string, string> = {
  ready_for_pickup: 'Ready For Pickup',
  out_for_delivery: 'Out For Delivery',
};

/** Tells the client each status once. */
export function updateDeliveryStatus(
  workspace: Workspace,
  request: BrovikDeliveryRequest,
  status: 'ready_for_pickup' | 'out_for_delivery',
): void {
  const order = orderOf(workspace, request.orderId);
  // Compares with the request that was passed in, not with the stored one, so callers need to pass
  // the current plan. Without its order there is no client to tell, and the status stays too.
  if (!order || request.status === status) return;
  deliveries.change(workspace, ({ deliveryRequests }) => ({
    deliveryRequests: deliveryRequests.map((each) =>
      each.id === request.id ? { ...each, status, updatedAt: Date.now() } : each,
    ),
  }));
  const message = `${request.orderNo} status: ${inWords(status)}.`;
  tellClient(workspace, order, request, status, [titles[status]!, message]);
}
