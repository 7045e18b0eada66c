/*
 * Reports problems to Tovrin and keeps up the conversation about the open case. Everything runs
 * through the cases slice: setting openCaseId starts the loader, and raising revision makes it
 * load again after something was sent. Opening a case also settles its events, and the eligibility
 * of its transaction is read again around reporting and closing. Unsent text and voice notes are
 * stored by case and stay until the server has accepted them. Messages and files carry ids that
 * stay the same on a second try.
 */
import { failureOf, PlainFailure } from '@/base/failure';
import { randomLetters } from '@/base/randomLetters';
import { md5OfFile } from '@/platform/security/fileHash';
import type { RecordedSound } from '@/platform/sound/voiceRecorder.types';
import { createSignedFileUrl, hasArrived, uploadImmutableFile } from '@/server/storageUploads';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import {
  type AttachmentKind,
  addBrovikDisputeCaseAttachment,
  type BrovikDisputeCase,
  type BrovikDisputeCaseThread,
  type CaseAttachment,
  createBrovikDisputeCase,
  getBrovikDisputeCase,
  listBrovikDisputeCaseMessages,
  sendBrovikDisputeCaseMessage,
} from '../records/proof/cases';
import type { TransactionType } from '../records/proof/evidence';
import type { Transaction } from '../records/proof/transactions';
import { workspaceAlert } from '../workspace/alerts';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { settleCaseEvents } from './caseEvents';
import { eligibility, refreshTransactionEligibility, transactionKey } from './eligibility';

interface Draft {
  text: string;
  /** The same for each try to send it, so that it arrives once. */
  messageId: string;
}

/**
 * The open case, the form for a new one and whatever is still unsent. Drafts and voice notes are
 * keyed by case, so switching cases doesn't mix them up.
 */
interface Cases {
  /** What a problem is being reported of. */
  problemReport: { type: TransactionType; transaction: Transaction } | null;
  /** The case that shows. */
  openCaseId: string;
  /**
   * Both are null until the first answer for the open case. They may outlast closing, so go by
   * openCaseId to tell whether a case is open.
   */
  detail: BrovikDisputeCase | null;
  thread: BrovikDisputeCaseThread | null;
  /** Why it could not be loaded. */
  problem: string;
  /** Rises whenever there is something new to load. */
  revision: number;
  drafts: Readonly<Record<string, Draft>>;
  /** Those that haven't arrived yet, by case. */
  voiceNotes: Readonly<Record<string, CaseFile | undefined>>;
}

/**
 * The names at the end are the parts that the phone keeps. The open case and what was loaded of it
 * begin empty.
 */
export const cases = slice<Cases>(
  'cases',
  () => ({
    problemReport: null,
    openCaseId: '',
    detail: null,
    thread: null,
    problem: '',
    revision: 0,
    drafts: {},
    voiceNotes: {},
  }),
  ['drafts', 'voiceNotes'],
);

const bucket = 'brovik-case-media';

/** The other side and the office answer while it is open. An answer for another case is dropped. */
export const caseLoader = loader({
  what: 'case',
  // False while no case is open, so there is nothing to load. A change of either value calls for a
  // new load.
  inputs(workspace) {
    const { openCaseId, revision } = cases.of(workspace);
    return openCaseId !== '' && [openCaseId, revision];
  },
  load(workspace) {
    const { openCaseId } = cases.of(workspace);
    // Case and messages are taken over together: if one request fails, neither is replaced.
    return Promise.all([
      getBrovikDisputeCase(openCaseId),
      listBrovikDisputeCaseMessages(openCaseId, 300),
    ]);
  },
  take: (workspace, [detail, thread]) => cases.change(workspace, { detail, thread, problem: '' }),
  // Leaves detail and thread as they are, so a failed refresh doesn't empty a case that already
  // shows. The next success clears the problem.
  onFailure: (workspace, error) =>
    cases.change(workspace, {
      problem: failureOf(error, 'Unable to load this Tovrin case.').message,
    }),
  every: 15_000,
});

/**
 * Empties what the previous case left, which would otherwise show under the new id until the
 * answer comes.
 */
export function loadDisputeCase(workspace: Workspace, openCaseId: string): void {
  cases.change(workspace, { openCaseId, detail: null, thread: null, problem: '' });
  settleCaseEvents(workspace, openCaseId);
}

/** Reads the transaction again, as the case may have ended while it was open. */
export function closeDisputeCase(workspace: Workspace): void {
  const { detail } = cases.of(workspace);
  cases.change(workspace, { openCaseId: '' });
  // Without a loaded case, its transaction isn't known and there is nothing to refresh.
  if (!detail) return;
  void refreshTransactionEligibility(workspace, detail.transactionType, detail.transactionId);
}

