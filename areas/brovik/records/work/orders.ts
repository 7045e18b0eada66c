import { type Fields, fieldsOf } from '@/base/fields';
import {
  anyIn,
  Choice,
  fieldsEach,
  filled,
  given,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
} from '../mapping/choices';
import { findRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { formatOrderDateMs } from './orderDates';
import { brovikOrderToRow, changesOfOrder } from './orderRows';
import { wishFields } from './wish';

export const ordersTable = 'brovik_orders';
const table = ordersTable;

/** The column first, as the server keeps it. */
const columnFirst = (name: string, column: string) => filled(column, `.${name}`, `.${column}`);
const amountInColumn = (name: string, column: string) => given<number>(column, `.${name}`).number();
const inCopy = (name: string) => filled(`.${name}`);
const timeInCopy = (name: string) => given<number>(`.${name}`);
const dateIn = (column: string, name: string) =>
  new Choice((row, copy) => formatOrderDateMs(row[column], (copy[name] ?? null) as string | null));

/** What the client has paid. Some rows say it in one of the two columns only. */
const paid = new Choice((row, copy) =>
  Math.max(
    given('deposit_paid', '.depositPaid').number().find(row, copy),
    given('paid_amount', '.paidAmount').number().find(row, copy),
  ),
);

/** Of a garment of the market. */
const sale = {
  ...fieldsEach('orderKind marketAgreementId marketListingId fulfilmentStatus', inCopy),
  ...fieldsEach('deliveryAddress dgcBasis dgcPayer dgcChargeCode', inCopy),
  ...fieldsEach('deliveryFee dgcPercent dgcAmount minimumPaymentAmount', (name) =>
    inCopy(name).number(),
  ),
  ...fieldsEach('dgcEnabled fullPaymentRequired', (name) => inCopy(name).flag()),
  marketListingSnapshot: objectIn('.marketListingSnapshot'),
};

/** Words and parties are those of the copy, and whatever counts money or proves something the columns'. */
const order = {
  id: filled('.id', 'id', 'order_id').or(''),
  orderId: filled('.orderId', 'order_id', 'id').or(''),
  serialNo: filled('.serialNo', 'serial_no').or(''),
  businessUid: filled('.businessUid', 'business_uid').or(''),
  tailorUid: filled('.tailorUid', 'tailor_uid').or(''),
  ownerUid: filled('.ownerUid').or(''),
  businessName: filled('.businessName', '.tailorName', '.shopName').or(''),
  clientId: filled('.clientId', 'client_id').or(''),
  clientUid: filled('.clientUid', 'client_uid', 'customer_uid').or(''),
  customerUid: filled('.customerUid', 'customer_uid', 'client_uid').or(''),
  clientName: filled('.clientName', 'client_name').or(''),
  customerName: filled('.customerName', 'client_name').or(''),
  clientPhone: filled('.clientPhone', 'client_phone').or(''),
  customerPhone: filled('.customerPhone', 'client_phone').or(''),
  phone: filled('.phone', 'client_phone').or(''),
  jobRef: filled('job_ref', '.jobRef', '.job_ref'),
  jobRequestId: filled('.jobRequestId', '.acceptedRequestId', 'job_request_id'),
  acceptedRequestId: filled('.acceptedRequestId', '.jobRequestId', 'job_request_id'),
  serviceRequestId: filled('.serviceRequestId', 'service_request_id'),
  requestId: filled('.requestId', 'service_request_id'),

  title: filled('.title', 'title').or('Tailoring Order'),
  orderTitle: filled('.orderTitle', 'title').or('Tailoring Order'),
  description: filled('.description', 'description').or(''),
  notes: filled('.notes', 'description').or(''),
  ...wishFields,
  deliveryMethod: filled('delivery_method', '.deliveryMethod'),
  measurementId: filled('.measurementId', 'measurement_id'),
  items: listIn('.items', 'items'),
  /** Where the pictures lie that the order has of its own. */
  ...fieldsEach('fabricRelayUrl styleRelayUrl', inCopy),

  totalAmount: filled('.totalAmount', 'total_amount').number(),
  amount: filled('.amount', 'total_amount').number(),
  fabricCost: given('.fabricCost', 'fabric_cost').number(),
  ...fieldsEach('depositPaid paidAmount', () => paid),
  balanceAmount: given('balance_amount', '.balanceAmount', 'balance', '.balance').number(),
  balance: given('balance_amount', 'balance', '.balance', '.balanceAmount').number(),
  baseTailoringAmount: given('base_tailoring_amount', '.baseTailoringAmount', '.subtotal').number(),
  ...fieldsEach('grossAmount subtotal vatAmount vatPct fgcPercent fgcAmount', amountInColumn),
  orvantaServiceChargePct: given(
    'orvanta_service_charge_pct',
    '.orvantaServiceChargePct',
    '.vanticPercent',
  ).number(),
  vanticPercent: given(
    'orvanta_service_charge_pct',
    '.vanticPercent',
    '.orvantaServiceChargePct',
  ).number(),
  orvantaServiceChargeAmount: given(
    'orvanta_service_charge_amount',
    '.orvantaServiceChargeAmount',
    '.vanticAmount',
  ).number(),
  vanticAmount: given(
    'orvanta_service_charge_amount',
    '.vanticAmount',
    '.orvantaServiceChargeAmount',
  ).number(),
  orvantaServiceChargeEnabled: given(
    'orvanta_service_charge_enabled',
    '.orvantaServiceChargeEnabled',
    '.vanticEnabled',
  ).flag(),
  vanticEnabled: given(
    'orvanta_service_charge_enabled',
    '.vanticEnabled',
    '.orvantaServiceChargeEnabled',
  ).flag(),
  ...fieldsEach('applyVat vatEnabledForTransaction fgcEnabled', (name, column) =>
    given(column, `.${name}`).flag(),
  ),
  ...fieldsEach('vanticBasis vanticPayer vanticLabel fgcBasis fgcPayer', columnFirst),
  ...fieldsEach('fgcChargeCode accountingPolicySource transactionOrigin', columnFirst),
  ...fieldsEach('serviceChargeEligibility piStatus currency', columnFirst),

  status: filled('.status', 'status').or('pending'),
  productionStatus: filled('.productionStatus', 'production_status').or('not_started'),
  paymentStatus: filled('.paymentStatus', 'payment_status').or('unpaid'),
  piV2Id: filled('pi_v2_id', '.piV2Id', '.piId'),
  piNo: filled('.piNo', '.proformaNo'),
  cofraPayments: listIn('.cofraPayments'),
  refundedAmount: given('refunded_amount', '.refundedAmount').number(),
  lastPayment: anyIn('.lastPayment'),
  lastPaymentAt: timeInCopy('lastPaymentAt'),
  ...sale,
  handoverStatus: filled('handover_status', '.handoverStatus', '.handover_status').or('production'),
  ...fieldsEach('financialStatus withdrawalStatus approvalState packagingEvidenceId', columnFirst),
  ...fieldsEach('receiptEvidenceId receiptEligibilityStartedAt receiptSource', columnFirst),
  ...fieldsEach('receiptFallbackAt receiptFallbackSource receiptConfirmedAt', columnFirst),
  ...fieldsEach('negotiationStatus clientApprovedAt tailorAcceptedAt', columnFirst),
  policySnapshot: objectIn('policy_snapshot', '.policySnapshot', '.policy_snapshot'),
  receiptFallbackProof: objectIn(
    'receipt_fallback_proof',
    '.receiptFallbackProof',
    '.receipt_fallback_proof',
  ).or({}),
  disputeEligibilityExpiryTimestamp: filled(
    'dispute_eligibility_expires_at',
    '.disputeEligibilityExpiryTimestamp',
  ),
  returnEligibilityExpiryTimestamp: filled(
    'return_eligibility_expires_at',
    '.returnEligibilityExpiryTimestamp',
  ),
  labourAmount: given<number>('.labourAmount'),
  agreedLabourAmount: given<number>('agreed_labour_amount', '.agreedLabourAmount', '.labourAmount'),
  agreedFabricCost: given<number>('agreed_fabric_cost', '.agreedFabricCost', '.fabricCost'),
  agreedTotalAmount: given<number>('agreed_total_amount', '.agreedTotalAmount'),
  ...fieldsEach('labourWithdrawalPercent fabricWithdrawalPercent', (name, column) =>
    given<number>(column, `.${name}`, `.${column}`),
  ),
  proposalVersion: given('proposal_version', '.proposalVersion', '.proposal_version').number(),
  /** How it was bargained for. */
  proposalHistory: listIn('.proposalHistory'),
  ...fieldsEach('proposalBy proposalSentAt clientPhoto', inCopy),

  /** DD/MM/YYYY */
  dueDate: dateIn('due_date_ms', 'dueDate'),
  /** DD/MM/YYYY */
  fittingDate: dateIn('fitting_date_ms', 'fittingDate'),
  priority: filled('priority', '.priority').or('normal'),
  assignedTailorId: filled('assigned_tailor_id', '.assignedTailorId').or(''),
  assignedTailorName: filled('assigned_tailor_name', '.assignedTailorName').or(''),
  assignedAt: given<number>('assigned_at_ms', '.assignedAt'),
  ...fieldsEach('acceptedAt openedAt completedAt cancelledAt reopenedAt', timeInCopy),
  dispatchHandoverAt: timeInCopy('dispatchHandoverAt'),
  assignmentHistory: listIn('.assignmentHistory'),
  productionNotes: listIn('.productionNotes'),
  timeline: listIn('timeline', '.timeline'),
  notifications: listIn('notifications', '.notifications'),
  deliveredAt: given<number>('delivered_at_ms', '.deliveredAt'),
  source: filled('source', '.source').or('brovik_order'),
  createdAt: given<number>('created_at_ms', '.createdAt'),
  updatedAt: given<number>('updated_at_ms', '.updatedAt'),
  /** When the server has stored it. Null for what this phone has changed since. */
  changedAt: filled('changed_at'),
  /** Without what only its own page shows. It is loaded whole before anybody changes it. */
  isShort: given('is_short').flag(),
};

export type BrovikOrder = RecordOf<typeof order>;

export function brovikOrderFromRow(row: Fields): BrovikOrder {
  const copy = fieldsOf(row.payload);
  return { ...copy, ...mapFields(order, row, copy) };
}

export async function upsertOrder(fields: Fields): Promise<BrovikOrder> {
  if (fields.isShort) throw new Error('A part of an order must not replace the whole.');
  return brovikOrderFromRow(await saveRow(table, brovikOrderToRow(fields)));
}

export const upsertBrovikOrder = (id: string, fields: Fields = {}): Promise<BrovikOrder> =>
  upsertOrder({ ...fields, id: fields.id || id, orderId: fields.orderId || id });

/** Takes back nothing that another phone has changed since the order was read. */
export const changeBrovikOrder = (
  before: BrovikOrder,
  changes: Partial<BrovikOrder>,
): Promise<BrovikOrder> => {
  const after = { ...before, ...changes };
  return upsertOrder({ ...after, changedFields: changesOfOrder(before, after) });
};

export async function getOrder(id: string): Promise<BrovikOrder | null> {
  const row = await findRow(table, { where: { id } });
  return row && brovikOrderFromRow(row);
}

async function listOrders(columns: string[], is: string, limit: number): Promise<BrovikOrder[]> {
  const rows = await listRows(table, { either: { columns, is }, newest: 'updated_at_ms', limit });
  return rows.map(brovikOrderFromRow);
}

export const listBrovikOrders = (ownerUid: string, limit = 500): Promise<BrovikOrder[]> =>
  listOrders(['business_uid', 'tailor_uid'], ownerUid, limit);

export const listOrdersForClient = (clientUid: string, limit = 200): Promise<BrovikOrder[]> =>
  listOrders(['client_uid', 'customer_uid'], clientUid, limit);

export async function deleteBrovikOrder(id: string): Promise<void> {
  if (!id.trim()) throw new Error('Order ID is required');
  await removeRow(table, { id: id.trim() });
}
