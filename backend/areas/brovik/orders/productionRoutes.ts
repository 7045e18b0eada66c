import {
  ordinaryOrderStatus,
  productionAction,
  productionQueue,
} from '../../../../contract/tailoringOrders';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields, fieldsOf } from '../../fields';
import { asPhone } from '../records/phoneTables';

const table = 'brovik_orders';

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

interface Step {
  value: string;
  label: string;
  eventId: string;
  /** In milliseconds. */
  now: number;
}

/** What a step changes in the order, and its entry in the timeline. */
const steps = {
  status: (_order: Fields, { value: status }: Step) => ({
    changes: { status, ...(status === 'in_progress' && { handover_status: 'production' }) },
    entry: { type: 'status_update', title: `Status changed to ${words(status)}`, status },
  }),
  note: ({ payload }: Fields, { value: note, eventId: id, now }: Step) => {
    const notes = listOf(fieldsOf(payload).productionNotes);
    const productionNotes = [...notes, { id, note, createdAt: now }];
    return {
      changes: { payload: { ...fieldsOf(payload), productionNotes } },
      entry: { type: 'production_note', title: 'Production note added', message: note },
    };
  },
  assign: ({ status, payload }: Fields, { value: tailorId, label, eventId: id, now }: Step) => {
    const tailorName = label || tailorId;
    const assignment = { id, tailorId, tailorName, assignedAt: now, createdAt: now };
    const assignmentHistory = [...listOf(fieldsOf(payload).assignmentHistory), assignment];
    return {
      changes: {
        assigned_tailor_id: tailorId,
        assigned_tailor_name: tailorName,
        assigned_at_ms: now,
        status: status === 'pending' ? 'assigned' : status,
        payload: {
          ...fieldsOf(payload),
          assignmentHistory,
          assignedTailorId: tailorId,
          assignedTailorName: tailorName,
          assignedAt: now,
        },
      },
      entry: {
        type: 'tailor_assignment',
        title: `Assigned to ${tailorName}`,
        tailorId,
        tailorName,
      },
    };
  },
};

const words = (status: string) => status.replace(/_/g, ' ');

const beforeOrAfterWork = ['draft', 'delivered', 'cancelled'];

export function answerProduction(answer: Answer, backend: Backend): void {
  answer(productionQueue, (_request, caller) =>
    asPhone(backend, caller, async (tables) => {
      const where = { business_uid: caller.me };
      const { rows, total } = await tables.readAll(table, { where, newest: 'updated_at_ms' });
      return { orders: rows, summary: { total: total ?? rows.length } };
    }),
  );

  answer(productionAction, ({ id, action, ...given }, caller) =>
    asPhone(backend, caller, async (tables) => {
      const where = { id, business_uid: caller.me };
      await tables.lock(`${table} ${id}`);
      const [order] = await tables.read(table, { where });
      if (!order) throw new Refusal(404, 'PT404', 'Order unavailable.');
      const timeline = listOf(order.timeline);
      if (timeline.some((entry) => fieldsOf(entry).id === given.eventId)) return order;
      const isWork = ordinaryOrderStatus(given.value);
      if (action === 'status' && (!isWork || beforeOrAfterWork.includes(String(order.status)))) {
        const conflict = 'Order action conflicts with its current state. Refresh and try again.';
        throw new Refusal(409, 'PT409', conflict);
      }
      const now = Date.now();
      const { changes, entry } = steps[action](order, { ...given, now });
      const added = { id: given.eventId, message: entry.title, ...entry, createdAt: now };
      const changed = await tables.change(table, where, {
        ...changes,
        timeline: [...timeline, added],
        updated_at_ms: now,
      });
      return changed ?? order;
    }),
  );
}
