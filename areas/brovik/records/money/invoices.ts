import { type Fields, fieldsOf } from '@/base/fields';
import { isCanonicalUserId } from '@/server/access';
import {
  always,
  anyIn,
  columnsEach,
  fieldsEach,
  filled,
  given,
  isoNow,
  mapFields,
  objectIn,
  type RecordOf,
  timeIn,
} from '../mapping/choices';
import { listRows, saveRow } from '../mapping/rows';

const proformas = 'brovik_invoices';
const officialInvoices = 'brovik_official_invoices';

const columnFirst = (name: string, column: string) => filled(column, `.${name}`, `.${column}`);
const words = (name: string, column: string) => filled(column, `.${name}`).or('');
const amount = (name: string, column: string) => given(column, `.${name}`).number();
const agreed = (name: string, column: string) => given<number>(column, `.${name}`);

const serviceCharge = (part: string, ...names: string[]) =>
  given<unknown>(`orvanta_service_charge_${part}`, ...names);

/** Some records say these sums by other names. */
const total = given('total', '.grandTotal', '.totalAmount', '.amount', '.invoiceTotal').number();
const balance = given('balance', '.balance', '.outstanding', '.amountDue').number();

const proforma = {
  id: filled('id', '.id').or(''),
  piNo: filled('serial_no', '.piNo', 'id').or(''),
  orderId: filled('order_id', '.orderId').or(''),
  orderSerialNo: filled('order_serial_no', '.orderSerialNo', 'order_id', '.orderId').or(''),
  jobRef: filled('job_ref', '.jobRef', '.job_ref'),
  clientUid: filled('client_uid', '.clientUid', '.receiverUid', '.orvantaUid').or(''),
  clientName: filled('client_name', '.clientName', '.customerName').or(''),
  clientPhone: filled('client_phone', '.clientPhone', '.phone').or(''),
  receiverUid: filled('client_uid', '.receiverUid').or(''),
  /** In the business's book. */
  clientId: filled('.clientId'),
  businessName: filled('tailor_name', '.businessName', '.senderBusinessName').or(''),
  senderBusinessName: filled('tailor_name', '.senderBusinessName', '.businessName').or(''),
  businessPhone: filled('tailor_phone', '.businessPhone').or(''),
  labourAmount: given(
    'labour_amount',
    '.labourAmount',
    '.subtotal',
    '.baseTailoringAmount',
  ).number(),
  subtotal: given('labour_amount', '.subtotal', '.baseTailoringAmount').number(),
  totalAmount: total,
  paidAmount: given('deposit_paid', '.paidAmount', '.depositPaid', '.amountPaid').number(),
  depositPaid: given('deposit_paid', '.depositPaid', '.paidAmount').number(),
  refundedAmount: given('.refundedAmount').number(),
  balance,
  ...fieldsEach('fabricCost vatPct vatAmount grossAmount fgcPercent fgcAmount', amount),
  /** Of a garment of the market. */
  ...fieldsEach('deliveryFee dgcPercent dgcAmount', (name) => given(`.${name}`).number()),
  /** "market_purchase" for a garment of the market. */
  orderKind: filled('.orderKind'),
  transactionOrigin: filled('transaction_origin', '.transactionOrigin'),
  ...fieldsEach('garmentType description fittingDate deliveryDate', (name) =>
    filled(`.${name}`).or(''),
  ),
  currency: given('currency', '.currency'),
  orvantaServiceChargeEnabled: serviceCharge(
    'enabled',
    '.orvantaServiceChargeEnabled',
    '.vanticEnabled',
  ).flag(),
  vanticEnabled: serviceCharge('enabled', '.vanticEnabled', '.orvantaServiceChargeEnabled').flag(),
  orvantaServiceChargePct: serviceCharge(
    'pct',
    '.orvantaServiceChargePct',
    '.vanticPercent',
  ).number(),
  vanticPercent: serviceCharge('pct', '.vanticPercent', '.orvantaServiceChargePct').number(),
  orvantaServiceChargeAmount: serviceCharge(
    'amount',
    '.orvantaServiceChargeAmount',
    '.vanticAmount',
  ).number(),
  vanticAmount: serviceCharge('amount', '.vanticAmount', '.orvantaServiceChargeAmount').number(),
  fgcEnabled: given('fgc_enabled', '.fgcEnabled').flag(),
  ...fieldsEach('fgcBasis fgcPayer fgcChargeCode', (name, column) => given(column, `.${name}`)),
  status: filled('lifecycle_status', '.lifecycleStatus', '.status'),
  ...fieldsEach('lifecycleStatus financialStatus paymentStatus deliveryStatus', columnFirst),
  ...fieldsEach('withdrawalStatus approvalState', columnFirst),
  policySnapshot: objectIn('policy_snapshot', '.policySnapshot', '.policy_snapshot'),
  agreedLabourAmount: given<number>('agreed_labour_amount', '.agreedLabourAmount', '.labourAmount'),
  agreedFabricCost: given<number>('agreed_fabric_cost', '.agreedFabricCost', '.fabricCost'),
  ...fieldsEach('agreedTotalAmount labourWithdrawalPercent fabricWithdrawalPercent', agreed),
  ...fieldsEach('negotiationStatus clientApprovedAt tailorAcceptedAt', columnFirst),
  proposalVersion: given('proposal_version', '.proposalVersion').number(),
  /** What the wallet knows it by, once it is sent. */
  ...fieldsEach('masterRef cofraReceivableId cofraReference', columnFirst),
  sentInAppAt: filled<number | string>('sent_in_app_at', '.sentInAppAt'),
  // The copy has milliseconds.
  createdAt: filled<number | string>('.createdAt', 'created_at'),
  updatedAt: filled<number | string>('.updatedAt', 'updated_at'),
};

