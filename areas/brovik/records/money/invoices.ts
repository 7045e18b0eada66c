import { type Fields, fieldsOf } from '@/base/fields';
import { sendInvoice, viewInvoice } from '@/contract/wallet';
import { runProcedure } from '@/server/runProcedure';
import {
  always,
  fieldsEach,
  filled,
  given,
  inExtras,
  mapFields,
  type RecordOf,
  sameNames,
} from '../mapping/choices';
import { changeRow, findRow, listRows } from '../mapping/rows';

const proformas = 'brovik_invoices';
const officialInvoices = 'brovik_official_invoices';

const columnFirst = (name: string, column: string) => filled(column, `.${name}`, `.${column}`);
const words = (name: string, column: string) => filled(column, `.${name}`).or('');
const amount = (name: string, column: string) => given(column, `.${name}`).number();
/** Some records say these sums by other names. */
const total = given('total', '.grandTotal', '.totalAmount', '.amount', '.invoiceTotal').number();
const balance = given('balance', '.balance', '.outstanding', '.amountDue').number();

const proforma = {
  id: filled('id').or(''),
  piNo: filled('serial_no').or(''),
  businessUid: filled('tailor_uid').or(''),
  ...sameNames({
    ...{
      orderId: '',
      orderSerialNo: '',
      jobRef: null,
      clientUid: '',
      clientName: '',
      clientPhone: '',
    },
    ...{ labourAmount: 0, fabricCost: 0, grossAmount: 0, vatPct: 0, vatAmount: 0, fgcPercent: 0 },
    ...{ fgcAmount: 0, currency: 'NGN', transactionOrigin: null, balance: 0 },
    ...{ financialStatus: null, paymentStatus: null, deliveryStatus: null, clientVisible: false },
    ...{ sentInAppAt: null, sentSmsAt: null, viewedAt: null },
  }),
  businessName: filled('tailor_name').or(''),
  totalAmount: given('total', '.totalAmount').number(),
  sentSmsTotal: given<number>('sent_sms_total'),
  paidAmount: given('deposit_paid', '.paidAmount').number(),
  vanticPercent: given('orvanta_service_charge_pct', '.vanticPercent').number(),
  vanticAmount: given('orvanta_service_charge_amount', '.vanticAmount').number(),
  status: filled('lifecycle_status', '.status'),
  /** "market_purchase" for a garment of the market, which may have to be delivered. */
  ...inExtras({ orderKind: null, deliveryFee: 0, dgcPercent: 0, dgcAmount: 0, refundedAmount: 0 }),
  /** In the business's book. */
  clientId: filled('.clientId'),
  /** What the wallet knows it by, once it is sent. */
  cofraReference: filled('.cofraReference'),
  ...fieldsEach('garmentType description fittingDate deliveryDate', (name) =>
    filled(`.${name}`).text(),
  ),
  createdAt: filled<number | string>('created_at', '.createdAt'),
  updatedAt: filled<number | string>('updated_at'),
};

export type BrovikProformaInvoice = RecordOf<typeof proforma>;

export const brovikProformaInvoiceFromRow = (row: Fields): BrovikProformaInvoice =>
  mapFields(proforma, row, fieldsOf(row.metadata));

export async function findProformaInvoice(id: string): Promise<BrovikProformaInvoice | null> {
  const row = await findRow(proformas, { where: { id } });
  return row && brovikProformaInvoiceFromRow(row);
}

/** The client can read and pay it then. Who has joined Orvanta since the order was taken becomes its client. */
export const sendProformaInvoice = async (
  orderId: string,
  clientUid: string,
): Promise<BrovikProformaInvoice> =>
  brovikProformaInvoiceFromRow(
    await runProcedure(sendInvoice, { p_order_id: orderId, p_client_uid: clientUid }),
  );

/** The business has handed it on outside Orvanta, so that its client owes it from now on. */
export const noteHandedOn = ({ id, totalAmount }: BrovikProformaInvoice): Promise<Fields | null> =>
  changeRow(
    proformas,
    { id },
    { sent_sms_at: new Date().toISOString(), sent_sms_total: totalAmount },
  );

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

/** For its client. */
export const viewProformaInvoice = (id: string) => runProcedure(viewInvoice, { p_id: id });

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

function officialInvoiceOf(row: Fields): BrovikOfficialInvoice {
  const extras = fieldsOf(row.payload);
  return { ...extras, ...row, ...mapFields(officialInvoice, row, extras) };
}

/** What lists and reports of a business need. Its invoices may be thousands, and their extras are long. */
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
