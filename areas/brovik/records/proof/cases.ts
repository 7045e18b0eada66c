/*
 * Opens and reads dispute cases, carries their messages and attachments, and lists the events a
 * person should look at. Everything goes through server procedures; no table is touched directly.
 * Their answers are not trusted to have the right shape: lists are filtered and rows are mapped to
 * records with defaults. The functions that send something hand back the procedure's answer as it
 * is.
 */
import { type Fields, fieldsOf, isFields, textOf, timeOf } from '@/base/fields';
import {
  addCaseAttachment,
  createCase,
  getCase,
  listActionCenterEvents,
  listCaseMessages,
  listCasesOfTransaction,
  listCasesOfTransactions,
  markActionCenterEvent,
  sendCaseMessage,
} from '@/contract/tailoringProof';
import { runProcedure } from '@/server/runProcedure';
import {
  type Choice,
  fieldsEach,
  filled,
  given,
  mapFields,
  type RecordOf,
} from '../mapping/choices';
import type { TransactionType } from './evidence';

/**
 * An answer that isn't a list counts as an empty one, and entries that aren't objects are dropped,
 * so the mappers after it get only rows.
 */
const rowsIn = (answer: unknown): Fields[] =>
  Array.isArray(answer) ? answer.filter(isFields) : [];

/** The open case of the transaction, if there is one, instead of a second. */
export const createBrovikDisputeCase = (
  type: TransactionType,
  id: string,
  reason: string,
  requestedOutcome: string,
  description: string,
) =>
  runProcedure(createCase, {
    p_transaction_type: type,
    p_transaction_id: id,
    p_reason: reason,
    p_requested_outcome: requestedOutcome,
    p_description: description,
  });

/**
 * The short form of a case, for lists. With many transactions at once, transactionId tells which
 * one a case belongs to.
 */
export interface ReportedCase {
  id: string;
  transactionId: string;
  /** "TVR-8K2M4QXA" */
  reference: string;
  /**
   * True only if the server says exactly true; a missing value counts as closed. The full case
   * below does the opposite and takes a missing value as open.
   */
  isOpen: boolean;
}

/**
 * The id is that of the ticket, the same kind that getBrovikDisputeCase passes on as p_ticket_id.
 */
const reportedCaseOf = (row: Fields): ReportedCase => ({
  id: textOf(row.customer_care_ticket_id),
  transactionId: textOf(row.transaction_id),
  reference: textOf(row.case_reference),
  isOpen: row.is_open === true,
});

/** The newest first. */
export const listBrovikDisputeCasesForTransaction = async (
  type: TransactionType,
  id: string,
): Promise<ReportedCase[]> =>
  rowsIn(
    await runProcedure(listCasesOfTransaction, { p_transaction_type: type, p_transaction_id: id }),
  ).map(reportedCaseOf);

/** The same for many at once. */
export const listBrovikDisputeCasesForTransactions = async (
  type: TransactionType,
  ids: readonly string[],
): Promise<ReportedCase[]> =>
  rowsIn(
    await runProcedure(listCasesOfTransactions, {
      p_transaction_type: type,
      p_transaction_ids: ids,
    }),
  ).map(reportedCaseOf);

/**
 * Makes one text field for each name in a list parted by spaces, read from the column of that name
 * and '' if it is blank: issueReason comes from issue_reason. The const type parameter keeps the
 * names as literals, so that they become the keys of the record's type.
 */
const texts = <const Names extends string>(names: Names) =>
  fieldsEach(names, (_, column): Choice<string> => filled(column).or(''));

/** Names with a dot are those of the office's ticket. */
const disputeCase = {
  transactionType: filled<TransactionType>('transaction_type').or<TransactionType>('order'),
  ...texts('transactionId customerName tbName businessName'),
  ...texts('issueReason requestedOutcome openedAt'),
  caseReference: filled('case_reference', '.case_reference').or(''),
  transactionReference: filled('source_transaction_reference', 'transaction_id').or(''),
  policyVersion: filled('policy_version').number(),
  status: filled('.status').or('new'),
  isOpen: given<boolean>('.is_open').or(true),
};

export type BrovikDisputeCase = RecordOf<typeof disputeCase>;

/**
 * The case is the first source and the ticket the second, which the dotted names read. If the
 * answer is null, the caller still gets a record, made of defaults such as status 'new', and not
 * null.
 */
