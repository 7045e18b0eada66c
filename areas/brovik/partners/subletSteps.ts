/*
 * Leads a sublet from acceptance to completion and reports how far it has come. The status alone
 * picks the next step: the step is sent to the server, then the list and the sublet's records are
 * read again, so what shows comes from the server and not from a local change. Progress notes go
 * through sendOnce, with the photo uploaded before the record that points to it. The gate at the
 * end works from the same statuses and holds a parent order back while work on it is still out.
 */
import { inTitle, inWords } from '@/base/inWords';
import type { PickedMedia } from '@/platform/media/imageLibrary';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { uploadPicture } from '@/server/storageUploads';
import {
  addSubletProgress,
  advanceSubletWorkflow,
  type BrovikSublet,
} from '../records/work/sublets';
import { loadAfterStep } from '../workspace/jobs';
import type { OrderGate, Workspace } from '../workspace/workspace.types';
import { loadSubletRecords, reloadSublets, tellOfSublets } from './subletDesk';
import { awaitsReturn, childSubletsOf, sublets } from './sublets';

/** The statuses in their order, and when a sublet got there. */
export const subletWorkflowSteps = [
  ['accepted', 'Accepted', 'acceptedAt'],
  ['awaiting_handover', 'Awaiting Handover', 'awaitingHandoverAt'],
  ['materials_received', 'Materials Received', 'materialsReceivedAt'],
  ['in_progress', 'In Production', 'inProgressAt'],
  ['ready_for_return', 'Ready for Return', 'readyForReturnAt'],
  ['returned', 'Returned', 'returnedAt'],
  ['approved', 'Approved', 'approvedAt'],
  ['completed', 'Completed', 'completedAt'],
] as const;

/**
 * The status that the step leads to, the words for its button, and the side whose turn it is.
 * Compare role with what roleIn returns.
 */
interface NextStep {
  status: string;
  label: string;
  role: 'origin' | 'receiver';
}

/**
 * Keyed by the present status, not by the one to come. Completed, cancelled and disputed have no
 * entry, so the lookup gives undefined and takeSubletStep does nothing. An empty status counts as
 * accepted, so its next step is awaiting_handover.
 */
const nextSteps: Record<string, NextStep> = {
  accepted: { status: 'awaiting_handover', label: 'Confirm Handover Ready', role: 'origin' },
  awaiting_handover: {
    status: 'materials_received',
    label: 'Confirm Materials Received',
    role: 'receiver',
  },
  materials_received: { status: 'in_progress', label: 'Start Production', role: 'receiver' },
  in_progress: { status: 'ready_for_return', label: 'Mark Ready for Return', role: 'receiver' },
  ready_for_return: { status: 'returned', label: 'Mark Returned', role: 'receiver' },
  returned: { status: 'approved', label: 'Approve Returned Work', role: 'origin' },
  approved: { status: 'completed', label: 'Complete Sublet', role: 'origin' },
};

/** There is none once the sublet has ended, or while the office looks into it. */
export const subletNextStep = ({ status }: BrovikSublet): NextStep | undefined =>
  nextSteps[status || 'accepted'];

/**
 * Shared with returnStateOf, so that the same words stand wherever this state shows.
 */
export const awaitingApproval = 'The work is back and waits for your approval';

/** How the work comes back to the business that gave it away. */
export function returnStateOf(sublet: BrovikSublet): { value: string; color: 'done' | 'pending' } {
  // The order of these tests matters, as a sublet keeps its earlier timestamps when it moves on.
  // Approval comes first because it outranks the rest.
  const { status, approvedAt, returnedAt, readyForReturnAt } = sublet;
  if (approvedAt || status === 'approved' || status === 'completed') {
    return { value: 'Returned & Approved', color: 'done' };
  }
  // Must come before the test of returnedAt: work that is back but not approved is still pending,
  // and its timestamp alone would show it as done.
  if (status === 'returned') return { value: awaitingApproval, color: 'pending' };
  // Reached with a status other than returned, such as a disputed sublet that had come back
  // before.
  if (returnedAt) return { value: 'Returned', color: 'done' };
  return { value: readyForReturnAt ? 'Ready for Return' : 'Not Returned', color: 'pending' };
}

