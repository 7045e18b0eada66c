import { inSentence } from '@/base/inWords';
import type { BrovikOrder } from '../records/work/orders';
import { type StyleReference, styleReferenceOf } from '../records/work/styleReferences';
import { isMarketPurchase } from '../requests/terms';

/** "In progress" */
export const labelOfStatus = (status: string): string => inSentence(status || 'pending');

/** Garments of the market are ready, and only have to reach their buyer. */
export const progressOf = (order: BrovikOrder): string =>
  (isMarketPurchase(order) && order.fulfilmentStatus) || order.status;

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

/** Those that were accepted with the request; older orders have a single picture. */
export function styleReferencesOf(order: BrovikOrder): StyleReference[] {
  const { styleReferenceSnapshot, styleReferences, styleImage } = order;
  const listed = styleReferenceSnapshot.length ? styleReferenceSnapshot : styleReferences;
  const single = styleImage ? [{ type: 'image', url: styleImage, sequence: 1 }] : [];
  return (listed.length ? listed : single).map(styleReferenceOf).filter(({ uri }) => uri);
}

export const isOver = ({ status }: BrovikOrder): boolean =>
  status === 'cancelled' || status === 'delivered';

/** The client has got back what the business had of the payment, for an order or a sale. */
export const isRefunded = ({ paymentStatus }: { paymentStatus: string }): boolean =>
  paymentStatus === 'refunded';

/** The money has gone back before the order was there. Its status still tells of the work. */
export const isCalledOff = (order: BrovikOrder): boolean => isRefunded(order) && !isOver(order);

/** Nobody would pay for it a second time. */
export const canReopen = (order: BrovikOrder): boolean => isOver(order) && !isRefunded(order);

/** It is made, and the client still wants it. */
export const isReadyToLeave = (order: BrovikOrder): boolean =>
  order.status === 'ready' && !isRefunded(order);

/** Nobody cancels what has arrived, or has been paid for until the money has gone back. */
export const canCancel = (order: BrovikOrder): boolean =>
  !isOver(order) && (isRefunded(order) || order.paidAmount <= 0);

/** Clients in Orvanta say so themselves. */
export const canConfirmDelivery = (order: BrovikOrder): boolean =>
  isReadyToLeave(order) && !order.clientUid;

/** What was received before and reopened since is delivered once it has left again. */
export const waitsForReceipt = (order: BrovikOrder): boolean =>
  !isOver(order) && !isRefunded(order) && order.clientUid !== '' && !order.receiptConfirmedAt;

/** The client fetches it, and has paid for it. */
export const isToBeFetched = (order: BrovikOrder): boolean =>
  order.deliveryMethod === 'pickup' && order.paidAmount > 0 && !isRefunded(order) && !isOver(order);

/** Whether the tailor has measured the client after they have sent their own measurements with the request. */
export const isNewer = (measuredAt: number, { createdAt }: BrovikOrder): boolean =>
  measuredAt > (createdAt ?? 0);
