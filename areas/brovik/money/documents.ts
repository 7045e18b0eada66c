import type { WalletReceipt } from '@/areas/wallet/receipts';
import { dayOf, parseDay } from '@/base/dates';
import type { BusinessDocument } from '../records/money/documents';
import {
  type BrovikOfficialInvoice,
  listBusinessOfficialInvoices,
} from '../records/money/invoices';
import { listBusinessReceipts } from '../records/money/receipts';
import { amountOf } from '../requests/terms';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { saysPaid } from './states';

export type DocumentSection = 'overview' | 'proforma' | 'official' | 'receipts';
export type DocumentPeriod = 'all' | 'this_month' | 'last_month' | 'three_months';

export interface DocumentFilters {
  search: string;
  /** "all", or one of those that `hasStatus` knows. */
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
  inputs: (workspace) => isBusiness(workspace) && [],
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

export function documentStatusWord({ kind, status, paymentStatus }: BusinessDocument): string {
  // Nobody has to pay it any more.
  if (status === 'cancelled' && paymentStatus !== 'refunded') return status;
  return paymentStatus || (kind === 'receipt' ? 'paid' : 'recorded');
}

/** When the month began on this phone, so many months ago. */
const monthsAgo = (count: number, now: number): number => {
  const date = new Date(now);
  return new Date(date.getFullYear(), date.getMonth() - count).getTime();
};

function matchesDocumentPeriod(
  { date }: BusinessDocument,
  period: DocumentPeriod,
  now: number,
): boolean {
  if (period === 'all') return true;
  if (period === 'last_month') return date >= monthsAgo(1, now) && date < monthsAgo(0, now);
  return date >= monthsAgo(period === 'this_month' ? 0 : 2, now);
}

/** The garment was due, and isn't paid for. */
const isOverdue = ({ deliveryStatus, status, balance, dueDate }: BusinessDocument, now: number) =>
  deliveryStatus === 'sent' &&
  status !== 'cancelled' &&
  balance > 0 &&
  (parseDay(dueDate) ?? dayOf(now)) < dayOf(now);

/** Whether a document is sent says another field than how far its payment is. */
const hasStatus = (document: BusinessDocument, status: string, now: number) => {
  if (status === 'all') return true;
  if (status === 'draft' || status === 'sent') return document.deliveryStatus === status;
  if (status === 'viewed') return document.isViewed;
  if (status === 'overdue') return isOverdue(document, now);
  const word = documentStatusWord(document);
  return status === 'paid' ? saysPaid(word) : word.includes(status);
};

export function matchesDocumentFilters(
  document: BusinessDocument,
  { search, status, period, min, max }: DocumentFilters,
  now: number,
): boolean {
  const text = search.trim().toLowerCase();
  const { amount, texts } = document;
  return (
    texts.some((each) => each.includes(text)) &&
    hasStatus(document, status, now) &&
    // A refund's receipt is below 0.
    amount >= (amountOf(min) || -Infinity) &&
    amount <= (amountOf(max) || Infinity) &&
    matchesDocumentPeriod(document, period, now)
  );
}
