import { type Fields, fieldsOf, timeOf } from '@/base/fields';
import { anyIn, filled, mapFields, type RecordOf } from '../mapping/choices';
import type { BrovikOrder } from '../work/orders';

/** What a client has paid in the wallet. Its copy is what the wallet says of it. */
const cofraPayment = {
  id: filled('id').text(),
  orderId: filled('order_id', '.orderId').text(),
  piId: filled('pi_id').text(),
  piNo: filled('pi_no', 'master_ref').text(),
  receivableId: filled('receivable_id').text(),
  intentId: filled('intent_id').text(),
  /** An order counts it once by this. */
  paymentId: filled('intent_id', '.cofraTransactionId', 'id').text(),
  amount: filled('amount', '.amount').number(),
  createdAt: filled('created_at').change((time) => timeOf(time) || Date.now()),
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
