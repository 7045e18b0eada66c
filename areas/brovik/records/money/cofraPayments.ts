import { type Fields, fieldsOf, timeOf } from '@/base/fields';
import { anyIn, filled, mapFields, type RecordOf } from '../mapping/choices';
import type { BrovikOrder } from '../work/orders';
import { sumOf } from './sumOf';

/** What a client has paid in the wallet. Its extras are what the wallet says of it. */
const cofraPayment = {
  id: filled('id').text(),
  orderId: filled('order_id', 'orderId', '.orderId').text(),
  piId: filled('pi_id', 'piId').text(),
  piNo: filled('pi_no', 'piNo', 'master_ref', 'masterRef').text(),
  receivableId: filled('receivable_id', 'receivableId').text(),
  intentId: filled('intent_id', 'intentId').text(),
  /** An order counts it once by this. */
  paymentId: filled('intent_id', 'intentId', '.cofraTransactionId', 'id').text(),
  amount: filled('amount', '.amount').number(),
  createdAt: filled('created_at', 'createdAt').change((time) => timeOf(time) || Date.now()),
  payment: anyIn('payment'),
};

export type BrovikCofraPayment = RecordOf<typeof cofraPayment>;

export const cofraPaymentOf = (row: Fields): BrovikCofraPayment =>
  mapFields(cofraPayment, row, fieldsOf(row.payment));

const countedPayment = {
  paymentId: filled('paymentId', 'intentId', 'id').text(),
  amount: filled('amount').number(),
};

/** Those that the order has in its sums. */
export const countedPaymentsOf = ({ cofraPayments }: BrovikOrder) =>
  cofraPayments.map((entry) => mapFields(countedPayment, entry));

/** What has been paid for an order, in Cofra and straight to the business. */
export function receivedFor(order: BrovikOrder) {
  const inCofra = sumOf(countedPaymentsOf(order), ({ amount }) => amount);
  return { inCofra, outside: Math.max(order.depositPaid - inCofra, 0) };
}