export type BrovikProformaInvoice = RecordOf<typeof proforma>;

export function brovikProformaInvoiceFromRow(row: Fields): BrovikProformaInvoice {
  const copy = fieldsOf(row.metadata);
  return { ...copy, ...mapFields(proforma, row, copy) };
}

const userId = (...names: string[]) =>
  filled(...names).change((id) => (isCanonicalUserId(id) ? id : null));

const labour = given('labourAmount', 'labour_amount', 'subtotal', 'baseTailoringAmount').number();
const fabric = given('fabricCost', 'fabric_cost').number();

const proformaRow = {
  order_id: filled('orderId'),
  order_serial_no: filled('orderSerialNo', 'order_serial_no', 'orderId'),
  job_ref: filled('jobRef', 'job_ref'),
  serial_no: filled('piNo', 'serialNo', 'id'),
  tailor_uid: userId('tailorUid', 'businessUid'),
  tailor_name: filled('businessName', 'tailorName').or(''),
  tailor_phone: filled('businessPhone', 'tailorPhone').or(''),
  client_uid: userId('clientUid'),
  client_name: filled('clientName').or(''),
  client_phone: filled('clientPhone').or(''),
  document_type: filled('documentType', 'document_type').or('proforma'),
  lifecycle_status: filled('lifecycleStatus', 'lifecycle_status').or('created'),
  delivery_status: filled('deliveryStatus', 'delivery_status').or('draft'),
  client_visible: given('clientVisible', 'client_visible').flag(),
  subtotal: labour,
  labour_amount: labour,
  fabric_cost: fabric,
  total: filled('totalAmount').number(),
  ...columnsEach('vatPct vatAmount depositPaid balance fgcPercent fgcAmount', (name) =>
    filled(name).number(),
  ),
  currency: filled('currency'),
  gross_amount: given('grossAmount', 'gross_amount', 'totalAmount').number(),
  orvanta_service_charge_enabled: given(
    'orvantaServiceChargeEnabled',
    'vanticEnabled',
    'orvanta_service_charge_enabled',
  ).flag(),
  orvanta_service_charge_pct: given(
    'orvantaServiceChargePct',
    'vanticPercent',
    'orvanta_service_charge_pct',
  ).number(),
  orvanta_service_charge_amount: given(
    'orvantaServiceChargeAmount',
    'vanticAmount',
    'orvanta_service_charge_amount',
  ).number(),
  fgc_enabled: given('fgcEnabled').flag(),
  ...columnsEach('paymentLock accountingPolicySource fgcBasis fgcPayer fgcChargeCode', anyIn),
  ...columnsEach('transactionOrigin serviceChargeEligibility financialStatus', anyIn),
  ...columnsEach('paymentStatus withdrawalStatus approvalState policySnapshot', anyIn),
  ...columnsEach('negotiationStatus', anyIn),
  agreed_labour_amount: given(
    'agreedLabourAmount',
    'agreed_labour_amount',
    'labourAmount',
    'labour_amount',
  ),
  agreed_fabric_cost: given('agreedFabricCost', 'agreed_fabric_cost', 'fabricCost', 'fabric_cost'),
  ...columnsEach('agreedTotalAmount labourWithdrawalPercent fabricWithdrawalPercent', given),
  proposal_version: given('proposalVersion', 'proposal_version').number(),
  ...columnsEach('sentInAppAt clientApprovedAt tailorAcceptedAt', timeIn),
  created_at: filled('createdAt')
    .time()
    .change((time) => time ?? new Date().toISOString()),
  updated_at: isoNow,
};

