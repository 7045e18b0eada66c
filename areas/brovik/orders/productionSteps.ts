import { TAILORING_API } from '@/config/tailoring';
import type { RequestOf } from '@/contract/api';
import { ordinaryOrderStatus, type productionAction } from '@/contract/tailoringOrders';
import type { BrovikTimelineEntry } from '../workspace/telling/history';

export type ProductionStep = Omit<RequestOf<typeof productionAction>, 'id'>;

/**
 * The step of the work that an entry of the timeline tells of, if the API service can take it. Everything else
 * is a change of the whole order.
 */
export function productionStepOf(entry: BrovikTimelineEntry): ProductionStep | null {
  if (!TAILORING_API.BM_ORDER_API_ENABLED) return null;
  const { id: eventId, type, status = '', message, tailorId, tailorName } = entry;
  const label = String(tailorName ?? '');
  if (type === 'production_note') return { eventId, action: 'note', value: message, label };
  if (type === 'tailor_assignment') {
    return { eventId, action: 'assign', value: String(tailorId), label };
  }
  const isStep = type === 'status_update' && ordinaryOrderStatus(String(status));
  return isStep ? { eventId, action: 'status', value: String(status), label } : null;
}
