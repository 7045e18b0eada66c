import type { WalletReceipt } from '@/areas/wallet/receipts';
import { type Fields, firstOf, firstText, numberOf, timeOf } from '@/base/fields';
import {
  type BrovikOfficialInvoice,
  listBusinessOfficialInvoices,
} from '../records/money/invoices';
import { listBusinessReceipts } from '../records/money/receipts';
import { amountOf } from '../requests/terms';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { isCancelled, saysPaid } from './states';

export type DocumentKind = 'proforma' | 'official' | 'receipt';
export type DocumentSection = 'overview' | 'proforma' | 'official' | 'receipts';
export type DocumentPeriod = 'all' | 'this_month' | 'last_month' | 'three_months';

export interface DocumentFilters {
  search: string;
  /** "all", or a word that the document's state has to contain. */
  status: string;
  period: DocumentPeriod;
  /** As typed. */
  min: string;
  max: string;
}

export const noFilters: DocumentFilters = {
  search: '',
  status: 'all',
  period: 'all',
  min: '',
  max: '',
};

/** What a business has issued, and what it got for that. Its proforma invoices are those of its orders. */
export const documents = slice(
  'documents',
  () => ({
    businessOfficialInvoices: [] as BrovikOfficialInvoice[],
    businessReceipts: [] as WalletReceipt[],
    documentSection: 'overview' as DocumentSection,
    documentFilterOpen: false,
    filters: noFilters,
  }),
  ['businessOfficialInvoices', 'businessReceipts'],
);

/** Sums have to be right for every shop, so they need all. */
const maxDocuments = 5000;

export const documentsLoader = loader({
  what: 'business documents',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) =>
    Promise.all([
      listBusinessOfficialInvoices(me, maxDocuments),
      listBusinessReceipts(me, maxDocuments),
    ]),
  take: (workspace, [businessOfficialInvoices, businessReceipts]) =>
    documents.change(workspace, { businessOfficialInvoices, businessReceipts }),
  failure: 'Could not load T/B invoice records.',
  watch: ({ me }) => ({ brovik_cofra_payments: `tailor_uid=eq.${me}` }),
});

export const documentAmount = (document: Fields, kind: DocumentKind): number =>
  kind === 'receipt'
    ? numberOf(document.paidAmount) || numberOf(document.amount)
    : numberOf(document.totalAmount) || numberOf(document.total);

export function documentStatusWord(document: Fields, kind: DocumentKind): string {
  const word = firstText(document, 'paymentStatus', 'financialStatus', 'status').toLowerCase();
  // Nobody has to pay it any more.
  if (isCancelled(document) && word !== 'refunded') return 'cancelled';
  return word || (kind === 'receipt' ? 'paid' : 'recorded');
}

/** In milliseconds; NaN if unknown. */
export const documentDate = (document: Fields): number =>
  timeOf(
    firstOf(
      document,
      ...['updatedAt', 'generatedAt', 'createdAt', 'paidAt', 'creditedAt', 'updated_at'],
      'created_at',
    ),
  );

/** When the month began on this phone, so many months ago. */
const monthsAgo = (count: number, now: number): number => {
  const date = new Date(now);
  return new Date(date.getFullYear(), date.getMonth() - count).getTime();
};

export function matchesDocumentPeriod(
  document: Fields,
  period: DocumentPeriod,
  now = Date.now(),
): boolean {
  if (period === 'all') return true;
  const date = documentDate(document);
  if (period === 'last_month') return date >= monthsAgo(1, now) && date < monthsAgo(0, now);
  return date >= monthsAgo(period === 'this_month' ? 0 : 2, now);
}

const searched = [
  ...['piNo', 'proformaNo', 'invoiceNo', 'receiptNo', 'reference', 'orderId', 'orderSerialNo'],
  ...['jobRef', 'clientName', 'clientPhone', 'status', 'paymentStatus', 'financialStatus'],
];

/** Whether a document is sent says another field than how far its payment is. */
const hasStatus = (document: Fields, kind: DocumentKind, status: string) => {
  if (status === 'all') return true;
  if (status === 'draft' || status === 'sent') return document.deliveryStatus === status;
  const word = documentStatusWord(document, kind);
  return status === 'paid' ? saysPaid(word) : word.includes(status);
};

export function matchesDocumentFilters(
  document: Fields,
  kind: DocumentKind,
  { search, status, period, min, max }: DocumentFilters,
  now = Date.now(),
): boolean {
  const text = search.trim().toLowerCase();
  const amount = documentAmount(document, kind);
  return (
    searched.some((name) => firstText(document, name).toLowerCase().includes(text)) &&
    hasStatus(document, kind, status) &&
    // A refund's receipt is below 0.
    amount >= (amountOf(min) || -Infinity) &&
    amount <= (amountOf(max) || Infinity) &&
    matchesDocumentPeriod(document, period, now)
  );
}
