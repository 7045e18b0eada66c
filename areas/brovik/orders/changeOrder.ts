import { failureOf } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { stepBetween } from '@/contract/tailoringOrders';
import type { BrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { buildTimelineEntry } from '../workspace/telling/history';
import { saveRecord, waitingChange } from '../workspace/unsent';
import type { Workspace } from '../workspace/workspace.types';
import { loadWhole, orderChanges, orderOf, visitOrders } from './orders';
import { type ProductionStep, productionStepOf } from './productionSteps';

/** The steps to send in place of the order, if there is nothing else to tell of it. */
function stepsWith(waiting: Fields | null | undefined, step?: ProductionStep | null) {
  // A schedule is for the order as it was seen, without steps that are on their way.
  if (waiting && step && !('action' in step)) return undefined;
  const earlier = waiting ? waiting.steps : [];
  return step && Array.isArray(earlier) ? [...earlier, step] : undefined;
}

interface Storing {
  /** What the new state was made from. By default: the order as it is on this phone, if it is there. */
  before?: BrovikOrder | null;
  step?: ProductionStep | null;
}

/** Saves an order as `saveRecord` does, with the step that was made. After a refusal, the lists load again. */
export async function storeOrder(
  workspace: Workspace,
  order: BrovikOrder,
  { before, step }: Storing = {},
): Promise<'saved' | 'waiting'> {
  const { me } = workspace;
  const changed = {
    ...order,
    businessUid: order.businessUid || me,
    changedAt: null,
  };
  const waiting = waitingChange(workspace, orderChanges, order.id);
  try {
    const along = { steps: stepsWith(waiting, step) };
    return await saveRecord(workspace, orderChanges, changed, { before, along });
  } catch (error) {
    visitOrders(workspace);
    throw error;
  }
}

interface OrderChanges extends Partial<BrovikOrder> {
  /** The client is told of this status. Stored with the unsent change, not with the order. */
  tellsClientOf?: string | false;
}

interface OrderEvent {
  /** Of the entry in the order's timeline. */
  type: string;
  title: string;
  details?: Fields;
}

/**
 * Changes an order that is there, and adds the event to its timeline. The change shows at once; a refusal
 * is told under the title, and takes it back. Returns whether it stands.
 */
export async function changeOrder(
  workspace: Workspace,
  order: BrovikOrder,
  changes: OrderChanges,
  { type, title, details }: OrderEvent,
): Promise<boolean> {
  // The screen may have been open for a while.
  const shown = orderOf(workspace, order.id) ?? order;
  try {
    const before = shown.isShort ? await loadWhole(workspace, shown) : shown;
    const made = { ...before, ...changes };
    const entry = buildTimelineEntry(workspace, type, title, {
      ...details,
      ...stepBetween(before, made),
    });
    const changed = { ...made, timeline: [...before.timeline, entry], updatedAt: Date.now() };
    const step = productionStepOf(before, changed, entry);
    await storeOrder(workspace, changed, { before, step });
    // The server may have dropped the step.
    return orderOf(workspace, order.id)?.timeline.some(({ id }) => id === entry.id) === true;
  } catch (error) {
    const { message } = failureOf(error, 'This change could not be saved.');
    workspaceAlert(workspace, 'error', 'Order Update Failed', message);
    return false;
  }
}