export const reloadCase = (workspace: Workspace): void =>
  cases.change(workspace, ({ revision }) => ({ revision: revision + 1 }));

/** Opens the case of the transaction that is under way, or the form for a new one. */
export async function openProblemReport(
  workspace: Workspace,
  type: TransactionType,
  transaction: Transaction,
): Promise<void> {
  // Has to finish before the slice is read, or the choice below would rest on old cases and
  // periods.
  await refreshTransactionEligibility(workspace, type, transaction.id);
  const { reportedCases, transactionEligibility } = eligibility.of(workspace);
  const key = transactionKey(type, transaction.id);
  const open = reportedCases[key]?.find(({ isOpen }) => isOpen);
  if (open) return loadDisputeCase(workspace, open.id);
  const found = transactionEligibility[key];
  // Both periods must have ended to refuse. If a return is still possible, or nothing was found
  // for the transaction, the form opens.
  if (found && !found.disputeEligible && !found.returnEligible) {
    const message = 'The time for reporting a problem has ended.';
    workspaceAlert(workspace, 'info', 'Report a Problem', message);
    return;
  }
  cases.change(workspace, { problemReport: { type, transaction } });
}

export const resetProblemReport = (workspace: Workspace): void =>
  cases.change(workspace, { problemReport: null });

interface ProblemReport {
  reason: string;
  outcome: string;
  description: string;
}

/**
 * Sends the form that openProblemReport prepared, and does nothing without one. The form is reset
 * once there is a case id, so a failure leaves it there for another try.
 */
export async function createDisputeCase(
  workspace: Workspace,
  { reason, outcome, description }: ProblemReport,
): Promise<void> {
  const { problemReport } = cases.of(workspace);
  if (!problemReport) return;
  if (!reason) throw new PlainFailure('Select what went wrong.');
  if (!outcome) throw new PlainFailure('Select the resolution you are requesting.');
  if (!description.trim()) throw new PlainFailure('Describe the problem for Tovrin.');
  const { type, transaction } = problemReport;
  const created = await createBrovikDisputeCase(
    type,
    transaction.id,
    reason,
    outcome,
    description.trim(),
  );
  // Without an id there is no case to open, so an empty answer counts as a failure.
  if (!created?.caseId) {
    throw new PlainFailure('Tovrin did not return an authoritative case ID.');
  }
  // The id stands in for a missing reference. A duplicate opens in the same way, but the alert
  // says "Opened" and not "Created".
  const { caseId, caseReference = caseId, duplicate } = created;
  resetProblemReport(workspace);
  loadDisputeCase(workspace, caseId);
  void refreshTransactionEligibility(workspace, type, transaction.id);
  workspaceAlert(
    workspace,
    'success',
    duplicate ? 'Tovrin Case Opened' : 'Tovrin Case Created',
    `${caseReference} is now owned by Tovrin. Tovrin receives it immediately; no second submission is required.`,
  );
}

/**
 * Replaces the draft of one case and leaves the others as they are.
 */
const setDraft = (workspace: Workspace, caseId: string, draft: Draft) =>
  cases.change(workspace, ({ drafts }) => ({ drafts: { ...drafts, [caseId]: draft } }));

/**
 * Each change of the text makes a new messageId, so an edited text counts as a new message while a
 * second try of the same text keeps its id.
 */
export const typeCaseMessage = (workspace: Workspace, caseId: string, text: string): void =>
  setDraft(workspace, caseId, {
    text,
    messageId: `brovik-case-${Date.now()}-${randomLetters()}`,
  });

/**
 * If sending fails, the draft stays with its id. Afterwards drafts are compared as objects, not by
 * text: setDraft puts in a new object each time, so anything typed while sending is kept.
 */
export async function sendDisputeCaseMessage(workspace: Workspace, caseId: string): Promise<void> {
  const draft = cases.of(workspace).drafts[caseId];
  if (!draft?.text.trim()) return;
  await sendBrovikDisputeCaseMessage(caseId, draft.text.trim(), draft.messageId);
  // What was typed meanwhile is the next message.
  if (cases.of(workspace).drafts[caseId] === draft) typeCaseMessage(workspace, caseId, '');
  reloadCase(workspace);
}

/**
 * A file on the phone that is to be attached. Voice notes are stored in this form too, without
 * size or duration.
 */
