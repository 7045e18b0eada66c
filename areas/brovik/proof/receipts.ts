/*
 * Takes a client through a receipt: opening its panel, filming the opening of the parcel,
 * uploading the film and confirming. The steps share one key per transaction, under which the film
 * code holds the stored evidence id and the status text. Confirming does not rely on the recording
 * step having run just before, because it looks the evidence up again, first in memory and then on
 * the server. After a confirmation the film is forgotten, the transaction's eligibility is
 * refreshed and the client is told.
 */
import { PlainFailure } from '@/base/failure';
import { withSecondTry } from '@/server/secondTry';
import { clientOrders, visitClientOrders } from '../orders/clientOrders';
import {
  confirmMarketReceiptWithEvidence,
  confirmOrderReceiptWithEvidence,
  getTransactionEvidenceByType,
  type TransactionType,
} from '../records/proof/evidence';
import { partiesOf, summaryOf, type Transaction } from '../records/proof/transactions';
import { workspaceAlert } from '../workspace/alerts';
import { slice } from '../workspace/slices';
import { sendBrovikPush } from '../workspace/telling/pushes';
import type { Workspace } from '../workspace/workspace.types';
import { refreshTransactionEligibility } from './eligibility';
import {
  films,
  forgetFilm,
  recordFilm,
  rememberStored,
  storeFilm,
  tellFilmStatus,
  withFilm,
} from './films';

/** The transactions that the client has begun to receive. */
export const receipts = slice('receipts', () => ({
  receiptPanelOpen: {} as Readonly<Record<string, true>>,
}));

/**
 * The type is part of the key, so an order and a sale with the same id stay apart: 'order' and
 * 'a1' give 'receipt:order:a1'.
 */
export const receiptKey = (type: TransactionType, id: string): string => `receipt:${type}:${id}`;

const evidenceType = 'ic_receipt_opening_video';

/** The client's own film of opening it, also one from another phone. */
async function findOpeningFilm(
  workspace: Workspace,
  type: TransactionType,
  { id }: Transaction,
): Promise<string> {
  const key = receiptKey(type, id);
  const known = films.of(workspace).stored[key];
  // An id that is already known saves the request to the server.
  if (known) return known;
  const found = await getTransactionEvidenceByType(type, id, evidenceType);
  // Evidence made by someone else counts as none. The same test covers a lookup that found
  // nothing, because undefined is not the person's id.
  if (found?.createdByUid !== workspace.me) return '';
  // Remembered under the receipt key, so the next step finds it without asking again.
  rememberStored(workspace, key, found.id);
  return found.id;
}

/** The client took it over the counter, before they were on Orvanta. Nobody films that afterwards. */
export const wasHandedOver = (transaction: Transaction): boolean =>
  'status' in transaction && transaction.status === 'delivered' && !transaction.receiptConfirmedAt;

/** Opens the steps of the receipt, and goes on with a film that was stored before. */
export async function recoverReceiptEvidence(
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
): Promise<void> {
  const key = receiptKey(type, transaction.id);
  receipts.change(workspace, ({ receiptPanelOpen }) => ({
    receiptPanelOpen: { ...receiptPanelOpen, [key]: true },
  }));
  // The panel is already open by now, so a confirmed receipt can still be looked at, but no film
  // is searched for it.
  if (transaction.receiptConfirmedAt) return;
  try {
    if (await findOpeningFilm(workspace, type, transaction)) {
      const status = 'Opening video already stored · Confirm Receipt to continue';
      tellFilmStatus(workspace, key, status);
    }
  } catch (error) {
    // A warning is enough here, since recording and confirming both search for the film again.
    console.warn('[BrovikManagerNative] receipt evidence recovery failed', error);
  }
}

const failure = {
  title: 'Receipt Evidence',
  usual: 'Unable to complete receipt evidence.',
  hint: ' The captured video is retained locally for retry where possible; receipt has not been confirmed.',
};

const permissionNeeded = 'Camera permission is required to record opening/receipt evidence.';

