/*
 * Lists a business's orders and changes them one step at a time. The action and schedule routes
 * hand takeStep a function that gets the stored order and returns the columns to change and the
 * timeline entry to add, or throws to refuse. Those functions write nothing themselves, so
 * locking, reading and saving stay together in takeStep. The eventId of a request becomes the id
 * of its entry, by which a repeated request is recognised.
 */
import { parseDay } from '../../../../base/dates';
import { inWords } from '../../../../base/inWords';
import type { RequestOf } from '../../../../contract/api';
import {
  ordinaryOrderStatus,
  productionAction,
  productionQueue,
  productionSchedule,
} from '../../../../contract/tailoringOrders';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields, fieldsOf } from '../../fields';
import { asPhone, type PhoneTables } from '../records/phoneTables';

const table = 'brovik_orders';

const isOver = ({ status }: Fields) => status === 'delivered' || status === 'cancelled';

/**
 * A list that is missing, or isn't an array, counts as empty, so the first note or assignment
 * starts it.
 */
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

interface Step {
  value: string;
  label: string;
  eventId: string;
  /** The stage that the phone has seen. */
  from: string;
  /** In milliseconds. */
  now: number;
}

/** What a step changes in the order, and its entry in the timeline, by which the database moves the order on. */
const steps = {
  status: (_order: Fields, { value: status, from }: Step) => ({
    changes: {},
    entry: {
      ...{ type: 'status_update', title: `Status changed to ${inWords(status)}`, status },
      ...{ from, to: status },
    },
  }),
  // The payload is replaced as one value, so its other fields and the earlier notes have to be
  // copied along or they would be lost.
  note: ({ payload }: Fields, { value: note, eventId: id, now }: Step) => {
    const notes = listOf(fieldsOf(payload).productionNotes);
    const productionNotes = [...notes, { id, note, createdAt: now }];
    return {
      changes: { payload: { ...fieldsOf(payload), productionNotes } },
      entry: { type: 'production_note', title: 'Production note added', message: note },
    };
  },
  // Only a step from pending gets from and to in its entry. For another stage the spread of false
  // adds nothing, so changing the tailor halfway names no new stage. An empty label leaves the
  // tailor's id as the name.
  assign: ({ payload }: Fields, { value: tailorId, label, eventId: id, from, now }: Step) => {
    const tailorName = label || tailorId;
    const assignment = { id, tailorId, tailorName, assignedAt: now, createdAt: now };
    const assignmentHistory = [...listOf(fieldsOf(payload).assignmentHistory), assignment];
    return {
      changes: {
        assigned_tailor_id: tailorId,
        assigned_tailor_name: tailorName,
        assigned_at_ms: now,
        payload: { ...fieldsOf(payload), assignmentHistory },
      },
      entry: {
        type: 'tailor_assignment',
        title: `Assigned to ${tailorName}`,
        tailorId,
        tailorName,
        ...(from === 'pending' && { from, to: 'assigned' }),
      },
    };
  },
};

/** In milliseconds, or null for none. */
function midnightOf(typed: string, offsetMinutes: number): number | null {
  const day = parseDay(typed);
  // Empty text isn't refused, as it is how a date is cleared.
  if (typed && !day) throw new Refusal(400, 'bad_request', 'Enter days in DD/MM/YYYY format.');
  // The offset is added, so -60 gives a moment 3,600,000 ms earlier than the parsed day.
  return day === null ? null : Date.parse(day) + offsetMinutes * 60_000;
}

type Schedule = Omit<RequestOf<typeof productionSchedule>, 'id' | 'eventId' | 'expectedUpdatedAt'>;

/**
 * Each date has an offset of its own, as a clock change may lie between the two days.
 */
const rescheduled = ({ dueDate, fittingDate, priority, ...offsets }: Schedule) => ({
  changes: {
    due_date_ms: midnightOf(dueDate, offsets.dueOffsetMinutes),
    fitting_date_ms: midnightOf(fittingDate, offsets.fittingOffsetMinutes),
    priority,
  },
  entry: { type: 'order_edited', title: 'Order updated', message: 'Order details were edited' },
});

export function answerProduction(answer: Answer, backend: Backend): void {
  answer(productionQueue, (_request, caller) =>
    asPhone(backend, caller, async (tables) => {
      const where = { business_uid: caller.me };
      const { rows, total } = await tables.readAll(table, { where, newest: 'updated_at_ms' });
      return { orders: rows, summary: { total: total ?? rows.length } };
    }),
  );

  answer(productionAction, ({ id, eventId, action, value, label, from }, caller) =>
    asPhone(backend, caller, (tables) =>
      takeStep(tables, { id, eventId, me: caller.me }, (order, now) => {
        // These checks run on the row that takeStep has locked, so the status can't change between
        // the check and the write. Notes pass in any status.
        if (action === 'status' && !ordinaryOrderStatus(value)) throw conflict();
        if (action === 'assign' && isOver(order)) throw conflict();
        return steps[action](order, {
          value,
          label,
          eventId,
          from: from || String(order.status),
          now,
        });
      }),
    ),
  );

  answer(productionSchedule, ({ id, eventId, expectedUpdatedAt, ...schedule }, caller) =>
    asPhone(backend, caller, (tables) =>
      takeStep(tables, { id, eventId, me: caller.me }, (order) => {
        // Refuses an edit that was based on an older copy of the order. Number makes a time that
        // arrives as text comparable.
        const isCurrent = Number(order.updated_at_ms) === expectedUpdatedAt;
        if (!isCurrent || !ordinaryOrderStatus(String(order.status))) throw conflict();
        return rescheduled(schedule);
      }),
    ),
  );
}

const conflict = () =>
  new Refusal(
    409,
    'PT409',
    'Order action conflicts with its current state. Refresh and try again.',
  );

interface StepOfOrder {
  id: string;
  eventId: string;
  me: string;
}

/** Changes an order and its timeline, unless this has been done before. */
async function takeStep(
  tables: PhoneTables,
  { id, eventId, me }: StepOfOrder,
  step: (order: Fields, now: number) => { changes: Fields; entry: Fields },
): Promise<Fields> {
  const where = { id, business_uid: me };
  // The lock comes before the read. Otherwise two steps could read the same timeline, and the
  // later write would drop the entry of the earlier one.
  await tables.lockRow(table, id);
  const [order] = await tables.read(table, { where });
  if (!order) throw new Refusal(404, 'PT404', 'Order unavailable.');
  const timeline = listOf(order.timeline);
  // This stands before the step's own checks: a repeated schedule request would fail them, since
  // its first run has already changed updated_at_ms.
  if (timeline.some((entry) => fieldsOf(entry).id === eventId)) return order;
  const now = Date.now();
  const { changes, entry } = step(order, now);
  const [person] = await tables.read('ov_users', { where: { id: me } });
  // The spread of entry comes after message, so a note keeps its own text while a status change
  // falls back to its title.
  const added = {
    id: eventId,
    message: entry.title,
    actorUid: me,
    actorName: person?.display_name || 'Orvanta User',
    module: 'brovik_manager',
    source: 'business',
    ...entry,
    createdAt: now,
  };
  const changed = await tables.change(table, where, {
    ...changes,
    timeline: [...timeline, added],
    updated_at_ms: now,
  });
  return changed ?? order;
}
