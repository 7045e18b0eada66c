import {
  caseAssign,
  caseDetails,
  caseEscalate,
  caseTransfer,
  type EnquiryCase,
} from '@/contract/kelbo/enquiries';
import type { KelboActingContext } from '@/contract/kelbo/paths';
import { actInKelboCapacity, KelboCapacityDenied } from '../service/kelboService';
import type { Desk } from '../workspace/desk';
import { threadOf } from './enquiries';

export type HandoverMode = 'assign' | 'transfer' | 'escalate';

export interface Handover {
  mode: HandoverMode;
  /** Null is the general queue. */
  departmentId: string | null;
  assigneeId: string;
  reason: string;
}

export const handoverResults: Record<HandoverMode, string> = {
  assign: 'Assigned',
  transfer: 'Transferred',
  escalate: 'Escalated',
};

function send(acting: KelboActingContext, details: EnquiryCase, handover: Handover) {
  const { mode, departmentId, assigneeId } = handover;
  const move = {
    enquiryId: details.caseId,
    expectedRevision: details.revision,
    reason: handover.reason.trim(),
  };
  if (mode === 'assign') return actInKelboCapacity(acting, caseAssign, { ...move, assigneeId });
  if (mode === 'escalate') return actInKelboCapacity(acting, caseEscalate, move);
  return actInKelboCapacity(acting, caseTransfer, { ...move, assigneeId, departmentId });
}

/** Shows the case as it is now, or closes it when it is out of reach; `lost` says why. */
async function reloadCase(
  desk: Desk,
  acting: KelboActingContext,
  enquiryId: string,
  lost: string,
): Promise<void> {
  const thread = threadOf(desk);
  try {
    thread.setState({ details: await actInKelboCapacity(acting, caseDetails, { enquiryId }) });
    await desk.load();
  } catch (error) {
    const isRefused = error instanceof KelboCapacityDenied;
    await desk.loseAccess(isRefused ? lost : 'Reopen the case to reload its current state.');
  }
}

/** Gives the case to somebody else. Whatever comes of it, the case is then shown as it is. */
export async function handOn(
  desk: Desk,
  details: EnquiryCase,
  handover: Handover,
  isCurrent: () => boolean,
): Promise<void> {
  const { acting } = desk;
  if (!acting) return;
  const reload = async (lost: string) => {
    if (isCurrent()) await reloadCase(desk, acting, details.caseId, lost);
  };
  try {
    await send(acting, details, handover);
  } catch (error) {
    await reload('This case is no longer available in your queue.');
    throw error;
  }
  await reload(`${handoverResults[handover.mode]}. The case moved outside your queue.`);
}

/** The queues to which a case can go. */
export const queuesOf = ({ departments }: EnquiryCase) => [
  { id: null, name: 'General queue' },
  ...departments,
];
