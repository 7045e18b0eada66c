/*
 * Lists what a client is asked to pay, and the payments that a business has had for its invoices.
 * Requests pass through paymentRequestOf, which gives them fixed names and fallback values, while
 * payments are returned as the table has them, for the caller to map. Both lists are sorted by
 * created_at, newest first, and stop at 100 rows unless the caller sets another limit.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { fieldsEach, filled, given, mapFields, type RecordOf } from '../mapping/choices';
import { listRows } from '../mapping/rows';

/** What clients are asked to pay, and what was paid for invoices. */
const requests = 'cofra_requests';
const payments = 'brovik_cofra_payments';

const usualSource = 'brovik_manager_proforma_invoice';

/**
 * Only the column counts here, such as order_id for orderId: these fields have no second place in
 * the metadata.
 */
const words = (_name: string, column: string) => filled(column).or('');

const paymentRequest = {
  id: filled('id').or(''),
  requestNo: filled('request_no', '.requestNo', 'id').or(''),
  piNo: filled('pi_no', '.piNo').or(''),
  ...fieldsEach('piId orderId cofraReceivableId cofraReference masterRef', words),
  currency: given('currency'),
  clientUid: filled('client_uid', '.clientUid').or(''),
  tailorUid: filled('tailor_uid', '.tailorUid', '.businessUid').or(''),
  businessName: filled('tailor_name').or(''),
  tailorName: filled('tailor_name').or(''),
  totalAmount: given('amount', '.totalAmount').number(),
  amount: given('amount').number(),
  paidAmount: given('paid_amount', '.paidAmount').number(),
  balance: given('balance', '.balance').number(),
  status: filled('status', '.status').or('pending'),
  lifecycleStatus: filled('.lifecycleStatus', 'status', '.status').or('pending'),
  paymentStatus: filled('payment_status', '.paymentStatus', 'status').or('pending'),
  source: filled('source', '.source').or(usualSource),
  createdAt: filled('created_at', '.createdAt'),
  updatedAt: filled('updated_at', '.updatedAt'),
  refundedAmount: given('.refundedAmount').number(),
};

export type BrovikClientPaymentRequest = RecordOf<typeof paymentRequest>;

export const paymentRequestOf = (row: Fields): BrovikClientPaymentRequest => {
  const extras = fieldsOf(row.metadata);
  // The mapped fields come last, so they win over extras of the same name: with 500 as amount in
  // the metadata and 700 in the column, the result says 700.
  return { ...extras, ...mapFields(paymentRequest, row, extras) };
};

export async function listClientCofraRequests(
  clientUid: string,
  limit = 100,
): Promise<BrovikClientPaymentRequest[]> {
  // A uid of nothing but spaces is trimmed to "", which listRows answers with an empty list and no
  // request.
  const where = { client_uid: clientUid.trim() };
  return (await listRows(requests, { where, newest: 'created_at', limit })).map(paymentRequestOf);
}

export const listBrovikCofraPayments = (tailorUid: string, limit = 100): Promise<Fields[]> =>
  listRows(payments, { where: { tailor_uid: tailorUid }, newest: 'created_at', limit });