/**
 * Whoever isn't the origin counts as the receiver, so pass in only sublets that this business has
 * a part in.
 */
export const roleIn = (me: string, { originBusinessUid }: BrovikSublet): NextStep['role'] =>
  originBusinessUid === me ? 'origin' : 'receiver';

/** "In Progress" */
export const titleOfStatus = (status: string): string => inTitle(status);

/**
 * The closing message comes after the reload, so it appears together with the new state. If the
 * server refuses the step, the error goes to the caller and nothing is reloaded.
 */
export async function takeSubletStep(workspace: Workspace, sublet: BrovikSublet): Promise<void> {
  const step = subletNextStep(sublet);
  if (!step) return;
  tellOfSublets(workspace, `Updating ${sublet.id}…`);
  await advanceSubletWorkflow(sublet.id, step.status);
  await loadAfterStep(workspace, () =>
    Promise.all([reloadSublets(workspace), loadSubletRecords(workspace, sublet.id)]),
  );
  tellOfSublets(workspace, `${sublet.id} moved to ${inWords(step.status)}.`);
}

export interface ProgressUpdate {
  note: string;
  /** One at most. */
  photos: PickedMedia[];
  /** What was sent, until the server has answered. */
  sent: SentRequest | null;
}

/** Adds a note, a photo or both to what the other business sees of the work. */
export async function saveSubletProgress(
  workspace: Workspace,
  { id, status }: BrovikSublet,
  { note, photos: [photo], sent: kept }: ProgressUpdate,
  keep: (sent: SentRequest) => void,
): Promise<void> {
  // The file extension comes from the MIME type: "image/jpeg" gives "jpg" and "image/png" gives
  // "png". Without a photo the value goes unused.
  const type = photo?.mime.split('/')[1]?.replace('jpeg', 'jpg') ?? 'jpg';
  // The sublet, the note and the photo's uri make up what is being sent. The id in sent names both
  // the photo's file and the progress record, so the two belong together.
  await sendOnce([id, note, photo?.uri], { kept, keep }, async (sent) => {
    const photoStoragePath = photo ? `brovik-sublet-progress/${id}/${sent.id}.${type}` : '';
    // The upload has to finish first, as the record holds its URL. If it fails, no record is
    // added.
    const photoUrl = photo
      ? await uploadPicture('chat-media', photoStoragePath, photo.uri, photo.mime)
      : '';
    await addSubletProgress({
      id: sent.id,
      subletId: id,
      authorBusinessUid: workspace.me,
      statusSnapshot: status,
      note,
      photoUrl,
      photoStoragePath,
    });
  });
  await loadAfterStep(workspace, () => loadSubletRecords(workspace, id));
}

/**
 * Keeps the alert short. With six sublets out, it lists four and adds "+2 more".
 */
const shownAtMost = 4;

/** An order isn't ready while others still work on a part of it. */
export const subletReturnGate: OrderGate = (workspace, order, status) => {
  // Approved, completed, cancelled and disputed sublets don't hold the order back. Work that is
  // merely returned does, until the origin approves it.
  const out = childSubletsOf(sublets.of(workspace).sublets, order).filter(awaitsReturn);
  // Null lets the order move on; an object stops it and gives the text to show.
  if (!out.length) return null;
  const lines = out.slice(0, shownAtMost).map((each) => `${each.id} · ${inWords(each.status)}`);
  if (out.length > shownAtMost) lines.push(`+${out.length - shownAtMost} more`);
  return {
    title: 'Sublet Return Approval Required',
    message: `The parent Order cannot move to ${inWords(status)} until every active child Sublet has been returned and approved by the originating T/B.\n\n${lines.join('\n')}`,
  };
};
