import type { BrovikProformaInvoice } from '../records/money/invoices';
import type { BrovikClientPaymentRequest } from '../records/money/paymentRequests';

/** What a record's state is called, and the colour of that. */
export interface StateLabel {
  label: string;
  color: 'done' | 'pending' | 'dangerText' | 'accent' | 'mutedText' | 'negotiating' | 'ready';
}

const lower = (word: string | null) => (word ?? '').trim().toLowerCase();

export const isCancelled = ({ status }: BrovikProformaInvoice): boolean =>
  lower(status) === 'cancelled';

/** Nobody owes what they haven't got yet, in Orvanta or by SMS, or what is cancelled. */
export const isBilled = (invoice: BrovikProformaInvoice): boolean =>
  (lower(invoice.deliveryStatus) === 'sent' || Boolean(invoice.sentSmsAt)) && !isCancelled(invoice);

/** What the client still owes, in naira. */
export const outstandingOf = (invoice: BrovikProformaInvoice): number =>
  isBilled(invoice) ? Math.max(invoice.balance, 0) : 0;

/** The client has it by SMS or from another app, with a total that has changed since. */
export const hasOldTotal = (invoice: BrovikProformaInvoice): boolean =>
  lower(invoice.deliveryStatus) !== 'sent' &&
  // Kept invoices may be older than this field.
  invoice.sentSmsTotal != null &&
  invoice.sentSmsTotal !== invoice.totalAmount &&
  outstandingOf(invoice) > 0;

/** What the client has paid past the wallet, in naira. It has no receipt. */
export const paidOutsideCofra = (invoice: BrovikProformaInvoice): number =>
  isBilled(invoice) && !invoice.cofraReference ? invoice.paidAmount : 0;

/** "unpaid" contains "paid", too. */
export const saysPaid = (word: string): boolean =>
  /paid|settled|complete/.test(word) && !/unpaid|part/.test(word);

export function proformaPaymentLabel(invoice: BrovikProformaInvoice): StateLabel {
  const { paidAmount: paid, balance } = invoice;
  const payment = lower(invoice.paymentStatus);
  if (payment === 'refunded') return { label: 'REFUNDED', color: 'mutedText' };
  if (isCancelled(invoice)) return { label: 'CANCELLED', color: 'dangerText' };
  if (balance <= 0 && (paid > 0 || saysPaid(payment))) {
    return { label: 'PAID', color: 'done' };
  }
  if (paid > 0 || payment.includes('partial') || payment === 'part_paid') {
    return { label: 'PART PAID', color: 'pending' };
  }
  return { label: 'UNPAID', color: 'pending' };
}

const deliveryLabels: Readonly<Record<string, StateLabel>> = {
  sent: { label: 'SENT', color: 'accent' },
  delivered: { label: 'DELIVERED', color: 'done' },
  failed: { label: 'DELIVERY FAILED', color: 'dangerText' },
};

export const proformaDeliveryLabel = (invoice: BrovikProformaInvoice): StateLabel =>
  deliveryLabels[lower(invoice.deliveryStatus)] ?? {
    label: 'DRAFT',
    color: 'mutedText',
  };

/** The first one whose word is among those of the request counts. */
const requestLabels: readonly (StateLabel & { word: string; isOfPayment?: boolean })[] = [
  { word: 'refunded', label: 'REFUNDED', color: 'mutedText', isOfPayment: true },
  { word: 'cancelled', label: 'CANCELLED', color: 'dangerText', isOfPayment: true },
  { word: 'expired', label: 'EXPIRED', color: 'dangerText', isOfPayment: true },
  { word: 'funding_required', label: 'FUNDING REQUIRED', color: 'pending' },
  { word: 'ready_for_payment', label: 'READY FOR PAYMENT', color: 'accent' },
  { word: 'paid_funds_governed', label: 'PAID · FUNDS GOVERNED', color: 'accent' },
  { word: 'sent_awaiting_payment', label: 'SENT · AWAITING PAYMENT', color: 'accent' },
  { word: 'created', label: 'CREATED', color: 'mutedText' },
];

export function paymentRequestStatus(request: BrovikClientPaymentRequest): StateLabel {
  const lifecycle = lower(request.lifecycleStatus);
  const payment = lower(request.paymentStatus) || lifecycle;
  const named = requestLabels.find(
    ({ word, isOfPayment }) => word === lifecycle || (isOfPayment && word === payment),
  );
  if (named) return { label: named.label, color: named.color };
  const { totalAmount: total, paidAmount: paid, balance } = request;
  if (payment === 'paid' || (total > 0 && balance <= 0)) return { label: 'PAID', color: 'accent' };
  if (['part_paid', 'partial'].includes(payment) || (paid > 0 && balance > 0)) {
    return { label: 'PART PAID', color: 'pending' };
  }
  return { label: 'PENDING', color: 'pending' };
}

/** Tested from the top, so that "unpaid" is never green. */
const wordColors: readonly [RegExp, StateLabel['color']][] = [
  [/refunded/, 'mutedText'],
  [/unpaid|overdue|failed|void|cancelled/, 'dangerText'],
  [/part/, 'pending'],
  [/paid|settled|complete|success/, 'done'],
  [/sent|viewed/, 'ready'],
];

export const colorOfWord = (word: string): StateLabel['color'] =>
  wordColors.find(([words]) => words.test(word))?.[1] ?? 'pending';