interface CaseFile {
  uri: string;
  name: string;
  mimeType: string;
  /** In bytes. */
  size?: number;
  /** In milliseconds. */
  duration?: number;
}

/**
 * Stands in where a file comes without an extension or a MIME type.
 */
const usualTypes: Record<AttachmentKind, { extension: string; mimeType: string }> = {
  image: { extension: 'jpg', mimeType: 'image/jpeg' },
  video: { extension: 'mp4', mimeType: 'video/mp4' },
  audio: { extension: 'm4a', mimeType: 'audio/m4a' },
  document: { extension: 'bin', mimeType: 'application/octet-stream' },
};

/** "report_1.pdf" for "report 1.pdf" */
const plainName = (name: string) => name.replace(/[^\w.-]/g, '_');

/**
 * "scan.pdf" gives "pdf". Both "scan" and "scan." give the usual extension of the kind, such as
 * "jpg" for an image.
 */
function extensionOf(name: string, kind: AttachmentKind): string {
  const end = name.lastIndexOf('.');
  return (end >= 0 && name.slice(end + 1)) || usualTypes[kind].extension;
}

/**
 * Hashes the file, uploads it, then adds it to the case. If the last step fails, a second try
 * finds the file in place, skips the upload and adds it under the same clientMessageId.
 */
export async function addDisputeCaseAttachment(
  workspace: Workspace,
  caseId: string,
  kind: AttachmentKind,
  file: CaseFile,
  caption = '',
): Promise<void> {
  // The path and the message id both depend on the hash, so nothing is sent without it.
  const fileHash = await md5OfFile(file.uri);
  if (!fileHash) throw new PlainFailure('Could not calculate the attachment file hash.');
  const originalName = plainName(file.name || `attachment-${Date.now()}`);
  const mimeType = file.mimeType || usualTypes[kind].mimeType;
  // Named by its content: sent again after a lost answer, it is there once.
  const path = `${workspace.me}/${caseId}/${fileHash}.${extensionOf(originalName, kind)}`;
  // An immutable file isn't meant to be written twice, hence the question beforehand.
  if (!(await hasArrived(bucket, path))) {
    await uploadImmutableFile(bucket, path, file.uri, mimeType);
  }
  await addBrovikDisputeCaseAttachment({
    caseId,
    kind,
    storagePath: path,
    mimeType,
    originalName,
    sizeBytes: file.size ?? 0,
    durationMs: file.duration ?? 0,
    fileHash,
    caption,
    clientMessageId: `case-media-${fileHash}`,
  });
  reloadCase(workspace);
}

/**
 * Without a note, the entry of the case becomes undefined, which is how dropVoiceNote clears it.
 */
const setVoiceNote = (workspace: Workspace, caseId: string, note?: CaseFile) =>
  cases.change(workspace, ({ voiceNotes }) => ({ voiceNotes: { ...voiceNotes, [caseId]: note } }));

/** Keeps what was recorded until it has arrived, or until the person throws it away. */
export async function keepVoiceNote(
  workspace: Workspace,
  caseId: string,
  { uri, mimeType }: RecordedSound,
): Promise<void> {
  // The uri to store is the one that keepDraftFile returns, as the note must outlast the
  // recording.
  const kept = await keepDraftFile({ uri, mime: mimeType });
  setVoiceNote(workspace, caseId, { uri: kept.uri, mimeType, name: `voice-${Date.now()}.m4a` });
}

/**
 * Reads the note before clearing the entry, which is then gone. The file goes last, so the slice
 * doesn't point to a removed file.
 */
export function dropVoiceNote(workspace: Workspace, caseId: string): void {
  const note = cases.of(workspace).voiceNotes[caseId];
  setVoiceNote(workspace, caseId);
  if (note) removeDraftFiles([note]);
}

export async function sendVoiceNote(workspace: Workspace, caseId: string): Promise<void> {
  const note = cases.of(workspace).voiceNotes[caseId];
  if (!note) return;
  // Throws if the note can't be sent, so the line below isn't reached and the recording stays for
  // another try.
  await addDisputeCaseAttachment(workspace, caseId, 'audio', note, 'Voice note');
  dropVoiceNote(workspace, caseId);
}

/** These links soon end, so each press needs a new one. */
export async function signCaseFile({
  storageBucket,
  storagePath,
}: CaseAttachment): Promise<string> {
  // An attachment that names no bucket is looked for in the one that this module uploads to.
  const link = await createSignedFileUrl(storageBucket || bucket, storagePath, 300);
  if (!link) throw new PlainFailure('This file can’t be opened now.');
  return link;
}
