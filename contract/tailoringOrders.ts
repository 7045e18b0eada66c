import { array, integer, nullable, nullish, object, oneOf, pojo, string } from 'decoders';

import { apiPath } from './api';
import type { Fields } from './fields';
import { procedure } from './procedures';

/** Rows of these orders. Those that are over are short: see `isShort`. */
export const listOrders = procedure('brovik_list_orders', { p_ids: 'text[]' }).returns<Fields[]>();

/** All orders of the business. */
export const productionQueue = apiPath('GET /api/v1/bm/production-queue', {
  reply: { orders: array(pojo), summary: object({ total: integer }) },
  envelope: 'data',
});

/** A step of the work. The order takes it once, however often it is sent. Returns the order's row. */
export const productionAction = apiPath('POST /api/v1/bm/order-production-action', {
  request: {
    id: string,
    eventId: string,
    action: oneOf(['status', 'note', 'assign']),
    /** The status, the note, or the id of who gets the work. */
    value: string,
    /** The name of who gets the work. */
    label: string,
    /** The stage that a new status was chosen from. */
    from: nullish(string, ''),
  },
  reply: pojo,
  envelope: 'data',
});

const minutes = nullish(integer, 0);

/** New days and a new priority. Refused if the order has changed since `expectedUpdatedAt`. */
export const productionSchedule = apiPath('POST /api/v1/bm/production-schedule', {
  request: {
    id: string,
    eventId: string,
    /** In milliseconds. */
    expectedUpdatedAt: nullable(integer),
    /** As DD/MM/YYYY; "" for none. */
    dueDate: string,
    fittingDate: string,
    /** How far the day's midnight lies behind that of UTC. */
    dueOffsetMinutes: minutes,
    fittingOffsetMinutes: minutes,
    priority: string,
  },
  reply: pojo,
  envelope: 'data',
});

/** The steps of the work, in their order. */
export const productionStages = [
  'pending',
  'assigned',
  'measurement_confirmed',
  'cutting',
  'sewing',
  'embroidery',
  'fitting',
  'finishing',
  'quality_check',
] as const;

/** A status of the work itself, neither before nor after it. */
export const ordinaryOrderStatus = (status: string): boolean =>
  status === 'in_progress' || productionStages.some((stage) => stage === status);

export const isActiveProductionStage = (status: string): boolean =>
  ordinaryOrderStatus(status) && status !== 'pending';

const work = [...productionStages, 'in_progress'];
const packing = ['prepare_handover', 'evidence_complete'];
const unfinished = [...work, 'ready', ...packing, 'dispatched', 'pickup_handover'];

/** What has to be so before a step, in the words for people where it isn't. */
const conditions = {
  isUnpaid: 'This order has been paid for, fully or in part. It can’t be cancelled any more.',
  isNotRefunded: 'The client has got the money back. Take a new order instead.',
  isBackFromPartners: 'A partner still has a part of this order. Approve its return first.',
  isForNobodyInOrvanta: 'An order is delivered when its client confirms the receipt.',
};

export type OrderCondition = keyof typeof conditions;

interface OrderStep {
  from: readonly string[];
  needs?: readonly OrderCondition[];
}

const leaving: OrderStep = { from: ['ready', ...packing], needs: ['isNotRefunded'] };

/** The stages that an order can be at, in their order, and which may follow which. The database follows it, too. */
export const orderRules = {
  stages: [
    'draft',
    // Orders that are simply "in progress" count as being sewn.
    ...productionStages.flatMap((stage) => (stage === 'sewing' ? [stage, 'in_progress'] : stage)),
    'ready',
    ...packing,
    'dispatched',
    'pickup_handover',
    'delivered',
    'cancelled',
  ],
  steps: {
    ...Object.fromEntries(productionStages.map((stage) => [stage, { from: unfinished }])),
    pending: { from: ['draft', ...unfinished] },
    in_progress: { from: [...unfinished, 'delivered', 'cancelled'], needs: ['isNotRefunded'] },
    ready: { from: work, needs: ['isBackFromPartners'] },
    prepare_handover: leaving,
    evidence_complete: leaving,
    dispatched: leaving,
    pickup_handover: leaving,
    delivered: {
      from: ['ready', ...packing, 'dispatched', 'pickup_handover'],
      needs: ['isBackFromPartners', 'isForNobodyInOrvanta'],
    },
    cancelled: { from: ['draft', ...unfinished], needs: ['isUnpaid'] },
  } as Readonly<Record<string, OrderStep>>,
  conditions,
};

interface OrderState {
  status: string;
  handoverStatus: string;
}

/** How far an order is. Between "ready" and its arrival, the handover says so. */
export const orderStage = ({ status, handoverStatus }: OrderState): string =>
  status === 'ready' && orderRules.stages.includes(handoverStatus) ? handoverStatus : status;

/** For the entry in the timeline: the stage that the step leads to, and the one that it was made from. */
export function stepBetween(before: OrderState, after: OrderState): { from?: string; to?: string } {
  const to = after.status === before.status ? after.handoverStatus : after.status;
  const isStep = after.status !== before.status || after.handoverStatus !== before.handoverStatus;
  return isStep ? { from: orderStage(before), to } : {};
}
