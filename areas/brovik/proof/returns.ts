/*
 * Follows a return from packing to the decision about stock, for the person who sends it back and
 * for the business. Filmed steps go through the shared film helpers under a key per return and
 * stage, and a packing or opening film is then attached to the return on the server. The
 * inspection is written in a local form, which collects the ids of its evidence and is removed
 * once submitted. Most steps that change a return on the server load the active returns again, so
 * the screens follow the server's state instead of guessing the next one.
 */
import { formatMoment } from '@/base/dates';
import { PlainFailure } from '@/base/failure';
import { timeOf } from '@/base/fields';
import { inWords } from '@/base/inWords';
import { clientOrders } from '../orders/clientOrders';
import { completeOrder, orderOf } from '../orders/orders';
import type { TransactionType } from '../records/proof/evidence';
import {
  attachReturnEvidence,
  type BrovikReturn,
  type BrovikReturnInspectionInput,
  dispatchApprovedReturn,
  listMyActiveBrovikReturns,
  marketReturnInventoryAction,
  type ReturnStage,
  submitReturnInspection,
} from '../records/proof/returns';
import type { Transaction } from '../records/proof/transactions';
import { brovikMarketAgreementFromRow } from '../records/showcase/market';
import { attempt } from '../requests/moves';
import { workspaceAlert } from '../workspace/alerts';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { films, forgetFilm, recordFilm, storeFilm, tellFilmStatus, withFilm } from './films';

/**
 * Every field is required, so a form can be sent as it is and an edit needs to name only what
 * changes.
 */
type InspectionForm = Required<BrovikReturnInspectionInput>;

/**
 * The form starts as an acceptance of the correct, unharmed item. The two conditions start blank
 * and must be filled in before it can be submitted. This object is shared by all returns without a
 * form, so it must be copied and not changed.
 */
const emptyForm: InspectionForm = {
  packagingCondition: '',
  itemCondition: '',
  correctItemReturned: true,
  appearsAltered: false,
  appearsUsed: false,
  postDeliveryDamage: false,
  notes: '',
  decision: 'accept_return',
  rejectionReason: '',
  mediaEvidenceIds: [],
};

/** What the person gives back or gets back, and the inspection of each that is being written. */
export const returns = slice(
  'returns',
  () => ({
    activeReturns: [] as BrovikReturn[],
    inspectionForms: {} as Readonly<Record<string, InspectionForm>>,
  }),
  ['inspectionForms'],
);

/**
 * Loading and storing stand apart from the loader so that a reload after an action does the same
 * as the regular one.
 */
const load = ({ me }: Workspace) => listMyActiveBrovikReturns(me);
const take = (workspace: Workspace, activeReturns: BrovikReturn[]) =>
  returns.change(workspace, { activeReturns });

export const returnsLoader = loader({
  what: 'returns',
  inputs: (workspace) => [frame.of(workspace).activeTab],
  load,
  take,
  every: 20_000,
});

/** Never fails: what was loaded before stays. */
const reloadActiveReturns = (workspace: Workspace): Promise<void> =>
  load(workspace).then(
    (loaded) => take(workspace, loaded),
    (error) => console.warn('[BrovikManagerNative] returns load failed', error),
  );

/**
 * An order is matched by orderId and a sale by marketAgreementId. The type is compared as well, so
 * an equal id of the other kind doesn't match. The first match is taken.
 */
export const findActiveReturn = (
  active: readonly BrovikReturn[],
  type: TransactionType,
  id: string,
): BrovikReturn | undefined =>
  active.find(
    (each) =>
      each.transactionType === type &&
      (type === 'order' ? each.orderId : each.marketAgreementId) === id,
  );

/**
 * The stage keeps the two films of one return apart: 'r1' gives 'return:r1:ic_return_packaging'
 * for the packing and 'return:r1:tb_return_opening' for the opening.
 */
export const returnKey = (id: string, stage: ReturnStage): string => `return:${id}:${stage}`;
export const inspectionKey = (id: string): string => `inspection:${id}`;

