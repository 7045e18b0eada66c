/*
 * Turns an order with the app's field names into a row with the names of the columns. `orderRow`
 * lists for each column the fields that may supply it, and `brovikOrderToRow` applies that map,
 * settles the id and keeps the complete input as the payload. `changesOfOrder` hands the same
 * conversion to `changesSince`, so two states are compared as rows and not as the app holds them.
 */
import type { Fields } from '@/base/fields';
import { changesSince } from '../mapping/changes';
import {
  columnsEach,
  filled,
  given,
  listIn,
  mapFields,
  objectIn,
  timeIn,
} from '../mapping/choices';
import { parseOrderDateToMs } from './orderDates';
import { wishColumns } from './wish';

/**
 * Reads '05/03/2027' as 1804204800000, its midnight in UTC, and passes a finite number on
 * unchanged. Text that is no date, or a day such as 31/02/2027, becomes null.
 */
const orderDate = (name: string) => given<unknown>(name).change(parseOrderDateToMs);
/**
 * Expects milliseconds, as a number or as digits. Without a time it takes the moment of the
 * conversion, so whoever needs the first creation time kept has to pass it in.
 */
const timeOrNow = (name: string) =>
  filled(name).change((time) => (time ? Number(time) : Date.now()));

/**
 * The keys are columns, and the names in a choice are the fields that may hold the value. Pairs
 * such as `business_uid` and `tailor_uid` name the same two fields in opposite order, so an order
 * that has only one of them still fills both columns. `columnsEach` derives the column from the
 * field's name, which is why only fields with differing names or several sources are written out.
 */
const orderRow = {
  serial_no: filled('serialNo'),
  business_uid: filled('businessUid', 'tailorUid'),
  tailor_uid: filled('tailorUid', 'businessUid'),
  client_id: filled('clientId'),
  client_uid: filled('clientUid', 'customerUid'),
  customer_uid: filled('customerUid', 'clientUid'),
  client_name: filled('clientName', 'customerName').or(''),
  client_phone: filled('clientPhone', 'customerPhone', 'phone').or(''),
  job_request_id: filled('jobRequestId', 'acceptedRequestId'),
  service_request_id: filled('serviceRequestId', 'requestId'),

  title: filled('title', 'orderTitle').or('Tailoring Order'),
  description: filled('description', 'notes').or(''),
  ...wishColumns,
  fabric_photo: filled('fabricImage'),
  ...columnsEach('timeline notifications', (name) => listIn(name)),
  items: listIn('items'),

  total_amount: filled('totalAmount', 'amount').number(),
  balance: given('balanceAmount', 'balance').number(),
  balance_amount: filled('balanceAmount', 'balance').number(),
  gross_amount: given('grossAmount', 'totalAmount', 'amount').number(),
  base_tailoring_amount: filled('baseTailoringAmount', 'subtotal').number(),
  ...columnsEach('fabricCost depositPaid paidAmount subtotal vatAmount vatPct', (name) =>
    filled(name).number(),
  ),
  ...columnsEach('fgcPercent fgcAmount', (name) => filled(name).number()),
  ...columnsEach('applyVat vatEnabledForTransaction fgcEnabled', (name) => given(name).flag()),
  orvanta_service_charge_enabled: given('orvantaServiceChargeEnabled', 'vanticEnabled').flag(),
  orvanta_service_charge_pct: given('orvantaServiceChargePct', 'vanticPercent').number(),
  orvanta_service_charge_amount: given('orvantaServiceChargeAmount', 'vanticAmount').number(),

  workflow_stage: filled('workflowStage').or('order_open'),
  status: filled('status').or('pending'),
  production_status: filled('productionStatus').or('not_started'),
  payment_status: filled('paymentStatus').or('unpaid'),
  handover_status: filled('handoverStatus', 'handover_status').or('production'),
  priority: filled('priority').or('normal'),
  source: filled('source').or('brovik_order'),
  pi_v2_id: filled('piV2Id', 'piId'),
  receipt_fallback_proof: objectIn('receiptFallbackProof', 'receipt_fallback_proof').or({}),
  policy_snapshot: objectIn('policySnapshot', 'policy_snapshot'),
  dispute_eligibility_expires_at: filled(
    'disputeEligibilityExpiryTimestamp',
    'dispute_eligibility_expires_at',
  ),
  return_eligibility_expires_at: filled(
    'returnEligibilityExpiryTimestamp',
    'return_eligibility_expires_at',
  ),
  ...columnsEach('jobRef measurementId measurementUnit deliveryMethod', filled),
  ...columnsEach('currency piStatus vanticBasis vanticPayer vanticLabel', filled),
  ...columnsEach('fgcBasis fgcPayer fgcChargeCode accountingPolicySource', filled),
  ...columnsEach('transactionOrigin serviceChargeEligibility financialStatus', filled),
  ...columnsEach('withdrawalStatus approvalState packagingEvidenceId', filled),
  ...columnsEach('receiptEvidenceId receiptSource receiptFallbackSource', filled),
  ...columnsEach('negotiationStatus assignedTailorId assignedTailorName', filled),
  ...columnsEach('receiptEligibilityStartedAt receiptFallbackAt receiptConfirmedAt', timeIn),
  ...columnsEach('clientApprovedAt tailorAcceptedAt', timeIn),
  agreed_labour_amount: given('agreedLabourAmount', 'labourAmount', 'agreed_labour_amount'),
  agreed_fabric_cost: given('agreedFabricCost', 'fabricCost', 'agreed_fabric_cost'),
  ...columnsEach('agreedTotalAmount labourWithdrawalPercent fabricWithdrawalPercent', given),
  proposal_version: given('proposalVersion', 'proposal_version').number(),

  due_date_ms: orderDate('dueDate'),
  fitting_date_ms: orderDate('fittingDate'),
  assigned_at_ms: orderDate('assignedAt'),
  delivered_at_ms: orderDate('deliveredAt'),
  created_at_ms: timeOrNow('createdAt'),
  updated_at_ms: timeOrNow('updatedAt'),
};

/**
 * Goes through the map so that the fallbacks, such as `tailorUid` for `businessUid`, count for the
 * id as well. With neither party known it gives, for example, ORD-BUSINESS-CLIENT-1804204800000.
 * The time is part of it, so a later call for the same order gives another id.
 */
function newOrderId(fields: Fields): string {
  const { business_uid: business, client_uid: client } = mapFields(orderRow, fields);
  return ['ORD', business ?? 'BUSINESS', client ?? 'CLIENT', Date.now()].join('-');
}

/**
 * `orderId` comes before `id`, and an empty one is passed over: `{ orderId: '', id: 'A1' }` gives
 * 'A1' in both id columns. To keep an order's identity, pass its id, as an order without one gets
 * a new id at each conversion. The payload is the caller's own object and not a copy, so changing
 * that object afterwards changes the row too.
 */
export function brovikOrderToRow(fields: Fields): Fields {
  const id = String(fields.orderId || fields.id || newOrderId(fields));
  return { ...mapFields(orderRow, fields), id, order_id: id, payload: fields };
}

/** What the server takes of the second state, if it was made from the first. */
export const changesOfOrder = (before: Fields | null, after: Fields): string[] =>
  changesSince([before], after, brovikOrderToRow, 'payload');
