import type { Fields } from '@/base/fields';
import { mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { listRows } from '../mapping/rows';
import { type TransactionType, transactionColumn } from './evidence';

/** Only the server changes returns. */
const table = 'brovik_returns';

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

export const brovikReturnFromRow = (row: Fields): BrovikReturn => mapFields(brovikReturn, row);

export async function listReturnsForTransaction(
  type: TransactionType,
  id: string,
  limit = 20,
): Promise<BrovikReturn[]> {
  const where = { [transactionColumn(type)]: id };
  return (await listRows(table, { where, newest: 'updated_at', limit })).map(brovikReturnFromRow);
}

/** Those in which the person gives or gets something back. */
export async function listMyActiveBrovikReturns(
  userId: string,
  limit = 100,
): Promise<BrovikReturn[]> {
  const rows = await listRows(table, {
    either: { columns: ['seller_uid', 'buyer_uid'], is: userId },
    conditions: [['status', 'not.in', '(completed,cancelled)']],
    newest: 'updated_at',
    limit,
  });
  return rows.map(brovikReturnFromRow);
}