export async function getBrovikDisputeCase(id: string): Promise<BrovikDisputeCase> {
  const answer = await runProcedure(getCase, { p_ticket_id: id });
  return mapFields(disputeCase, fieldsOf(answer?.case), fieldsOf(answer?.ticket));
}

const message = texts('id senderUserId senderRole body sentAt deleteState');
/**
 * messageId ties an attachment to its message; the two arrive as separate lists.
 */
const attachment = texts(
  'messageId attachmentKind originalName fileHash storageBucket storagePath',
);
const evidence = texts('id evidenceCategory sourceKind');

const messageOf = (row: Fields) => mapFields(message, row);
const attachmentOf = (row: Fields) => mapFields(attachment, row);
const evidenceOf = (row: Fields) => mapFields(evidence, row);

export type CaseMessage = ReturnType<typeof messageOf>;
export type CaseAttachment = ReturnType<typeof attachmentOf>;

/**
 * One call brings all three lists of a thread. Each is read on its own, so if one is missing it
 * becomes empty and the others stay. The limit is passed to the server and not applied here.
 */
export async function listBrovikDisputeCaseMessages(id: string, limit = 250) {
  const answer = await runProcedure(listCaseMessages, { p_ticket_id: id, p_limit: limit });
  const thread = isFields(answer) ? answer : {};
  return {
    messages: rowsIn(thread.messages).map(messageOf),
    attachments: rowsIn(thread.attachments).map(attachmentOf),
    formalEvidence: rowsIn(thread.formalEvidence).map(evidenceOf),
  };
}

export type BrovikDisputeCaseThread = Awaited<ReturnType<typeof listBrovikDisputeCaseMessages>>;

/**
 * The caller makes clientMessageId. Nothing here creates or repeats it, so a caller who sends
 * again decides whether the id stays the same.
 */
export const sendBrovikDisputeCaseMessage = (id: string, body: string, clientMessageId: string) =>
  runProcedure(sendCaseMessage, {
    p_ticket_id: id,
    p_body: body,
    p_client_message_id: clientMessageId,
  });

export type AttachmentKind = 'image' | 'video' | 'audio' | 'document';

interface BrovikDisputeAttachmentInput {
  caseId: string;
  kind: AttachmentKind;
  storagePath: string;
  mimeType: string;
  originalName: string;
  sizeBytes: number;
  /**
   * Use 0 where there is no duration, as with an image; it is sent as null.
   */
  durationMs: number;
  fileHash: string;
  caption: string;
  clientMessageId: string;
}

/**
 * An empty name or caption and a size or duration of 0 are sent as null, meaning unknown. The
 * path, type and hash go as they are, so the caller has to have stored the file and hashed it
 * before.
 */
export const addBrovikDisputeCaseAttachment = (file: BrovikDisputeAttachmentInput) =>
  runProcedure(addCaseAttachment, {
    p_ticket_id: file.caseId,
    p_attachment_kind: file.kind,
    p_storage_path: file.storagePath,
    p_mime_type: file.mimeType,
    p_original_name: file.originalName || null,
    p_size_bytes: file.sizeBytes || null,
    p_duration_ms: file.durationMs || null,
    p_file_hash: file.fileHash,
    p_hash_algorithm: 'MD5',
    p_caption: file.caption || null,
    p_client_message_id: file.clientMessageId,
  });

/**
 * Shaped much like a notice, but read comes from the time in read_at and a blank priority becomes
 * 'high'. A created_at that is missing or can't be read becomes 0, which sorts as the oldest.
 */
const event = {
  ...texts('id title message transactionId'),
  type: filled('event_type').or(''),
  /** The case. */
  sourceId: filled('customer_care_ticket_id').or(''),
  priority: filled('priority').or('high'),
  createdAt: filled<unknown>('created_at').change((time) => timeOf(time) || 0),
  read: filled('read_at').flag(),
  isForClient: filled('is_for_client').flag(),
};

/** What has happened in a case or a return. */
export type BrovikCaseEvent = RecordOf<typeof event>;

/** What the person should look at, the newest first. */
export const listBrovikActionCenterEvents = async (limit = 100): Promise<BrovikCaseEvent[]> =>
  rowsIn(await runProcedure(listActionCenterEvents, { p_limit: limit })).map((row) =>
    mapFields(event, row),
  );

/** Seen, or also acted on. */
export const markBrovikActionCenterEvent = (id: string, isActioned = false) =>
  runProcedure(markActionCenterEvent, { p_event_id: id, p_actioned: isActioned });
