/*
 * Stores and finds the records of evidence films and confirms receipts with them. A film's record
 * is checked for its identity and hash, turned into a row, added, and read back through the
 * mapping for stored rows. The id of such a record is what the two receipt confirmations take, so
 * the record has to be there first. An order and a market sale differ in the column or procedure
 * that names them.
 */
import { type Fields, isoTime } from '@/base/fields';
import {
  confirmMarketReceipt,
  confirmOrderReceipt,
  getTransactionEligibility,
} from '@/contract/tailoringProof';
import { runProcedure } from '@/server/runProcedure';
import {
  columnsEach,
  filled,
  given,
  mapFields,
  objectIn,
  type RecordOf,
  sameNames,
} from '../mapping/choices';
import { addRow, findRow } from '../mapping/rows';

/** Films of parcels being packed and opened. They can't be changed or deleted. */
const table = 'brovik_transaction_evidence';

/**
 * Decides which column holds the transaction's id, and so which one a search looks in.
 */
export type TransactionType = 'order' | 'market';

export type EvidenceType =
  | 'tb_original_packaging_video'
  | 'ic_receipt_opening_video'
  | 'ic_return_packaging_video'
  | 'tb_return_opening_video'
  | 'inspection_evidence';

/**
 * How a stored row is read. The casts on empty values are there for the types: evidenceType is ''
 * if the row has none, though the type doesn't list it.
 */
const evidence = {
  ...sameNames({
    id: '',
    transactionType: 'order' as TransactionType,
    orderId: null,
    orderReference: null,
    marketAgreementId: null,
    marketListingId: null,
    returnId: null,
    sellerUid: '',
    buyerUid: null,
    businessId: null,
    paymentReference: null,
    deliveryReference: null,
    evidenceType: '' as EvidenceType,
    storageBucket: 'brovik-evidence',
    storagePath: '',
    mimeType: 'video/mp4',
    fileSize: 0,
    fileHash: '',
    hashAlgorithm: 'MD5',
    recordingTimestamp: null,
    uploadTimestamp: null,
    policyVersion: 0,
    deviceSessionEvidence: {} as Fields,
    metadata: {} as Fields,
    createdByUid: '',
    createdAt: null,
  }),
  durationSeconds: given<number>('duration_seconds'),
};

export type BrovikTransactionEvidence = RecordOf<typeof evidence>;

const evidenceOf = (row: Fields): BrovikTransactionEvidence => mapFields(evidence, row);

/**
 * A missing time becomes the present one. The clock is read inside the callback, so at each
 * mapping and not once when the module loads.
 */
const timeOrNow = (name: string) =>
  filled<unknown>(name).change((time) => isoTime(time ?? Date.now()));

/**
 * The way back, from the record's names to the table's columns. The record's id and createdAt have
 * no entry here, so values given for them are not sent.
 */
const evidenceRow = {
  ...columnsEach('transactionType orderId orderReference marketAgreementId', (name) =>
    filled(name),
  ),
  ...columnsEach('marketListingId returnId sellerUid buyerUid businessId', (name) => filled(name)),
  ...columnsEach('paymentReference deliveryReference evidenceType storagePath', (name) =>
    filled(name),
  ),
  ...columnsEach('fileHash createdByUid', (name) => filled(name)),
  storage_bucket: filled('storageBucket').or('brovik-evidence'),
  mime_type: filled('mimeType').or('video/mp4'),
  hash_algorithm: filled('hashAlgorithm').or('MD5'),
  duration_seconds: given('durationSeconds'),
  file_size: filled('fileSize').number(),
  policy_version: filled('policyVersion').number(),
  recording_timestamp: timeOrNow('recordingTimestamp'),
  upload_timestamp: timeOrNow('uploadTimestamp'),
  device_session_evidence: objectIn('deviceSessionEvidence').or({}),
  metadata: objectIn('metadata').or({}),
};

/**
 * Checked by truthiness, so an empty string is refused just like a missing name.
 */
const required = ['transactionType', 'evidenceType', 'storagePath', 'sellerUid', 'createdByUid'];

export async function insertBrovikTransactionEvidence(
  recorded: Partial<BrovikTransactionEvidence>,
): Promise<BrovikTransactionEvidence> {
  // A copy typed as Fields, so that the check can look up each required name by a plain string.
  const fields: Fields = { ...recorded };
  if (required.some((name) => !fields[name])) {
    throw new Error('Complete Brovik evidence identity is required');
  }
  // Checked apart from the others so that the caller gets an error of its own for a missing hash.
  if (!fields.fileHash) throw new Error('Evidence file hash is required');
  return evidenceOf(await addRow(table, mapFields(evidenceRow, fields)));
}

/** The column that names the transaction. */
const transactionColumn = (type: TransactionType): string =>
  type === 'order' ? 'order_id' : 'market_agreement_id';

/**
 * If several rows match, the latest by created_at is taken. No match gives null, which is passed
 * on unmapped.
 */
async function findEvidence(where: Fields): Promise<BrovikTransactionEvidence | null> {
  const row = await findRow(table, { where, newest: 'created_at' });
  return row && evidenceOf(row);
}

export const findEvidenceOfFile = (path: string) => findEvidence({ storage_path: path });

/**
 * For an order "A1" the condition is order_id = "A1" together with the type; for a market sale the
 * same id is sought in market_agreement_id.
 */
export const getTransactionEvidenceByType = (
  type: TransactionType,
  id: string,
  evidenceType: EvidenceType,
) => findEvidence({ [transactionColumn(type)]: id, evidence_type: evidenceType });

/**
 * Without a time, or with null, the receipt counts as of now. A time of 0 is kept, because only
 * null and undefined are replaced.
 */
export const confirmOrderReceiptWithEvidence = (id: string, evidenceId: string, time?: unknown) =>
  runProcedure(confirmOrderReceipt, {
    p_order_id: id,
    p_evidence_id: evidenceId,
    p_receipt_at: isoTime(time ?? Date.now()),
  });

/**
 * The same for a sale of the market, whose id goes as p_agreement_id.
 */
export const confirmMarketReceiptWithEvidence = (id: string, evidenceId: string, time?: unknown) =>
  runProcedure(confirmMarketReceipt, {
    p_agreement_id: id,
    p_evidence_id: evidenceId,
    p_receipt_at: isoTime(time ?? Date.now()),
  });

/**
 * The procedure's answer is handed on without mapping, so its shape is the contract's.
 */
export const getBrovikTransactionEligibility = (type: TransactionType, id: string) =>
  runProcedure(getTransactionEligibility, { p_transaction_type: type, p_transaction_id: id });
