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

/** The steps of the work, in their order. Orders that are simply "in progress" count as being sewn. */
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
