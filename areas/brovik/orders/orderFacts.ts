import { inSentence } from '@/base/inWords';
import {
  isActiveProductionStage,
  type OrderCondition,
  orderRules,
  orderStage,
} from '@/contract/tailoringOrders';
import type { BrovikOrder } from '../records/work/orders';
import { type StyleReference, styleReferenceOf } from '../records/work/styleReferences';
import { isMarketPurchase } from '../requests/terms';

/** "In progress" */
export const labelOfStatus = (status: string): string => inSentence(status || 'pending');

export type OrderBucket = 'pending' | 'in_progress' | 'ready' | 'delivered';

const buckets: Readonly<Record<string, OrderBucket>> = {
  ...{ pending: 'pending', awaiting_payment: 'pending', paid: 'pending' },
  ...{ ready: 'ready', packaged: 'ready', in_transit: 'ready', handed_over: 'ready' },
  delivered: 'delivered',
};

/** Null for an order that waits for nothing, such as a cancelled one. */
export const bucketOf = (status: string): OrderBucket | null =>
  isActiveProductionStage(status) ? 'in_progress' : (buckets[status] ?? null);

/**
 * How far an order is, for the words, colours and filters of both sides. Garments of the market are ready, and
 * only have to reach their buyer.
 */
export function stageOf(order: BrovikOrder): string {
  if (isOver(order)) return order.status;
  if (isRefunded(order)) return 'refunded';
  if (hasLeft(order)) return order.handoverStatus === 'dispatched' ? 'in_transit' : 'handed_over';
  return (isMarketPurchase(order) && order.fulfilmentStatus) || order.status;
}

export const priorities = [
  { value: 'low', label: 'Low' },
  { value: 'normal', label: 'Normal' },
  { value: 'high', label: 'High' },
  { value: 'urgent', label: 'Urgent' },
];

/** Made garments are known by their name, others by what they are. */
export const titleOf = (order: BrovikOrder): string => {
  const title = order.title === 'Tailoring Order' ? '' : order.title;
  return (isMarketPurchase(order) && title) || order.garmentType || title || 'Job Order';
};

/** "BM-123456 · Ada Obi" */
export const numberAndClient = ({ serialNo, clientName }: BrovikOrder): string =>
  [serialNo, clientName].filter(Boolean).join(' · ') || 'Order';

/** The styles that were accepted with the request. Older orders have a single picture. */
export function styleReferencesOf(order: BrovikOrder): StyleReference[] {
  const { styleReferenceSnapshot, styleReferences, styleImage } = order;
  const listed = styleReferenceSnapshot.length ? styleReferenceSnapshot : styleReferences;
  const single = styleImage ? [{ type: 'image', url: styleImage, sequence: 1 }] : [];
  return (listed.length ? listed : single).map(styleReferenceOf).filter(({ uri }) => uri);
}

/** With somebody who delivers it, or with the client. */
export const hasLeft = ({ handoverStatus }: BrovikOrder): boolean =>
  ['dispatched', 'pickup_handover', 'handed_over'].includes(handoverStatus);

export const isOver = ({ status }: BrovikOrder): boolean =>
  status === 'cancelled' || status === 'delivered';

/** The client has got back what the business had of the payment, for an order or a sale. */
export const isRefunded = ({ paymentStatus }: { paymentStatus: string }): boolean =>
  paymentStatus === 'refunded';

const meets: Readonly<Record<OrderCondition, (order: BrovikOrder) => boolean>> = {
  isUnpaid: (order) => isRefunded(order) || order.paidAmount <= 0,
  isNotRefunded: (order) => !isRefunded(order),
  isForNobodyInOrvanta: ({ clientUid }) => !clientUid,
  // The partners' room tells what is still out: see `orderGates`.
  isBackFromPartners: () => true,
};

/** Whether this stage may follow, as far as the phone knows. */
function canBecome(order: BrovikOrder, stage: string): boolean {
  const step = orderRules.steps[stage];
  const isNext = step?.from.includes(orderStage(order)) === true;
  return isNext && (step.needs ?? []).every((condition) => meets[condition](order));
}

export const canReopen = (order: BrovikOrder): boolean =>
  isOver(order) && canBecome(order, 'in_progress');

/** Whether the garment is made, and the client still wants it. */
export const isReadyToLeave = (order: BrovikOrder): boolean =>
  order.status === 'ready' && !isRefunded(order);

export const canCancel = (order: BrovikOrder): boolean => canBecome(order, 'cancelled');

export const canConfirmDelivery = (order: BrovikOrder): boolean => canBecome(order, 'delivered');

/** What was received before and reopened since is delivered once it has left again. */
export const waitsForReceipt = (order: BrovikOrder): boolean =>
  !isOver(order) && !isRefunded(order) && order.clientUid !== '' && !order.receiptConfirmedAt;

/** The client fetches it, and has paid for it. */
export const isToBeFetched = (order: BrovikOrder): boolean =>
  order.deliveryMethod === 'pickup' &&
  order.paidAmount > 0 &&
  !isRefunded(order) &&
  !isOver(order) &&
  !hasLeft(order);

/** Whether the tailor has measured the client after they have sent their own measurements with the request. */
export const isNewer = (measuredAt: number, { requestedAt, createdAt }: BrovikOrder): boolean =>
  measuredAt > (requestedAt ?? createdAt ?? 0);
