import {
  type BrovikProformaInvoice,
  findProformaInvoice,
  listBusinessProformaInvoices,
} from '../records/money/invoices';
import type { BrovikOrder } from '../records/work/orders';
import { isBusiness } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

/** What clients are asked to pay, the newest first. */
export const proformas = slice(
  'proformas',
  () => ({ businessProformas: [] as BrovikProformaInvoice[] }),
  ['businessProformas'],
);

export const proformaOf = (workspace: Workspace, id: string): BrovikProformaInvoice | undefined =>
  proformas.of(workspace).businessProformas.find((invoice) => invoice.id === id);

/** Each order has one, once it is open. */
export const invoiceOfOrder =
  (id: string) =>
  ({ businessProformas }: { businessProformas: readonly BrovikProformaInvoice[] }) =>
    businessProformas.find(({ orderId }) => orderId === id);

export function showProforma(workspace: Workspace, shown: BrovikProformaInvoice): void {
  proformas.change(workspace, ({ businessProformas }) => ({
    businessProformas: [shown, ...businessProformas.filter(({ id }) => id !== shown.id)],
  }));
}

export const proformasLoader = loader({
  what: 'invoices',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => listBusinessProformaInvoices(me, 1000),
  changes: (workspace) => proformas.of(workspace).businessProformas,
  take: (workspace, businessProformas) => proformas.change(workspace, { businessProformas }),
  failure: 'Your invoices could not be loaded.',
  // Other phones of the business write them, and clients pay them.
  watch: ({ me }) => ({ brovik_invoices: `tailor_uid=eq.${me}` }),
  gather: 500,
});

/** YYYYMMDD in UTC, for numbers. */
export const dateNumber = (time: number) =>
  new Date(time).toISOString().slice(0, 10).replace(/-/g, '');

/** The invoice of an order that was just opened, with which the server has made it. */
export async function loadProforma(
  workspace: Workspace,
  { piV2Id }: BrovikOrder,
): Promise<BrovikProformaInvoice | null> {
  const invoice = piV2Id ? await findProformaInvoice(piV2Id) : null;
  if (invoice) showProforma(workspace, invoice);
  return invoice;
}