/** What is given back. For a sale, or an order that hasn't loaded, it holds only what the return says. */
function transactionOf(workspace: Workspace, returned: BrovikReturn): Transaction {
  const { transactionType, orderId: id, marketAgreementId, sellerUid, buyerUid } = returned;
  // Sales are not looked up. The agreement is built from the return's own ids, which name the
  // seller and the buyer.
  if (transactionType === 'market') {
    const sides = { seller_uid: sellerUid, buyer_uid: buyerUid };
    return brovikMarketAgreementFromRow({ id: marketAgreementId, ...sides });
  }
  // Looks among the workspace's orders, then in the client's list. If neither has it, an order is
  // filled up from the id and the two sides, so the film can still be stored.
  return (
    orderOf(workspace, id) ??
    clientOrders.of(workspace).clientOrders.find((each) => each.id === id) ??
    completeOrder({ id, businessUid: sellerUid, clientUid: buyerUid })
  );
}

/**
 * Typed by stage, so a new stage doesn't compile until it has a text here.
 */
const doneTexts: Record<ReturnStage, string> = {
  ic_return_packaging:
    'The return-packaging video is locked as evidence. You can now hand over/dispatch the return.',
  tb_return_opening: 'The return-opening video is locked. The return has moved to inspection.',
};

/** Films the packing or opening of a return, or goes on with the film that was taken before. */
export async function recordReturnEvidence(
  workspace: Workspace,
  returned: BrovikReturn,
  stage: ReturnStage = 'ic_return_packaging',
  isRetry = false,
): Promise<void> {
  const { id, transactionType: type, policyVersion } = returned;
  const key = returnKey(id, stage);
  const failure = { title: 'Return Evidence', usual: 'Unable to store return evidence.' };
  const isDone = await withFilm(workspace, key, failure, async () => {
    // On a retry, evidence that is already stored is used again, and filming and uploading are
    // skipped. That helps when the upload worked but attaching it failed. A first try ignores such
    // an id and records.
    let evidenceId = isRetry ? films.of(workspace).stored[key] : undefined;
    if (!evidenceId) {
      const film = await recordFilm(workspace, key, {
        isRetry,
        permissionNeeded: 'Camera permission is required for governed return evidence.',
      });
      if (!film) return false;
      const stored = await storeFilm(workspace, key, film, {
        type,
        transaction: transactionOf(workspace, returned),
        evidenceType: `${stage}_video`,
        prefix: `return-${id}-${stage}-`,
        returnId: id,
        policyVersion,
        metadata: { returnId: id, stage },
      });
      evidenceId = stored.id;
    }
    // The film is forgotten only after it is attached. If attaching throws, the state under the
    // key remains for the retry.
    await attachReturnEvidence(id, evidenceId, stage);
    forgetFilm(workspace, key);
    return true;
  });
  if (!isDone) return;
  // Loads the new stage before the success is announced. A failed reload is only logged, so it
  // can't make finished evidence look failed.
  await reloadActiveReturns(workspace);
  tellFilmStatus(workspace, key, 'Evidence complete');
  workspaceAlert(workspace, 'success', 'Return Evidence Complete', doneTexts[stage]);
}

export const retryReturnEvidence = (
  workspace: Workspace,
  returned: BrovikReturn,
  stage: ReturnStage = 'ic_return_packaging',
): Promise<void> => recordReturnEvidence(workspace, returned, stage, true);

/**
 * Since reloadActiveReturns swallows its own errors, a list that can't be loaded is not reported
 * as a failed dispatch.
 */
export const dispatchReturn = (workspace: Workspace, { id }: BrovikReturn): Promise<boolean> =>
  attempt(workspace, ['Return Dispatch', 'Unable to dispatch return.'], async () => {
    await dispatchApprovedReturn(id);
    await reloadActiveReturns(workspace);
    workspaceAlert(
      workspace,
      'success',
      'Return Dispatched',
      'The governed return handover has been recorded.',
    );
  });

/**
 * Reading gives the shared empty form until the first edit, so merely looking at a return stores
 * nothing.
 */
export const inspectionFormOf = (
  forms: Readonly<Record<string, InspectionForm>>,
  id: string,
): InspectionForm => forms[id] ?? emptyForm;

/**
 * Lays the changes over the present form, or over the empty one. A first edit of { notes: 'torn' }
 * stores a full form in which only the notes differ from the starting values.
 */
export const editInspection = (
  workspace: Workspace,
  id: string,
  changes: Partial<InspectionForm>,
): void =>
  returns.change(workspace, ({ inspectionForms }) => ({
    inspectionForms: {
      ...inspectionForms,
      [id]: { ...inspectionFormOf(inspectionForms, id), ...changes },
    },
  }));

