/*
 * Registers a proforma invoice with the wallet, then saves the reference that comes back in the
 * invoice's own record. The reference, total and deposit are settled first, from the invoice where
 * it has them and from the order otherwise. They go out with a payload that merges both records,
 * and the invoice is written after the wallet has answered with a reference. If either call
 * throws, the error reaches the caller.
 */
import { type Fields, firstSet } from '@/base/fields';
import { upsertReceivable } from '@/contract/wallet';
import { runProcedure } from '@/server/runProcedure';
import { policies } from '../policies/policies';
import { type BrovikProformaInvoice, upsertBrovikProformaInvoice } from '../records/money/invoices';
import type { BrovikOrder } from '../records/work/orders';
import type { Workspace } from '../workspace/workspace.types';
import { balanceOf, dateNumber, repeatedFields } from './proformas';

/** What was agreed for the work is that of the order, whatever stands in the invoice. */
const chargesOfOrder = [
  'subtotal',
  'baseTailoringAmount',
  'vatPct',
  'vatAmount',
  'grossAmount',
  'vanticEnabled',
  'vanticPercent',
  'vanticAmount',
  'orvantaServiceChargeEnabled',
  'orvantaServiceChargePct',
  'orvantaServiceChargeAmount',
];

/**
 * Gives, for example, VURE-PF-20250131-K3F9QZ: the UTC day, then up to six base-36 characters in
 * capitals. It serves invoices that have no masterRef yet.
 */
const newReference = () => {
  const random = Math.random().toString(36).slice(2, 8).toUpperCase();
  return `VURE-PF-${dateNumber(Date.now())}-${random}`;
};

/** What the wallet keeps of an invoice. What is due, it works out from the order itself. */
function payloadOf(workspace: Workspace, invoice: Fields, order: Fields, masterRef: string) {
  // Field names come from both records. For a charge the order's value counts even if it is
  // missing there: vatPct 5 in the invoice and 7.5 in the order gives 7.5. For other fields
  // firstSet gets the invoice's value before the order's.
  const common = Object.fromEntries(
    Object.entries({ ...order, ...invoice }).map(([name]) => [
      name,
      chargesOfOrder.includes(name) ? order[name] : firstSet(invoice[name], order[name]),
    ]),
  );
  // The repeated fields are spread first, so that the names written out below win over them.
  return {
    ...repeatedFields(common),
    masterRef,
    source: 'brovik_manager_proforma_v2',
    sourceType: 'brovik_proforma',
    module: 'brovik_manager',
    piId: invoice.id,
    invoice_id: invoice.id,
    piNo: invoice.piNo,
    proforma_no: invoice.piNo,
    orderId: common.orderId,
    order_id: common.orderId,
    orderSerialNo: common.orderSerialNo,
    tailorUid: workspace.me,
    businessUid: workspace.me,
    businessName: common.businessName,
    tailor_name: common.businessName,
    businessPhone: common.businessPhone,
    businessAddress: common.businessAddress,
    shopId: common.shopId,
    applyVat: Boolean(order.applyVat),
    vatEnabledForTransaction: Boolean(order.vatEnabledForTransaction),
    vanticBasis: 'service_subtotal',
    vanticPayer: 'client',
    vanticLabel: 'Brovik Manager Service Charge',
    accountingPolicySource: firstSet(
      order.accountingPolicySource,
      invoice.accountingPolicySource,
      policies.of(workspace).financeSettings.source,
    ),
    policyControlled: true,
    commandCenterControlsFeesAndTax: true,
    createdAt: invoice.createdAt,
    updatedAt: Date.now(),
  };
}

/**
 * Registers an invoice with the wallet, so that its client can pay it there, and returns it with the
 * wallet's reference. An invoice without a client in Orvanta comes back unchanged. Can be called again.
 */
export async function createCofraReceivable(
  workspace: Workspace,
  invoice: BrovikProformaInvoice,
  order?: BrovikOrder,
): Promise<BrovikProformaInvoice> {
  // Without a client in either record nothing is sent or saved.
  if (!invoice.clientUid && !order?.clientUid) return invoice;
  // A reference the invoice already has is kept, so that calling again names the same receivable.
  const masterRef = invoice.masterRef || newReference();
  // Zero counts as not set here: an invoice total of 0 with an order total of 45000 gives 45000.
  // The deposit below follows the same rule.
  const total = invoice.totalAmount || (order?.totalAmount ?? 0);
  const deposit = invoice.depositPaid || (order?.depositPaid ?? 0);
  const due = balanceOf(total, deposit);
  // Spreading the order turns a missing one into an empty record. The balance fields and the total
  // come last, to replace whatever the payload held under their names.
  const payload = { ...payloadOf(workspace, invoice, { ...order }, masterRef), ...due, total };
  const { id, cofra_reference: reference } = await runProcedure(upsertReceivable, {
    p_reference: masterRef,
    p_payload: payload,
  });
  // A blank reference counts as none. Throwing here keeps the invoice from being saved as
  // registered.
  if (!reference?.trim()) {
    throw new Error('Supabase did not return the authoritative Cofra receivable reference.');
  }
  // An empty status becomes 'created', and both status fields get the same value.
  const status = invoice.status || 'created';
  const registered = {
    ...invoice,
    ...due,
    masterRef,
    cofraReceivableId: id || invoice.cofraReceivableId,
    cofraReference: reference.trim(),
    status,
    lifecycleStatus: status,
    paidAmount: deposit,
    depositPaid: deposit,
    updatedAt: Date.now(),
  };
  // If the save returns no record, the caller still gets the values that were sent to it.
  return (await upsertBrovikProformaInvoice(invoice.id, registered)) ?? registered;
}
