import type { Fields } from '@/base/fields';
import { upsertBrovikProformaInvoice } from '../records/money/invoices';
import { type BrovikOrder, upsertBrovikOrder } from '../records/work/orders';
import { createNotification } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';
import { type ProductionStep, takeSteps } from './productionSteps';
import { buildProformaInvoice, showProforma } from './proformas';

/** What a change of an order means for its invoice. Stored with the unsent change, not with the order. */
export type InvoiceStep = 'create' | 'reprice';

const noInvoice = { piV2Id: null, piId: null, piNo: null, proformaNo: null, piStatus: null };

/** The order as it was before it was opened. */
const asDraft = (order: Fields): Fields => ({
  ...order,
  ...noInvoice,
  status: 'draft',
  openedAt: null,
  updatedAt: Date.now(),
});

/** Tells them once the server knows, also if the tailor was without a network. */
function tellClient(workspace: Workspace, order: BrovikOrder): void {
  const { id, serialNo, clientName, clientPhone, clientUid } = order;
  void createNotification(workspace, {
    type: 'order_ready',
    title: 'Order Ready',
    message: `${serialNo || 'Order'} for ${clientName || 'client'} is ready for pickup or delivery.`,
    clientUid: clientUid || null,
    clientPhone,
    clientName,
    sourceId: id,
    action: { screen: 'order', orderId: id },
    priority: 'high',
  });
}

async function sendInvoice(
  workspace: Workspace,
  step: unknown,
  order: Fields,
  stored: BrovikOrder,
): Promise<void> {
  if (stored.totalAmount !== order.totalAmount) {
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
    if (step === 'create') await upsertBrovikOrder(stored.id, asDraft(order)).catch(() => {});
    throw error;
  }
}

/** Stores an order and does what has to follow. Everything can be sent again. */
export async function sendOrder(
  workspace: Workspace,
  { invoiceStep, tellsClient, steps, ...order }: Fields,
): Promise<BrovikOrder> {
  const stored = steps
    ? await takeSteps(String(order.id), steps as ProductionStep[])
    : await upsertBrovikOrder(String(order.id), order);
  if (invoiceStep) await sendInvoice(workspace, invoiceStep, order, stored);
  if (tellsClient && stored.status === 'ready') tellClient(workspace, stored);
  return stored;
}