/** What an invoice without lines of its own charges for. */
const usualItems = (tailoring: number, fabricCost: number) => [
  { code: 'TAILORING', label: 'Tailoring Service', amount: tailoring },
  ...(fabricCost > 0 ? [{ code: 'FABRIC', label: 'Fabric Cost', amount: fabricCost }] : []),
];

export async function upsertBrovikProformaInvoice(
  id: string,
  invoice: Fields = {},
): Promise<BrovikProformaInvoice | null> {
  if (!id) return null;
  const row = mapFields(proformaRow, { ...invoice, id });
  const { labour_amount: tailoringAmount, fabric_cost: fabricCost } = row;
  const metadata = {
    ...invoice,
    documentType: 'proforma',
    fabricCost,
    tailoringAmount,
    updatedAt: Date.now(),
  };
  const items = Array.isArray(invoice.items)
    ? invoice.items
    : usualItems(tailoringAmount, fabricCost);
  return brovikProformaInvoiceFromRow(await saveRow(proformas, { ...row, id, items, metadata }));
}

const listProformas = async (where: Fields, limit: number) => {
  const rows = await listRows(proformas, {
    where: { ...where, document_type: 'proforma' },
    newest: 'updated_at',
    limit,
  });
  return rows.map(brovikProformaInvoiceFromRow);
};

export const listBusinessProformaInvoices = (tailorUid: string, limit = 200) =>
  listProformas({ tailor_uid: tailorUid }, limit);

/** Those that were sent. */
export const listClientProformaInvoices = (clientUid: string, limit = 50) =>
  listProformas({ client_uid: clientUid, client_visible: true, delivery_status: 'sent' }, limit);

const officialInvoice = {
  id: filled('id', '.id').or(''),
  invoiceNo: filled('invoice_no', '.invoiceNo', 'id').or(''),
  piNo: filled('proforma_no', '.piNo', '.proformaNo').or(''),
  ...fieldsEach('orderId orderSerialNo clientUid clientName', words),
  businessName: filled('tailor_name', '.businessName').or(''),
  totalAmount: total,
  paidAmount: given('paid_amount', '.paidAmount', '.depositPaid', '.amountPaid').number(),
  balance,
  ...fieldsEach('subtotal vatAmount grossAmount', amount),
  /** Its amounts are what is left of them after a refund. */
  refundedAmount: always(0),
  currency: filled('currency', '.currency').or('NGN'),
  ...fieldsEach('status paymentStatus financialStatus generatedAt updatedAt', columnFirst),
  createdAt: filled('.createdAt', 'created_at', '.issuedAt', 'generated_at', '.generatedAt'),
  /** Nobody changes it any more. */
  locked: filled('.locked').flag(),
};

export type BrovikOfficialInvoice = RecordOf<typeof officialInvoice>;

export function officialInvoiceOf(row: Fields): BrovikOfficialInvoice {
  const copy = fieldsOf(row.payload);
  return { ...copy, ...row, ...mapFields(officialInvoice, row, copy) };
}

/** What lists and reports of a business need. Its invoices may be thousands, and their copies are long. */
const listedColumns = [
  ...['id', 'invoice_no', 'proforma_no', 'order_id', 'order_serial_no', 'client_uid'],
  ...['client_name', 'tailor_name', 'total', 'subtotal', 'vat_amount', 'gross_amount'],
  ...['paid_amount', 'balance', 'currency', 'status', 'payment_status', 'financial_status'],
  ...['generated_at', 'updated_at'],
];

/** The server issues one for each payment. */
async function listOfficialInvoices(where: Fields, limit: number, columns?: readonly string[]) {
  const rows = await listRows(officialInvoices, { where, newest: 'updated_at', limit, columns });
  return rows.map(officialInvoiceOf);
}

export const listBusinessOfficialInvoices = (tailorUid: string, limit = 200) =>
  listOfficialInvoices({ tailor_uid: tailorUid }, limit, listedColumns);

export const listClientOfficialInvoices = (clientUid: string, limit = 50) =>
  listOfficialInvoices({ client_uid: clientUid }, limit);
