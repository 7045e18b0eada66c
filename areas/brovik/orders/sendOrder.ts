import type { Fields } from '@/base/fields';
import { upsertBrovikProformaInvoice } from '../records/money/invoices';
import { type BrovikOrder, upsertBrovikOrder } from '../records/work/orders';
import type { Workspace } from '../workspace/workspace.types';
import { buildProformaInvoice, showProforma } from './proformas';

/** What a change of an order means for its invoice. Stored with the unsent change, not with the order. */
export type InvoiceStep = 'create' | 'reprice';

const noInvoice = { piV2Id: null, piId: null, piNo: null, proformaNo: null, piStatus: null };

/** The order as it was before it was opened. */
export const asDraft = (order: Fields): Fields => ({
  ...order,
  ...noInvoice,
  status: 'draft',
  openedAt: null,
  updatedAt: Date.now(),
});

/** Stores an order, and its invoice if that has to follow. Everything can be sent again. */
export async function sendOrder(
  workspace: Workspace,
  { invoiceStep, ...order }: Fields,
): Promise<BrovikOrder> {
  const id = String(order.id);
  const stored = await upsertBrovikOrder(id, order);
  if (!invoiceStep) return stored;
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
    if (invoiceStep === 'create') await upsertBrovikOrder(id, asDraft(order)).catch(() => {});
    throw error;
  }
  return stored;
}
