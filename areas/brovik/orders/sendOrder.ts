import type { Fields } from '@/base/fields';
import { ServerRefusal } from '@/server/requestErrors';
import { upsertBrovikProformaInvoice } from '../records/money/invoices';
import { type BrovikOrder, changeBrovikOrder, upsertBrovikOrder } from '../records/work/orders';
import { createNotification } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';
import { storePictures } from './orderPictures';
import { type ProductionStep, takeSteps } from './productionSteps';
import { buildProformaInvoice, showProforma } from './proformas';

/** What a change of an order means for its invoice. Stored with the unsent change, not with the order. */
export type InvoiceStep = 'create' | 'reprice';

const noInvoice = { piV2Id: null, piId: null, piNo: null, proformaNo: null, piStatus: null };

/** The order is as it was before it was opened. */
const backToDraft = (order: BrovikOrder) =>
  changeBrovikOrder(order, {
    ...noInvoice,
    status: 'draft',
    openedAt: null,
    updatedAt: Date.now(),
  });

/** What clients hear, by the order's status. */
const news: Readonly<Record<string, { type: string; title: string; text: string }>> = {
  ready: { type: 'order_ready', title: 'Order Ready', text: 'is ready for pickup or delivery.' },
  cancelled: {
    type: 'order_cancelled',
    title: 'Order Cancelled',
    text: 'was cancelled by the tailor.',
  },
  // Only of an order that was cancelled.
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

/** Another total than the stored one may also be from before another phone has changed it. */
const hasNewTotal = ({ changedFields }: Fields) =>
  !Array.isArray(changedFields) || changedFields.includes('totalAmount');

async function sendInvoice(
  workspace: Workspace,
  step: unknown,
  order: Fields,
  stored: BrovikOrder,
): Promise<void> {
  if (hasNewTotal(order) && stored.totalAmount !== order.totalAmount) {
    throw new Error(
      'The client already has the invoice of this order, so its total stays as it was. Everything else was saved.',
    );
  }
  try {
    const invoice = buildProformaInvoice(workspace, stored);
    const saved = await upsertBrovikProformaInvoice(String(stored.piV2Id), invoice);
    if (saved) showProforma(workspace, saved);
  } catch (error) {
    // An open order without an invoice could never be paid.
    if (step === 'create') await backToDraft(stored).catch(() => {});
    throw error;
  }
}

/** Another phone has changed the order since this one has seen it. */
const isOutdated = (error: unknown, [first]: ProductionStep[]) =>
  first && !('action' in first) && error instanceof ServerRefusal && error.status === 409;

async function sendSteps(order: Fields, steps: ProductionStep[]): Promise<BrovikOrder> {
  const id = String(order.id);
  try {
    return await takeSteps(id, steps);
  } catch (error) {
    // The service wants the whole schedule, of which this phone may have changed a part.
    if (isOutdated(error, steps)) return upsertBrovikOrder(id, order);
    throw error;
  }
}

/** Of an order that the server has, the id never changes. */
const isNew = ({ changedFields }: Fields) =>
  Array.isArray(changedFields) && changedFields.includes('id');

/** Stores an order and does what has to follow. Everything can be sent again. */
export async function sendOrder(
  workspace: Workspace,
  { invoiceStep, tellsClientOf, steps, ...record }: Fields,
): Promise<BrovikOrder> {
  const order = isNew(record) ? await storePictures(workspace, record as BrovikOrder) : record;
  const stored = steps
    ? await sendSteps(order, steps as ProductionStep[])
    : await upsertBrovikOrder(String(order.id), order);
  if (invoiceStep) await sendInvoice(workspace, invoiceStep, order, stored);
  // Unless another phone has moved it on meanwhile.
  if (stored.status === tellsClientOf) tellClient(workspace, stored);
  return stored;
}