/** Adds a picture or a film of what came back to the inspection. */
export async function recordInspectionEvidence(
  workspace: Workspace,
  returned: BrovikReturn,
  isRetry = false,
): Promise<void> {
  const { id, transactionType: type, policyVersion } = returned;
  const key = inspectionKey(id);
  const failure = { title: 'Inspection Evidence', usual: 'Unable to save inspection evidence.' };
  const evidence = await withFilm(workspace, key, failure, async () => {
    const film = await recordFilm(workspace, key, {
      isRetry,
      permissionNeeded: 'Camera permission is required for inspection evidence.',
      orPhoto: true,
    });
    if (!film) return null;
    return storeFilm(workspace, key, film, {
      type,
      transaction: transactionOf(workspace, returned),
      evidenceType: 'inspection_evidence',
      prefix: `inspection-${id}-`,
      returnId: id,
      policyVersion,
      metadata: { returnId: id, stage: 'inspection' },
      takenIn: { source: 'orvanta_in_app_camera', screen: 'brovik_return_inspection' },
    });
  });
  // Null means that no film or picture was taken, and the form stays as it was.
  if (!evidence) return;
  forgetFilm(workspace, key);
  // The form is read after the upload and not before, so what was typed meanwhile is kept. The new
  // id goes to the end: ['a'] becomes ['a', 'b'].
  const { mediaEvidenceIds } = inspectionFormOf(returns.of(workspace).inspectionForms, id);
  editInspection(workspace, id, { mediaEvidenceIds: [...mediaEvidenceIds, evidence.id] });
  tellFilmStatus(workspace, key, 'Inspection evidence saved');
}

/** What was typed stays until the server has it. */
export async function submitInspectionForm(
  workspace: Workspace,
  { id }: BrovikReturn,
): Promise<void> {
  const form = inspectionFormOf(returns.of(workspace).inspectionForms, id);
  // Blanks alone don't count as an answer. Trimming serves only this check, and the form is sent
  // as it was typed.
  if (!form.packagingCondition.trim() || !form.itemCondition.trim()) {
    throw new PlainFailure('Packaging condition and item condition are required.');
  }
  // The reason is asked for only with 'reject_return', so an acceptance may leave it empty.
  if (form.decision === 'reject_return' && !form.rejectionReason.trim()) {
    throw new PlainFailure('A reason is required to reject a return.');
  }
  await submitReturnInspection(id, form);
  // Takes this return's form out and keeps the others. It runs after the server call, so an error
  // there leaves the form as it was.
  returns.change(workspace, ({ inspectionForms: { [id]: _sent, ...others } }) => ({
    inspectionForms: others,
  }));
  await reloadActiveReturns(workspace);
  const message = 'Inspection result recorded in the governed case.';
  workspaceAlert(workspace, 'success', 'Return Inspection', message);
}

/** Says whether a garment that came back can be sold again. */
export const applyReturnedInventoryDecision = (
  workspace: Workspace,
  { id }: BrovikReturn,
  action = 'keep_unavailable',
): Promise<boolean> =>
  attempt(workspace, ['Returned Inventory', 'Unable to update returned inventory.'], async () => {
    // If the caller names no action, 'keep_unavailable' is sent, so a garment is not offered again
    // by default.
    await marketReturnInventoryAction(id, action);
    void workspace.refresh();
    const message = 'Inventory decision recorded after inspection.';
    workspaceAlert(workspace, 'success', 'Returned Inventory', message);
  });

/** Until when the next step should be done. Nothing ends by itself. */
export function deadlineOf(returned: BrovikReturn): string {
  const { returnHandoverAt, tbReceivedAt, inspectionCompletedAt } = returned;
  // Picks the first step that isn't done. With returnHandoverAt set and tbReceivedAt missing, the
  // text is 'Should arrive by' and the transit deadline. Once the inspection is complete, or if
  // the step has no deadline, the result is an empty string.
  const [what, moment] = !returnHandoverAt
    ? ['To be handed over', returned.handoverDeadlineAt]
    : !tbReceivedAt
      ? ['Should arrive', returned.transitDeadlineAt]
      : ['To be inspected', inspectionCompletedAt ? null : returned.inspectionDeadlineAt];
  return moment ? `${what} by ${formatMoment(timeOf(moment))}` : '';
}

/** "return evidence complete" */
export const statusOfReturn = ({ status }: BrovikReturn): string => inWords(status || 'approved');
