import { failureOf } from '@/base/failure';
import { type Fields, fieldsOf } from '@/base/fields';
import { formatAmount } from '../records/money/formatAmount';
import { type BrovikOrder, upsertBrovikOrder } from '../records/work/orders';
import { workspaceAlert } from '../workspace/alerts';
import { createNotification } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';
import { storePictures } from './orderPictures';
import { type ProductionStep, takeSteps } from './productionSteps';

/** What clients hear, by the order's status. */
const news: Readonly<Record<string, { type: string; title: string; text: string }>> = {
  ready: { type: 'order_ready', title: 'Order Ready', text: 'is ready for pickup or delivery.' },
  cancelled: {
    type: 'order_cancelled',
    title: 'Order Cancelled',
    text: 'was cancelled by the tailor.',
  },
  // Only told of an order that was cancelled before.
  in_progress: {
    type: 'order_reopened',
    title: 'Order Reopened',
    text: 'was taken up again by the tailor.',
  },
};

/** Tells them once the server knows, also if the tailor was without a network. */
function tellClient(workspace: Workspace, order: BrovikOrder): void {
  const { id, serialNo, clientName, clientPhone, clientUid, status } = order;
  const told = news[status];
  if (!told) return;
  void createNotification(workspace, {
    type: told.type,
    title: told.title,
    message: `${serialNo || 'Order'} for ${clientName || 'client'} ${told.text}`,
    clientUid: clientUid || null,
    clientPhone,
    clientName,
    sourceId: id,
    action: { screen: 'order', orderId: id },
    priority: 'high',
  });
}

const namesOfStep = ['status', 'handoverStatus', 'handover_status'];

/** What was changed beside the steps that were made. Null if there were none. */
function withoutSteps({ timeline, changedFields, ...order }: Fields): Fields | null {
  if (!Array.isArray(timeline) || !Array.isArray(changedFields)) return null;
  const others = timeline.filter((entry) => !fieldsOf(entry).from);
  return others.length === timeline.length
    ? null
    : {
        ...order,
        timeline: others,
        changedFields: changedFields.filter((name) => !namesOfStep.includes(name)),
      };
}

function isOutdated(error: unknown): boolean {
  const { code, status } = fieldsOf(error);
  return code === 'PT409' || status === 409;
}

/** The order may have gone on meanwhile. Then the step is dropped, with words, and the rest still counts. */
async function store(workspace: Workspace, order: Fields, steps: unknown): Promise<BrovikOrder> {
  const id = String(order.id);
  if (steps) {
    try {
      return await takeSteps(id, steps as ProductionStep[]);
    } catch (error) {
      if (!isOutdated(error)) throw error;
    }
  }
  try {
    return await upsertBrovikOrder(id, order);
  } catch (error) {
    const rest = withoutSteps(order);
    if (!rest || !isOutdated(error)) throw error;
    const stored = await upsertBrovikOrder(id, rest);
    const message = failureOf(error, 'Somebody else has changed this order meanwhile.').message;
    workspaceAlert(workspace, 'warning', stored.serialNo || 'Order Update Failed', message);
    return stored;
  }
}

/** Of an order that the server has, the id never changes. */
const isNew = ({ changedFields }: Fields) =>
  Array.isArray(changedFields) && changedFields.includes('id');

const hasNewTotal = ({ changedFields }: Fields) =>
  Array.isArray(changedFields) && changedFields.includes('totalAmount');

/** Stores an order and does what has to follow. Everything can be sent again. */
export async function sendOrder(
  workspace: Workspace,
  { tellsClientOf, steps, ...record }: Fields,
): Promise<BrovikOrder> {
  const order = isNew(record) ? await storePictures(workspace, record as BrovikOrder) : record;
  const stored = await store(workspace, order, steps);
  if (hasNewTotal(order) && stored.totalAmount !== order.totalAmount) {
    workspaceAlert(
      workspace,
      'info',
      stored.serialNo || 'Order Amount',
      `The client already has the invoice, or the charges have changed. So the total is ${formatAmount(stored.totalAmount)}. Everything else was saved.`,
    );
  }
  // Unless another phone has moved it on meanwhile.
  if (stored.status === tellsClientOf) tellClient(workspace, stored);
  return stored;
}
