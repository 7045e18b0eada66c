/*
 * Brings a finished order from packing to leaving, and attaches packing films to orders and sales.
 * An order's `handoverStatus` goes from "prepare_handover" through "evidence_complete" to
 * "dispatched" or "pickup_handover", and each change goes through `changeOrder`. Recording and
 * uploading are left to the film functions, which share the `films` slice with this code. The link
 * between the steps is `packagingEvidenceId`: filming sets it, and the handover asks for it where
 * a film is required.
 */
import { PlainFailure } from '@/base/failure';
import { fieldsOf } from '@/base/fields';
import { changeOrder } from '../orders/changeOrder';
import { hasLeft, isReadyToLeave } from '../orders/orderFacts';
import { orderOf } from '../orders/orders';
import { policies } from '../policies/policies';
import type { TransactionType } from '../records/proof/evidence';
import type { Transaction } from '../records/proof/transactions';
import { updateMarketAgreementState } from '../records/showcase/sales';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import type { Workspace } from '../workspace/workspace.types';
import { films, forgetFilm, recordFilm, storeFilm, withFilm } from './films';

type FilmRule = 'tbOriginalPackagingVideoRequired' | 'icReceiptOpeningVideoRequired';

/** By the rules of the transaction, else by those of today. Without any, films are asked for. */
function isFilmRequired(workspace: Workspace, transaction: Transaction, rule: FilmRule): boolean {
  const { disputeReturn } = fieldsOf(transaction.policySnapshot);
  const frozen = fieldsOf(fieldsOf(disputeReturn).evidenceRequirements)[rule];
  // Only a real boolean counts as a frozen rule. A frozen false therefore beats a true in today's
  // policy, while a missing value falls through to that policy and then to true.
  if (typeof frozen === 'boolean') return frozen;
  return policies.of(workspace).disputeReturnPolicy?.evidence[rule] ?? true;
}

/** Whether the seller must film the packing before something may leave. */
export const packagingVideoRequired = (workspace: Workspace, transaction: Transaction): boolean =>
  isFilmRequired(workspace, transaction, 'tbOriginalPackagingVideoRequired');

/** Whether the policy asks the client to film the opening. Nobody can confirm a receipt without it, though. */
export const receiptVideoRequired = (workspace: Workspace, transaction: Transaction): boolean =>
  isFilmRequired(workspace, transaction, 'icReceiptOpeningVideoRequired');

type HandoverStep = 'prepare' | 'film' | 'handOver';

/** What the business can do next with a finished order. There is something until it has left. */
export function handoverSteps(order: BrovikOrder, needsFilm: boolean): HandoverStep[] {
  // No step before the order is ready, and none after it has left.
  if (!isReadyToLeave(order) || hasLeft(order)) return [];
  // Filming is no longer offered, since `recordPackagingEvidence` refuses an order that has
  // evidence.
  if (order.packagingEvidenceId) return ['handOver'];
  const isPrepared = ['prepare_handover', 'recording', 'evidence_complete'].includes(
    order.handoverStatus,
  );
  // Handing over is held back while a film is needed, because `recordHandover` would refuse it.
  // Without that need, preparing and filming are offered but can be skipped.
  if (!isPrepared) return needsFilm ? ['prepare'] : ['prepare', 'handOver'];
  return needsFilm ? ['film'] : ['film', 'handOver'];
}

export async function prepareHandover(workspace: Workspace, order: BrovikOrder): Promise<void> {
  if (order.status !== 'ready') {
    workspaceAlert(
      workspace,
      'info',
      'Prepare Handover',
      'Mark this Existing Job Ready before preparing handover.',
    );
    return;
  }
  await changeOrder(
    workspace,
    order,
    { handoverStatus: 'prepare_handover' },
    { type: 'prepare_handover', title: 'Prepare handover started' },
  );
}

/**
 * Kept films and stored ids are found again by this key, even after a restart, such as
 * "packaging:order:BM-1". With another format, films already kept would no longer be found.
 */
export const packagingKey = (type: TransactionType, id: string): string =>
  `packaging:${type}:${id}`;

const permissionNeeded = 'Camera permission is required to record packaging evidence.';

/**
 * Films the packing and adds the film to the order or sale. `isRetry`: goes on with the film that was
 * taken before. Returns whether it has worked.
 */
