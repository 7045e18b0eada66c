/*
 * Reads wallet receipts from the database and flattens each row into one WalletReceipt. Both list
 * functions extend the same newest-first query with their own filter, one by the payer's uid and
 * one by the business's id inside the metadata, and then pass the rows through toReceipt. A failed
 * query rejects, so callers have to handle the error.
 */
import { type Fields, fieldsOf, firstText, numberOf, textOf } from '@/base/fields';
import { supabase } from '@/server/client';

/** What was paid in the wallet. Amounts are in naira. */
export interface WalletReceipt extends Fields {
  id: string;
  receiptNo: string;
  reference: string;
  invoiceNo: string;
  officialInvoiceId: string;
  amount: number;
  paidAmount: number;
  totalAmount: number;
  currency: string;
  provider: string;
  status: string;
  createdAt: string;
  paidAt: string;
  creditedAt: string;
  clientUid: string;
  tailorUid: string;
  businessName: string;
  piId: string;
  piNo: string;
  sourceModule: string;
}

/**
 * The order of the spreads matters: a column wins over a metadata key of the same name, and the
 * named fields below win over both. The receipt number falls back from the metadata to the row's
 * reference, then to its id.
 */
function toReceipt(row: Fields): WalletReceipt {
  const metadata = fieldsOf(row.metadata);
  const amount = numberOf(row.amount);
  return {
    ...metadata,
    ...row,
    id: textOf(row.id),
    receiptNo: firstText(metadata, 'receiptNo') || firstText(row, 'reference', 'id'),
    reference: textOf(row.reference),
    invoiceNo: textOf(metadata.invoiceNo),
    officialInvoiceId: textOf(metadata.officialInvoiceId),
    amount,
    paidAmount: amount,
    totalAmount: amount,
    currency: textOf(row.currency),
    provider: textOf(row.provider),
    status: textOf(row.status),
    createdAt: textOf(row.created_at),
    paidAt: textOf(row.paid_at),
    creditedAt: textOf(row.credited_at),
    clientUid: textOf(metadata.clientUid),
    tailorUid: textOf(metadata.tailorUid),
    businessName: textOf(metadata.businessName) || 'Brovik Manager Business',
    piId: textOf(metadata.piId),
    piNo: textOf(metadata.piNo),
    sourceModule: textOf(metadata.sourceModule) || 'cofra',
  };
}

/**
 * Nothing is sent until the query is awaited, so a filter added after the limit still applies
 * first: the limit counts matching rows only.
 */
const newestReceipts = (limit: number) =>
  supabase
    .from('cofra_payment_receipts')
    .select()
    .order('created_at', { ascending: false })
    .limit(limit);

/** Of what the person has paid, newest first. */
export async function listWalletReceipts(userId: string, limit = 25): Promise<WalletReceipt[]> {
  // Without an id there is nothing to match, so no query is sent.
  if (!userId) return [];
  const { data } = await newestReceipts(limit).eq('uid', userId).throwOnError();
  return data.map(toReceipt);
}

/** Of what clients have paid the business, newest first. */
export async function listBrovikBusinessReceipts(
  tailorUid: string,
  limit = 200,
): Promise<WalletReceipt[]> {
  if (!tailorUid) return [];
  const { data } = await newestReceipts(limit).eq('metadata->>tailorUid', tailorUid).throwOnError();
  return data.map(toReceipt);
}
