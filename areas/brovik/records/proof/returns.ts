/*
 * Lists a person's open returns and asks the server for each step of a return: attaching a film,
 * dispatching, inspecting and deciding on the garment. Reading goes straight to the table, while
 * changes go through procedures. Attaching and dispatching give back the changed return in the
 * same form as the list; the inspection and the decision give back the procedure's own answer.
 */
import type { Fields } from '@/base/fields';
import {
  attachEvidenceToReturn,
  decideReturnedGarment,
  dispatchReturnProcedure,
  submitInspection,
} from '@/contract/tailoringProof';
import { runProcedure } from '@/server/runProcedure';
import { mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { listRows } from '../mapping/rows';
import { type TransactionType } from './evidence';

/** Only the server changes returns. */
const table = 'brovik_returns';

/**
 * The record starts from these defaults: texts are '', amounts and counts 0, and times and
 * evidence ids null, so a step that hasn't happened shows as null and not as an empty date.
 */
const brovikReturn = sameNames({
  id: '',
  customerCareTicketId: '',
  transactionType: 'order' as TransactionType,
  orderId: '',
  marketAgreementId: '',
  sellerUid: '',
  buyerUid: '',
  status: '',
  resolutionType: '',
  returnType: '',
  reason: '',
  requestedOutcome: '',
  approvedOutcome: '',
  responsibleDeliveryPayer: '',
  returnDeliveryMethod: '',
  pickupAddress: '',
  destinationAddress: '',
  courierName: '',
  trackingReference: '',
  deliveryFee: 0,
  approvedAt: null,
  approvedByAuthority: '',
  icReturnPackagingEvidenceId: null,
  tbReturnOpeningEvidenceId: null,
  returnHandoverAt: null,
  tbReceivedAt: null,
  inspectionStartedAt: null,
  inspectionCompletedAt: null,
  handoverDeadlineAt: null,
  transitDeadlineAt: null,
  inspectionDeadlineAt: null,
  inspectionDecision: '',
  inspectionReason: '',
  correctionCycle: 0,
  correctionStatus: '',
  replacementStatus: '',
  inventoryAction: '',
  inventoryActionAt: null,
  completedAt: null,
  financialActionId: null,
  policyVersion: 0,
  policySnapshot: {} as Fields,
  metadata: {} as Fields,
  createdAt: null,
  updatedAt: null,
});

export type BrovikReturn = RecordOf<typeof brovikReturn>;

const brovikReturnFromRow = (row: Fields): BrovikReturn => mapFields(brovikReturn, row);

/** The open returns of what the person has bought or sold. */
export async function listMyActiveBrovikReturns(
  userId: string,
  limit = 100,
): Promise<BrovikReturn[]> {
  // The person may be seller or buyer. Open is defined by exclusion: whatever status is neither
  // completed nor cancelled is listed, so a new status shows up here without a change. The one
  // with the latest update comes first.
  const rows = await listRows(table, {
    either: { columns: ['seller_uid', 'buyer_uid'], is: userId },
    conditions: [['status', 'not.in', '(completed,cancelled)']],
    newest: 'updated_at',
    limit,
  });
  return rows.map(brovikReturnFromRow);
}

/**
 * Null passes through and isn't mapped, since mapping it would need a row and would yield a return
 * made of defaults.
 */
const changedReturn = (row: Fields | null) => row && brovikReturnFromRow(row);

/**
 * Says which of the two films of a return is being attached. The names match two of the evidence
 * types without their "_video" ending.
 */
export type ReturnStage = 'ic_return_packaging' | 'tb_return_opening';

/**
 * The evidence has to be stored before, because only its id is sent.
 */
export const attachReturnEvidence = async (id: string, evidenceId: string, stage: ReturnStage) =>
  changedReturn(
    await runProcedure(attachEvidenceToReturn, {
      p_return_id: id,
      p_evidence_id: evidenceId,
      p_stage: stage,
    }),
  );

export const dispatchApprovedReturn = async (id: string) =>
  changedReturn(await runProcedure(dispatchReturnProcedure, { p_return_id: id }));

/**
 * All parts are optional. An empty object is sent as a correct item with the three flags false, no
 * media, '' for both conditions and the decision, and null for notes and the reason.
 */
export interface BrovikReturnInspectionInput {
  packagingCondition?: string;
  itemCondition?: string;
  /**
   * Only an explicit false says that the wrong item came back; undefined is sent as true.
   */
  correctItemReturned?: boolean;
  /**
   * This and the next two work the other way round: only an explicit true is sent as true.
   */
  appearsAltered?: boolean;
  appearsUsed?: boolean;
  postDeliveryDamage?: boolean;
  /** Of films and pictures of the inspection. */
  mediaEvidenceIds?: readonly string[];
  notes?: string;
  /**
   * If missing, it goes as '' and not as null, unlike notes and rejectionReason, for which an
   * empty text also becomes null.
   */
  decision?: string;
  rejectionReason?: string;
}

/** What was not said of the item is taken as right with it. */
export const submitReturnInspection = (id: string, found: BrovikReturnInspectionInput) =>
  runProcedure(submitInspection, {
    p_return_id: id,
    p_packaging_condition: found.packagingCondition ?? '',
    p_item_condition: found.itemCondition ?? '',
    p_correct_item: found.correctItemReturned !== false,
    p_appears_altered: found.appearsAltered === true,
    p_appears_used: found.appearsUsed === true,
    p_post_delivery_damage: found.postDeliveryDamage === true,
    p_media_evidence_ids: Array.isArray(found.mediaEvidenceIds) ? found.mediaEvidenceIds : [],
    p_notes: found.notes || null,
    p_decision: found.decision ?? '',
    p_rejection_reason: found.rejectionReason || null,
  });

/**
 * The action goes to the server as it is; its values aren't checked or listed here.
 */
export const marketReturnInventoryAction = (id: string, action: string) =>
  runProcedure(decideReturnedGarment, { p_return_id: id, p_action: action });
