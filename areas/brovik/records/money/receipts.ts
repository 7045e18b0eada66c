import {
  listBrovikBusinessReceipts,
  listWalletReceipts,
  type WalletReceipt,
} from '@/areas/wallet/receipts';
import { type Fields, fieldsOf } from '@/base/fields';
import { TAILORING_API } from '@/config/tailoring';
import { filled } from '../mapping/choices';
import { listRows } from '../mapping/rows';

const table = 'cofra_payment_receipts';

/** The API service names payments that nobody has certified. They are shown, but count in no total. */
export const isUnverifiedBmReceipt = ({ receiptVerification, status }: WalletReceipt): boolean =>
  receiptVerification === 'participant_linked_unverified' || status === 'unverified';

/** In naira, for totals of what the business got. A refund is below 0. */
export const collectedIn = (receipt: WalletReceipt): number =>
  isUnverifiedBmReceipt(receipt) ? 0 : receipt.amount;

const paid = filled('amount', 'paidAmount', 'paymentAmount', 'total').number();

async function listUnverified(where: Fields, limit: number): Promise<WalletReceipt[]> {
  const rows = await listRows(table, { where, newest: 'created_at', limit });
  return rows.map(({ metadata }) => {
    const record = fieldsOf(metadata) as WalletReceipt;
    const amount = paid.find(record, {});
    return { ...record, amount, paidAmount: amount, totalAmount: amount };
  });
}

/** Of what clients have paid the business, newest first. */
export const listBusinessReceipts = (tailorUid: string, limit = 200): Promise<WalletReceipt[]> =>
  TAILORING_API.BM_RECEIPT_API_ENABLED
    ? listUnverified({ 'metadata->>tailorUid': tailorUid }, limit)
    : listBrovikBusinessReceipts(tailorUid, limit);

/** Of what the person has paid, newest first. */
export const listClientReceipts = (clientUid: string, limit = 50): Promise<WalletReceipt[]> =>
  TAILORING_API.BM_RECEIPT_API_ENABLED
    ? listUnverified({ uid: clientUid, 'metadata->>sourceModule': 'brovik_manager' }, limit)
    : listWalletReceipts(clientUid, limit);
