import { type Fields, firstSet, numberOf } from '@/base/fields';
import {
  type BrovikProformaInvoice,
  listBusinessProformaInvoices,
} from '../records/money/invoices';
import type { BrovikOrder } from '../records/work/orders';
import { business } from '../workspace/business/business';
import { frame } from '../workspace/frame';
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
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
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

/** The balance of an invoice and what its payment state is called. */
export function balanceOf(total: number, deposit: number) {
  const balance = Math.max(total - deposit, 0);
  const paymentStatus = balance === 0 ? 'paid' : deposit > 0 ? 'partial' : 'proforma_unpaid';
  return { balance, paymentStatus };
}

/** The fields of an order that its invoice repeats under the same names, with what stands for none. */
const repeated = {
  jobRef: null,
  policySnapshot: null,
  financialStatus: 'awaiting_payment',
  withdrawalStatus: 'locked',
  approvalState: 'none',
  agreedTotalAmount: null,
  labourWithdrawalPercent: null,
  fabricWithdrawalPercent: null,
  negotiationStatus: null,
  proposalVersion: 0,
  clientApprovedAt: null,
  tailorAcceptedAt: null,
  clientId: null,
  clientUid: null,
  clientName: '',
  clientPhone: '',
  garmentType: '',
  description: '',
  pieces: 1,
  fabricSource: 'client',
  fabricType: '',
  fabricQty: '',
  fabricCost: 0,
  transactionOrigin: 'manual_client',
  serviceChargeEligibility: 'pbs_included',
  fgcEnabled: false,
  fgcPercent: 0,
  fgcAmount: 0,
  fgcBasis: 'tailor_sourced_fabric',
  fgcPayer: 'client',
  fgcChargeCode: 'FGC',
  subtotal: 0,
  baseTailoringAmount: 0,
  vatPct: 0,
  vatAmount: 0,
  grossAmount: 0,
  vanticEnabled: false,
  vanticPercent: 0,
  vanticAmount: 0,
  orvantaServiceChargeEnabled: false,
  orvantaServiceChargePct: 0,
  orvantaServiceChargeAmount: 0,
  fittingDate: '',
  deliveryMethod: '',
  deliveryAddress: '',
  deliveryFee: 0,
  dgcEnabled: false,
  dgcPercent: 0,
  dgcAmount: 0,
  dgcBasis: 'delivery_fee',
  dgcPayer: 'client',
  dgcChargeCode: 'DGC',
  orderKind: null,
  marketAgreementId: null,
  marketListingId: null,
  marketListingSnapshot: null,
  fullPaymentRequired: false,
  minimumPaymentAmount: 0,
  totalAmount: 0,
  depositPaid: 0,
  balance: 0,
} satisfies Fields;

/** From an order, or from its invoice. */
export function repeatedFields(order: Fields): Fields {
  const entries = Object.entries(repeated).map(([name, fallback]) => {
    const value = firstSet<unknown>(order[name], fallback);
    return [name, typeof fallback === 'number' ? numberOf(value) : value];
  });
  // Some orders say otherwise, from when the office had chosen another currency.
  return { ...Object.fromEntries(entries), currency: 'NGN' };
}

/** The id and number that the invoice of an order gets. */
export function newProformaIds(order: { id: string }, now = Date.now()) {
  const piNo = `PI-${dateNumber(now)}-${String(now).slice(-4)}`;
  // Of the order, so that opening it twice makes one invoice.
  const id = `PI-${order.id}`;
  return { piV2Id: id, piId: id, piNo, proformaNo: piNo };
}

/**
 * The invoice of an order, with everything as it stands there. It stays as it was issued when the order
 * changes later, except for a new total before the client has got it.
 */
export function buildProformaInvoice(workspace: Workspace, order: BrovikOrder): Fields {
  const shop = business.of(workspace);
  const { balance, paymentStatus } = balanceOf(order.totalAmount, order.depositPaid);
  return {
    ...repeatedFields(order),
    id: order.piV2Id,
    piNo: order.piNo,
    orderId: order.id,
    orderSerialNo: order.serialNo,
    agreedLabourAmount: order.agreedLabourAmount ?? order.labourAmount ?? null,
    agreedFabricCost: order.agreedFabricCost ?? order.fabricCost,
    deliveryDate: order.dueDate ?? '',
    status: 'created',
    lifecycleStatus: 'created',
    deliveryStatus: 'draft',
    clientVisible: false,
    financialStatus: 'awaiting_proforma',
    paymentStatus,
    balance,
    source: 'brovik_manager_order',
    createdAt: order.openedAt ?? Date.now(),
    businessName: shop.businessName || 'Business',
    businessPhone: shop.businessPhone,
    businessAddress: shop.businessAddress,
    businessEmail: shop.businessEmail,
    businessLogoUri: shop.businessLogoUri,
    tailorUid: order.tailorUid || workspace.me,
    businessUid: order.businessUid || workspace.me,
    shopId: shop.stableShopId || shop.tailorId,
    paymentInstruction: 'Pay through Orvanta Cofra using this Proforma Invoice.',
    sentInAppAt: null,
    sentSmsAt: null,
    cofraReceivableId: null,
  };
}
