import { type Fields, fieldsOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import {
  anyIn,
  columnsEach,
  fieldsEach,
  filled,
  given,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
  timeIn,
} from '../mapping/choices';
import { changeRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { withAvatars } from '../people/avatars';
import { askedGarmentOf } from '../showcase/askedGarment';
import { wishColumns, wishFields } from './wish';

/** What clients ask of businesses, with the terms that both bargain for. */
const table = 'brovik_job_requests';

const columnFirst = (name: string, column: string) => filled(column, `.${name}`, `.${column}`);
const words = (name: string, column: string) => filled(column, `.${name}`).or('');
const amount = (name: string, column: string) =>
  given<number>(column, `.${name}`, `.${column}`).change((found) =>
    found === null ? null : Number(found),
  );

const inCopy = (name: string) => filled<number>(`.${name}`).number();

/** Of a garment of the market. The server works them out. */
const purchase = {
  requestKind: filled('.requestKind', '.request_kind', '.requestType')
    .text()
    .change((kind) => kind.toLowerCase()),
  marketListingId: filled('.marketListingId', '.market_listing_id').or(''),
  marketListingSnapshot: objectIn('.marketListingSnapshot').change(
    (copy) => copy && askedGarmentOf(copy),
  ),
  marketPricingMode: filled('.marketPricingMode', '.market_pricing_mode').or(''),
  marketDeliveryMethod: filled('.marketDeliveryMethod', 'delivery_method').or('pickup'),
  marketDeliveryAddress: filled('.marketDeliveryAddress', '.deliveryAddress').or(''),
  marketApplyVat: given<boolean>('.marketApplyVat').or(true),
  /** The buyer's last offer was too low for the seller to hear of. */
  marketCounterDeclined: given<boolean>('.marketCounterDeclined').or(false),
  marketSoldOut: given<boolean>('.marketSoldOut').or(false),
  ...fieldsEach('marketDeliveryFee marketVatPercent marketVatAmount marketGrandTotal', inCopy),
  ...fieldsEach('marketVanticPercent marketVanticAmount', inCopy),
  ...fieldsEach('marketDgcPercent marketDgcAmount', inCopy),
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

/** The columns win: the server decides what the two sides have agreed. */
const request = {
  id: filled('id', '.id').or(''),
  senderUid: filled('sender_uid', '.senderUid', '.fromUid').or(''),
  clientUid: filled('sender_uid', '.clientUid', '.fromUid').or(''),
  fromUid: filled('sender_uid', '.fromUid').or(''),
  clientName: filled('.clientName', '.fromName', '.from_name', '.senderName').or(''),
  clientPhone: filled('.clientPhone', '.fromPhone', '.from_phone', '.senderPhone').or(''),
  fromPhoto: filled('.fromPhoto').change(sharedPicture),
  receiverUid: filled('receiver_uid', '.receiverUid', '.tailorUid').or(''),
  tailorUid: filled('receiver_uid', '.tailorUid', '.toUid').or(''),
  businessUid: filled('receiver_uid', '.businessUid').or(''),
  toUid: filled('receiver_uid', '.toUid').or(''),
  businessName: filled('.businessName', '.tailorName', '.shopName').or(''),
  jobRef: filled('.jobRef', '.job_ref'),
  status: filled('status', '.status').or('pending'),
  workflowStage: filled('workflow_stage', '.workflowStage').or('pending_review'),
  title: filled('title', '.title').or('Tailoring Job Request'),
  ...wishFields,
  ...purchase,
  deliveryMethod: filled('delivery_method', '.deliveryMethod').or('pickup'),
  ...fieldsEach('description businessNote', words),
  ...fieldsEach('clientId businessId', columnFirst),
  ...fieldsEach('labourAmount fabricCost totalAmount', amount),
  ...fieldsEach('labourWithdrawalPercent fabricWithdrawalPercent', amount),
  ...fieldsEach('negotiationStatus proposalBy proposalSentAt', columnFirst),
  ...fieldsEach('clientApprovedAt tailorAcceptedAt createdAt updatedAt', columnFirst),
  proposalVersion: given('proposal_version', '.proposalVersion', '.proposal_version').number(),
  proposalHistory: listIn('.proposalHistory', '.proposal_history').change((history) =>
    history.map((entry): BrovikProposal => ({ ...entry, ...mapFields(round, entry) })),
  ),
};

/** What the business notes when it accepts. Missing before: what it writes then is kept. */
type Acceptance = {
  /** In milliseconds. */
  acceptedAt?: number;
  /** Of a garment of the market. */
  acceptedOrderId?: string;
  acceptedOrderSerialNo?: string;
  marketAgreementId?: string;
  invoiceId?: string;
  invoiceSerialNo?: string;
  invoiceTotal?: number;
  invoiceBalance?: number;
};

export type BrovikJobRequest = RecordOf<typeof request> & Acceptance;

export function brovikJobRequestFromRow(row: Fields): BrovikJobRequest {
  const copy = fieldsOf(row.payload);
  return { ...copy, ...mapFields(request, row, copy) };
}

const timeOrNow = (name: string) =>
  filled(name)
    .time()
    .change((time) => time ?? new Date().toISOString());

const requestRow = {
  sender_uid: filled('senderUid', 'clientUid', 'fromUid'),
  receiver_uid: filled('receiverUid', 'tailorUid', 'businessUid', 'toUid'),
  client_id: filled('clientId'),
  business_id: filled('businessId', 'shopId'),
  status: filled('status').or('pending'),
  workflow_stage: filled('workflowStage', 'workflow_stage').or('pending_review'),
  title: filled('title', 'requestTitle').or('Tailoring Job Request'),
  description: filled('description', 'requestDescription', 'jobDescription').or(''),
  ...wishColumns,
  fabric_image: filled('fabricImage', 'fabric_image'),
  delivery_method: filled('deliveryMethod', 'delivery_method').or('pickup'),
  ...columnsEach('businessNote negotiationStatus proposalBy', anyIn),
  ...columnsEach('labourAmount fabricCost totalAmount', given),
  ...columnsEach('labourWithdrawalPercent fabricWithdrawalPercent', given),
  ...columnsEach('proposalSentAt clientApprovedAt tailorAcceptedAt', timeIn),
  proposal_version: given('proposalVersion', 'proposal_version').number(),
  created_at: timeOrNow('createdAt'),
  updated_at: timeOrNow('updatedAt'),
};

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
  const row = { ...mapFields(requestRow, fields), id, payload: fields };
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
