/*
 * Brings proforma invoices, official invoices and receipts into one shape. documentOf picks the
 * mapping by kind, reads the record through it and adds the kind, which tells the results apart
 * afterwards. The three mappings share their common fields and differ in where number and amount
 * come from.
 */
import { type Fields, firstText, timeOf } from '@/base/fields';
import { Choice, filled, mapFields, type RecordOf } from '../mapping/choices';
import { formatDayMonthYear } from '../work/orderDates';

export type DocumentKind = 'proforma' | 'official' | 'receipt';

/**
 * Lower case makes later comparisons independent of the spelling in the record: "Paid" and "PAID"
 * both become "paid".
 */
const word = (...names: string[]) =>
  filled(...names)
    .text()
    .change((text) => text.toLowerCase());

/**
 * The search texts get one entry for each of these names, in this order, whether or not the record
 * has the field.
 */
const searched = [
  ...['piNo', 'proformaNo', 'invoiceNo', 'receiptNo', 'reference', 'orderId', 'orderSerialNo'],
  ...['jobRef', 'clientName', 'clientPhone', 'status', 'paymentStatus', 'financialStatus'],
];

/** What invoices and receipts have in common, so that one list can show them. */
const common = {
  id: filled('id').text(),
  orderNo: filled('orderSerialNo', 'orderId').text(),
  invoiceNo: filled('invoiceNo', 'officialInvoiceNo').text(),
  clientName: filled('clientName')
    .text()
    .change((name) => name || 'Client'),
  currency: filled('currency').or('NGN'),
  status: word('status'),
  paymentStatus: word('paymentStatus', 'financialStatus', 'status'),
  deliveryStatus: word('deliveryStatus'),
  /** Its client has opened it. */
  isViewed: filled('viewedAt').flag(),
  balance: filled('balance').number(),
  /** DD/MM/YYYY */
  dueDate: filled('deliveryDate').change(formatDayMonthYear),
  /** In milliseconds; NaN if unknown. */
  date: filled(
    ...['updatedAt', 'generatedAt', 'createdAt', 'paidAt', 'creditedAt', 'updated_at'],
    'created_at',
  ).change(timeOf),
  /** In lower case, to be searched. */
  texts: new Choice((record) => searched.map((name) => firstText(record, name).toLowerCase())),
};

const total = filled('totalAmount', 'total').number();

/**
 * The names in each number go from the best to the last resort: a proforma with neither piNo nor
 * proformaNo shows its id, and "PI" stands in only when that is missing too.
 */
const tables = {
  proforma: { ...common, number: filled('piNo', 'proformaNo', 'id').or('PI'), amount: total },
  official: { ...common, number: filled('invoiceNo', 'id').or('Invoice'), amount: total },
  receipt: {
    ...common,
    number: filled('receiptNo', 'reference', 'id').or('Receipt'),
    amount: filled('paidAmount', 'amount').number(),
  },
};

export type BusinessDocument = RecordOf<(typeof tables)[DocumentKind]> & { kind: DocumentKind };

export const documentOf = (kind: DocumentKind, record: Fields): BusinessDocument => ({
  ...mapFields(tables[kind], record),
  kind,
});