export async function recordPackagingEvidence(
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
  isRetry = false,
): Promise<boolean> {
  // Checked before the camera opens, so that nobody films something that can't be attached.
  if (transaction.packagingEvidenceId) {
    workspaceAlert(
      workspace,
      'info',
      'Packaging Evidence',
      'Packaging evidence has already been submitted for this transaction. Submitted evidence is immutable and cannot be silently replaced.',
    );
    return false;
  }
  const { id } = transaction;
  const key = packagingKey(type, id);
  const failure = {
    title: 'Packaging Evidence',
    usual: 'Unable to store packaging evidence.',
    hint: ' What you have filmed stays on this phone.',
  };
  // Gives true once attached, false if there is no film to go on with, and null if a step failed
  // or another film is under way. `withFilm` has already raised the alert for null.
  const isAdded = await withFilm(workspace, key, failure, async () => {
    // If an earlier try stored the film but failed to attach it, the retry takes the remembered id
    // and goes straight to attaching. A new recording ignores that id, or the old film would be
    // attached instead.
    let evidenceId = isRetry ? films.of(workspace).stored[key] : undefined;
    if (!evidenceId) {
      const film = await recordFilm(workspace, key, { isRetry, permissionNeeded });
      if (!film) return false;
      const metadata = { orderReference: 'serialNo' in transaction ? transaction.serialNo : null };
      const evidenceType = 'tb_original_packaging_video';
      const proof = { type, transaction, evidenceType, metadata } as const;
      evidenceId = (await storeFilm(workspace, key, film, proof)).id;
    }
    if (type === 'market') {
      await updateMarketAgreementState(id, { packagingEvidenceId: evidenceId });
    } else await addToOrder(workspace, id, evidenceId);
    // Must come after attaching: it deletes the file and the stored id, which a retry would need
    // if attaching failed.
    forgetFilm(workspace, key);
    return true;
  });
  if (!isAdded) return false;
  // `forgetFilm` leaves the statuses alone, so the last upload message would stay without this.
  films.change(workspace, ({ statuses }) => ({
    statuses: { ...statuses, [key]: 'Packaging evidence complete' },
  }));
  workspaceAlert(
    workspace,
    'success',
    'Packaging Evidence Complete',
    'The packaging video was stored as immutable governed evidence.',
  );
  // Not awaited: the film is attached already, and the result doesn't depend on the refresh.
  if (type === 'market') void workspace.refresh();
  return true;
}

/**
 * Throws instead of returning false, so that `withFilm` reports a failure and the film isn't
 * forgotten.
 */
async function addToOrder(workspace: Workspace, id: string, evidenceId: string): Promise<void> {
  // It may have changed while the film was uploaded.
  const order = orderOf(workspace, id);
  const isChanged =
    order &&
    (await changeOrder(
      workspace,
      order,
      { packagingEvidenceId: evidenceId, handoverStatus: 'evidence_complete' },
      {
        type: 'packaging_evidence_complete',
        title: 'Packaging video evidence stored',
        details: { evidenceId },
      },
    ));
  // Covers both an order that the workspace doesn't have and a change that didn't go through. The
  // evidence id stays remembered for a retry.
  if (!isChanged) {
    throw new PlainFailure('Evidence was stored, but the Job handover state could not be updated.');
  }
}

/** Records that the order has left, with somebody who delivers it or with the client. */
export async function recordHandover(
  workspace: Workspace,
  order: BrovikOrder,
  mode: 'dispatch' | 'pickup' = 'dispatch',
): Promise<void> {
  const { packagingEvidenceId } = order;
  if (packagingVideoRequired(workspace, order) && !packagingEvidenceId) {
    workspaceAlert(
      workspace,
      'info',
      'Packaging Evidence Required',
      'Record and upload the mandatory packaging video before dispatch or pickup handover.',
    );
    return;
  }
  // Serves as the new status and as the type of the recorded event, so the two can't differ.
  const handoverStatus = mode === 'pickup' ? 'pickup_handover' : 'dispatched';
  // The time is set for a pickup as well as for a dispatch, and comes from this device's clock.
  await changeOrder(
    workspace,
    order,
    { handoverStatus, dispatchHandoverAt: Date.now() },
    {
      type: handoverStatus,
      title: mode === 'pickup' ? 'Pickup handover recorded' : 'Dispatch handover recorded',
      details: { packagingEvidenceId },
    },
  );
}
