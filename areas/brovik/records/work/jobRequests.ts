import { type Fields, fieldsOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import {
  fieldsEach,
  filled,
  given,
  inExtras,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
  rowOf,
  sameNames,
} from '../mapping/choices';
import { changeRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { withAvatars } from '../people/avatars';
import { askedGarmentOf } from '../showcase/askedGarment';
import { wishFields } from './wish';

/** What clients ask of businesses, with the terms that both bargain for. */
const table = 'brovik_job_requests';

const noNumber = null as number | null;

/** Of a garment of the market. The server works them out. */
const purchase = {
  requestKind: filled('.requestKind', '.requestType')
    .text()
    .change((kind) => kind.toLowerCase()),
  ...inExtras({
    ...{ marketListingId: '', marketPricingMode: '', marketApplyVat: true },
    ...{ marketGarmentAmount: 0 },
    ...{ marketDeliveryMethod: 'pickup', marketDeliveryAddress: '', marketDeliveryFee: 0 },
    ...{ marketVatPercent: 0, marketVatAmount: 0, marketVanticPercent: 0, marketVanticAmount: 0 },
    ...{ marketDgcPercent: 0, marketDgcAmount: 0, marketGrandTotal: 0 },
  }),
  marketListingSnapshot: objectIn('.marketListingSnapshot').change(
    (snapshot) => snapshot && askedGarmentOf(snapshot),
  ),
  /** The buyer's last offer was too low for the seller to hear of. */
  marketCounterDeclined: given<boolean>('.marketCounterDeclined').or(false),
  marketSoldOut: given<boolean>('.marketSoldOut').or(false),
};

/** What the business notes when it accepts. */
const acceptance = {
  /** In milliseconds. */
  acceptedAt: noNumber,
  /** Of a garment of the market. */
  ...{ acceptedOrderId: null, acceptedOrderSerialNo: null, marketAgreementId: null },
  ...{ invoiceId: null, invoiceSerialNo: null, invoiceTotal: noNumber, invoiceBalance: noNumber },
};

/** One proposal in the bargain. */
const round = {
  /** From 1. */
  version: filled<number>('version', 'proposalVersion').number(),
  proposalBy: filled('proposalBy', 'proposal_by', 'actor'),
  negotiationStatus: filled('negotiationStatus', 'negotiation_status'),
  ...fieldsEach('labourAmount fabricCost totalAmount', (name, column) =>
    given(name, column).number(),
  ),
  isDeclined: given<boolean>('isDeclined').or(false),
  createdAt: filled<number | string>('createdAt', 'proposalSentAt', 'proposal_sent_at'),
};

export type BrovikProposal = RecordOf<typeof round>;

const request = {
  id: filled('id').or(''),
  ...sameNames({
    ...{ senderUid: '', receiverUid: '', businessId: null, status: 'pending' },
    ...{ workflowStage: 'pending_review', title: 'Tailoring Job Request', description: '' },
    ...{ businessNote: '', deliveryMethod: 'pickup' },
    ...{ labourAmount: noNumber, fabricCost: noNumber, totalAmount: noNumber },
    ...{ labourWithdrawalPercent: noNumber, fabricWithdrawalPercent: noNumber },
    ...{ negotiationStatus: null, proposalVersion: 0, proposalBy: null, proposalSentAt: null },
    ...{ clientApprovedAt: null, tailorAcceptedAt: null, createdAt: null, updatedAt: null },
  }),
  ...wishFields,
  measurementUnit: wishFields.measurementUnit.storedIn(),
  ...purchase,
  ...inExtras({ jobRef: null, businessName: '', ...acceptance }),
  /** As the server knows the sender. */
  clientName: filled('.fromName').or(''),
  clientPhone: filled('.fromPhone').or(''),
  fromPhoto: filled('.fromPhoto').change(sharedPicture),
  proposalHistory: listIn('.proposalHistory').change((history) =>
    history.map((entry): BrovikProposal => ({ ...entry, ...mapFields(round, entry) })),
  ),
};

export type BrovikJobRequest = RecordOf<typeof request>;

export const brovikJobRequestFromRow = (row: Fields): BrovikJobRequest =>
  mapFields(request, row, fieldsOf(row.payload));

async function listRequests(where: Fields, limit: number): Promise<BrovikJobRequest[]> {
  const rows = await listRows(table, { where, newest: 'updated_at', limit });
  return rows.map(brovikJobRequestFromRow);
}

/** With the pictures that their clients have now. */
export const listIncomingJobRequests = async (businessUid: string, limit = 200) =>
  withAvatars(
    await listRequests({ receiver_uid: businessUid }, limit),
    ({ senderUid }) => senderUid,
    (fromPhoto) => ({ fromPhoto }),
  );

export const listSentJobRequests = (clientUid: string, limit = 200) =>
  listRequests({ sender_uid: clientUid }, limit);

/** Either side writes the whole request. The server refuses what is out of date or not their move. */
export async function upsertBrovikJobRequest(
  id: string,
  fields: Fields,
): Promise<BrovikJobRequest | null> {
  if (!id) return null;
  const row = rowOf(request, { proposalVersion: 0, ...fields, id }, 'payload');
  return brovikJobRequestFromRow(await saveRow(table, row));
}

/** `columns` are further changes, by their column. */
export async function updateJobRequestWorkflowStage(
  id: string,
  stage: string,
  columns: Fields = {},
): Promise<BrovikJobRequest | null> {
  if (!id || !stage) return null;
  const updated_at = new Date().toISOString();
  const row = await changeRow(table, { id }, { workflow_stage: stage, updated_at, ...columns });
  return row && brovikJobRequestFromRow(row);
}

/** Only for the person who asks: the other side still sees the request. */
export const deleteBrovikJobRequest = (id: string): Promise<void> => removeRow(table, { id });