export async function recordReceiptEvidence(
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
  isRetry = false,
): Promise<void> {
  const key = receiptKey(type, transaction.id);
  if (transaction.receiptConfirmedAt) {
    const message = 'This receipt timestamp is already locked.';
    workspaceAlert(workspace, 'info', 'Receipt Already Confirmed', message);
    return;
  }
  // The callback gives true when a film is on the server, whether found or just uploaded, and
  // false when recording gave none. The texts below appear only for true.
  const isStored = await withFilm(workspace, key, failure, async () => {
    // A parcel can only be opened once. Another phone may have filmed it.
    if (await findOpeningFilm(workspace, type, transaction).catch(() => '')) return true;
    // Also reached when the lookup failed, because its error is turned into an empty id. A failing
    // search therefore does not keep the client from filming.
    const film = await recordFilm(workspace, key, { isRetry, permissionNeeded });
    if (!film) return false;
    // The result isn't needed here: confirmReceipt gets the evidence id through findOpeningFilm.
    await storeFilm(workspace, key, film, {
      type,
      transaction,
      evidenceType,
      prefix: 'receipt-',
      metadata: {
        stage: 'original_receipt',
        transactionReference: summaryOf(transaction).reference,
      },
    });
    return true;
  });
  if (!isStored) return;
  tellFilmStatus(workspace, key, 'Opening video uploaded · Confirm Receipt to lock delivery');
  workspaceAlert(
    workspace,
    'success',
    'Opening Evidence Uploaded',
    'The opening/receipt video is now stored as governed evidence. Review the transaction and tap Confirm Receipt to lock the receipt timestamp.',
  );
}

export const retryReceiptEvidence = (
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
): Promise<void> => recordReceiptEvidence(workspace, type, transaction, true);

/** Says that it has arrived. With that, the server pays the business. */
export async function confirmReceipt(
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
): Promise<boolean> {
  const { id } = transaction;
  const key = receiptKey(type, id);
  const problem = { title: 'Confirm Receipt', usual: 'Unable to confirm receipt.' };
  const isDone = await withFilm(workspace, key, problem, async () => {
    // An order with status 'delivered' and no receiptConfirmedAt needs no film and is confirmed
    // with an empty evidence id. Anything else must have a film by this client, or the
    // confirmation stops before it reaches the server.
    const needsFilm = !wasHandedOver(transaction);
    const evidenceId = needsFilm ? await findOpeningFilm(workspace, type, transaction) : '';
    if (needsFilm && !evidenceId) {
      throw new PlainFailure(
        'Record and upload the opening/receipt video before confirming receipt.',
      );
    }
    tellFilmStatus(workspace, key, 'Confirming governed receipt…');
    if (type === 'order') {
      const confirm = () => confirmOrderReceiptWithEvidence(id, evidenceId);
      // The server's answer for an order is written into the client's list at once. A sale has no
      // such step and relies on the workspace refresh further down.
      showReceived(workspace, id, await withSecondTry(confirm));
    } else {
      await withSecondTry(() => confirmMarketReceiptWithEvidence(id, evidenceId));
    }
    // Comes after the server call, so a failed confirmation leaves the film's state for the next
    // try.
    forgetFilm(workspace, key);
    return true;
  });
  if (!isDone) return false;
  // Nobody waits for these. Lists say themselves if they can't load.
  if (type === 'order') {
    visitClientOrders(workspace);
  } else {
    void workspace.refresh();
    void sendBrovikPush(partiesOf(type, transaction).sellerUid, 'brovik-market-fulfilment', id);
  }
  // This one is awaited, so the refresh has ended before the alert speaks of the eligibility
  // period.
  await refreshTransactionEligibility(workspace, type, id);
  tellFilmStatus(workspace, key, '');
  workspaceAlert(
    workspace,
    'success',
    'Receipt Confirmed',
    'The receipt timestamp is now locked and the applicable return/dispute eligibility period has begun under the frozen policy.',
  );
  return true;
}

/**
 * Changes the one order in the client's list without waiting for a reload. If the server gave no
 * receipt, the evidence id becomes empty and the phone's present time stands in for the
 * confirmation time until newer data replaces it.
 */
function showReceived(
  workspace: Workspace,
  id: string,
  receipt: Record<string, unknown> | null,
): void {
  const { receiptEvidenceId, receiptConfirmedAt } = receipt ?? {};
  const received = {
    status: 'delivered',
    deliveryConfirmed: true,
    receiptEvidenceId: String(receiptEvidenceId ?? ''),
    receiptConfirmedAt: String(receiptConfirmedAt ?? new Date().toISOString()),
  };
  clientOrders.change(workspace, (now) => ({
    clientOrders: now.clientOrders.map((order) =>
      order.id === id ? { ...order, ...received } : order,
    ),
  }));
}
