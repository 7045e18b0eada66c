/*
 * Turns an edit of an order into a small request to the API service where there is one for it, and
 * sends such requests one by one. The type of the timeline entry decides: `order_edited` becomes a
 * schedule, notes, assignments and ordinary status updates become actions, and the rest gives
 * null. `takeSteps` tells the two forms apart by the presence of `action`, and returns the order
 * from the last answer.
 */
import { TAILORING_API } from '@/config/tailoring';
import type { RequestOf } from '@/contract/api';
import {
  ordinaryOrderStatus,
  type productionAction,
  type productionSchedule,
} from '@/contract/tailoringOrders';
import type { BrovikOrder } from '../records/work/orders';
import {
  applyBrovikOrderProductionAction,
  applyBrovikOrderSchedule,
} from '../records/work/production';
import type { BrovikTimelineEntry } from '../workspace/telling/history';

type Action = Omit<RequestOf<typeof productionAction>, 'id'>;
type Schedule = Omit<RequestOf<typeof productionSchedule>, 'id'>;

/** What the API service can change in an order without getting all of it. */
export type ProductionStep = Action | Schedule;

function actionOf({ id: eventId, type, ...entry }: BrovikTimelineEntry): Action | null {
  const [status, label] = [String(entry.status ?? ''), String(entry.tailorName ?? '')];
  const from = String(entry.from ?? '');
  if (type === 'production_note')
    return { eventId, action: 'note', value: entry.message, label, from };
  if (type === 'tailor_assignment') {
    return { eventId, action: 'assign', value: String(entry.tailorId), label, from };
  }
  const isStep = type === 'status_update' && ordinaryOrderStatus(status);
  return isStep ? { eventId, action: 'status', value: status, label, from } : null;
}

/** Null if the change needs the whole order. */
export function productionStepOf(
  before: BrovikOrder,
  changed: BrovikOrder,
  entry: BrovikTimelineEntry,
): ProductionStep | null {
  if (!TAILORING_API.BM_ORDER_API_ENABLED) return null;
  if (entry.type !== 'order_edited') return actionOf(entry);
  const { description, totalAmount, dueDate, fittingDate, priority } = changed;
  // A schedule carries dates and priority but neither description nor total, so a change to one of
  // those needs the whole order.
  const isMore = description !== before.description || totalAmount !== before.totalAmount;
  if (isMore || !ordinaryOrderStatus(before.status)) return null;
  return {
    eventId: entry.id,
    expectedUpdatedAt: before.updatedAt,
    dueDate: dueDate ?? '',
    fittingDate: fittingDate ?? '',
    // The server keeps days as the phone does, by UTC.
    dueOffsetMinutes: 0,
    fittingOffsetMinutes: 0,
    priority,
  };
}

/** Each step is taken once, also if some have been sent before. */
export async function takeSteps(id: string, steps: ProductionStep[]): Promise<BrovikOrder> {
  let stored: BrovikOrder | undefined;
  for (const step of steps) {
    // An earlier step has changed the order on the server, so a schedule after it must expect the
    // `updatedAt` of that answer. As the first step, it keeps the one it was made with.
    const expectedUpdatedAt = stored?.updatedAt;
    stored = await ('action' in step
      ? applyBrovikOrderProductionAction({ ...step, id })
      : applyBrovikOrderSchedule({ ...step, id, ...(expectedUpdatedAt && { expectedUpdatedAt }) }));
  }
  // Reached with an empty list, where no answer exists to return.
  if (!stored) throw new Error('There is nothing to change in this order.');
  return stored;
}
