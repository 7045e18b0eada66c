import { type Fields, fieldsOf } from '@/base/fields';
import { isCanonicalUserId } from '@/server/access';
import {
  columnsEach,
  fieldsEach,
  filled,
  given,
  isoNow,
  mapFields,
  type RecordOf,
} from '../mapping/choices';
import { listRows, saveRow } from '../mapping/rows';

/** What clients are asked to pay, and what was paid for invoices. */
const requests = 'cofra_requests';
const payments = 'brovik_cofra_payments';

const usualSource = 'brovik_manager_proforma_invoice';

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
  const copy = fieldsOf(row.metadata);
  return { ...copy, ...mapFields(paymentRequest, row, copy) };
};

const paymentRequestRow = {
  tailor_uid: filled('tailorUid', 'tailor_uid', 'businessUid', 'business_uid').change((id) =>
    isCanonicalUserId(id) ? id : null,
  ),
  tailor_name: filled('businessName', 'tailorName', 'tailor_name'),
  request_no: filled('requestNo', 'request_no', 'id'),
  pi_id: filled('piId', 'pi_id', 'invoiceId'),
  ...columnsEach('piNo orderId cofraReceivableId cofraReference masterRef currency', filled),
  amount: given('totalAmount', 'amount').number(),
  paid_amount: given('paidAmount', 'paid_amount').number(),
  balance: given('balance').number(),
  status: filled('status').or('pending'),
  payment_status: filled('paymentStatus', 'payment_status', 'status').or('pending'),
  source: filled('source').or(usualSource),
  created_at: filled('createdAt')
    .time()
    .change((time) => time ?? new Date().toISOString()),
  updated_at: isoNow,
};

export async function listClientCofraRequests(
  clientUid: string,
  limit = 100,
): Promise<BrovikClientPaymentRequest[]> {
  const where = { client_uid: clientUid.trim() };
  return (await listRows(requests, { where, newest: 'created_at', limit })).map(paymentRequestOf);
}

/** Returns the stored row. */
export async function upsertClientCofraRequest(
  clientUid: string,
  id: string,
  request: Fields = {},
): Promise<Fields | null> {
  const client = clientUid.trim();
  if (!client || !id.trim()) return null;
  if (!isCanonicalUserId(client)) {
    throw new Error('Cofra client identity is not a canonical Orvanta UUID.');
  }
  const fields = mapFields(paymentRequestRow, { ...request, id: id.trim() });
  return saveRow(requests, {
    ...fields,
    id: id.trim(),
    uid: client,
    client_uid: client,
    metadata: request,
  });
}

export const listBrovikCofraPayments = (tailorUid: string, limit = 100): Promise<Fields[]> =>
  listRows(payments, { where: { tailor_uid: tailorUid }, newest: 'created_at', limit });
