import { PlainFailure } from '@/base/failure';
import { isoTime, numberOf, timeOf } from '@/base/fields';
import { orderOf, showOrder } from '../../orders/orders';
import {
  buildProformaInvoice,
  newProformaIds,
  proformaOf,
  showProforma,
} from '../../orders/proformas';
import { upsertBrovikProformaInvoice } from '../../records/money/invoices';
import type { BrovikMarketAgreement } from '../../records/showcase/market';
import {
  createMarketAgreement,
  findAgreementOfRequest,
  updateMarketAgreementState,
} from '../../records/showcase/sales';
import type { BrovikJobRequest } from '../../records/work/jobRequests';
import { type BrovikOrder, getOrder, upsertBrovikOrder } from '../../records/work/orders';
import { bargains, draftOf, dropTerms } from '../../requests/bargains';
import { clientNameOf } from '../../requests/businessTerms';
import { storeMove } from '../../requests/moves';
import { amountOf, isFixedPrice, termsOf } from '../../requests/terms';
import { workspaceAlert } from '../../workspace/alerts';
import { frame } from '../../workspace/frame';
import { buildTimelineEntry } from '../../workspace/telling/history';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { RequestAcceptance, Workspace } from '../../workspace/workspace.types';
import { showAgreement } from './agreements';

/** The delivery of a garment with a fixed price costs what its seller types when accepting. */
function deliveryFeeOf(workspace: Workspace, request: BrovikJobRequest): number {
  const terms = termsOf(request);
  if (!terms.isDelivered) return 0;
  if (!isFixedPrice(request)) return numberOf(terms.deliveryFee);
  return amountOf(draftOf(bargains.of(workspace).drafts, request).typed.deliveryFee);
}

/** Why the sale can't be concluded yet, or "". */
function obstacleTo(workspace: Workspace, request: BrovikJobRequest): string {
  const { negotiation, price, isDelivered } = termsOf(request);
  const hasAddress = request.marketDeliveryAddress !== '';
  const obstacles: [isThere: boolean, message: string][] = [
    [!request.id, 'Market request is unavailable.'],
    [!request.senderUid, 'The Market buyer identity is unavailable.'],
    [
      negotiation !== 'approved' && negotiation !== 'countered',
      'The buyer must approve the current Market bargain, or send a counter offer, before the T/B can conclude it.',
    ],
    [!request.marketListingId, 'The Market listing snapshot is unavailable.'],
    [numberOf(price) <= 0, 'The concluded garment price is invalid.'],
    [
      isDelivered && !(hasAddress && deliveryFeeOf(workspace, request) > 0),
      'Delivery requires the buyer address and the agreed delivery fee.',
    ],
    [
      request.marketVanticPercent <= 0,
      'The accepted Market agreement has no governed Vantic percentage.',
    ],
  ];
  return obstacles.find(([isThere]) => isThere)?.[1] ?? '';
}

async function beginSale(
  workspace: Workspace,
  request: BrovikJobRequest,
): Promise<BrovikMarketAgreement> {
  const obstacle = obstacleTo(workspace, request);
  if (obstacle) throw new PlainFailure(obstacle);
  return createMarketAgreement({
    id: `MAG-${Date.now()}-${Math.random().toString(36).slice(2, 6)}`,
    requestId: request.id,
    listingId: request.marketListingId,
    sellerUid: workspace.me,
    buyerUid: request.senderUid,
    deliveryFee: deliveryFeeOf(workspace, request),
    vatEnabled: termsOf(request).applyVat,
  });
}

/** The same for each try and each phone, as are the numbers that are made of it. */
const timeOfSale = ({ acceptedAt }: BrovikMarketAgreement) => timeOf(acceptedAt) || Date.now();

/** The order that the buyer pays for. It is open at once, and its amounts are those of the sale. */
function marketOrderOf(
  workspace: Workspace,
  request: BrovikJobRequest,
  sale: BrovikMarketAgreement,
): Partial<BrovikOrder> & { id: string } {
  const now = timeOfSale(sale);
  const garment = sale.listingSnapshot;
  const garmentType = garment.garmentType || request.garmentType;
  const title = garment.title || garmentType || 'Garment';
  const { agreedGarmentAmount: price, totalAmount: total, listingId, proposalVersion } = sale;
  const kind = 'market_purchase';
  const entry = {
    agreementId: sale.id,
    listingId,
    proposalVersion,
    totalAmount: total,
    pricingMode: isFixedPrice(request) ? 'fixed' : 'bargainable',
  };
  return {
    id: sale.id.replace('MAG', 'BM-MKT'),
    serialNo: `MKT-${String(now).slice(-6)}`,
    jobRef: request.jobRef || `OVM-${now}`,
    jobRequestId: request.id,
    acceptedRequestId: request.id,
    ...{ orderKind: kind, requestKind: kind, serviceChargeEligibility: kind },
    transactionOrigin: 'marketplace',
    marketAgreementId: sale.id,
    marketListingId: listingId,
    marketListingSnapshot: garment,
    clientUid: sale.buyerUid,
    clientName: clientNameOf(request),
    clientPhone: request.clientPhone,
    title,
    businessName: garment.businessName,
    description: `Ready-to-wear Market purchase: ${title}`,
    garmentType: garmentType || 'Ready-to-wear garment',
    garmentImage: request.garmentImage,
    pieces: 1,
    fabricSource: 'client',
    fabricType: garment.material || request.fabricType,
    globalFabricId: garment.globalFabricId || request.globalFabricId,
    fabricCost: 0,
    subtotal: price,
    baseTailoringAmount: price,
    deliveryMethod: sale.deliveryMethod,
    deliveryAddress: sale.deliveryAddress,
    deliveryFee: sale.deliveryFee,
    applyVat: sale.vatEnabled,
    vatEnabledForTransaction: sale.vatEnabled,
    vatPct: sale.vatPercent,
    vatAmount: sale.vatAmount,
    grossAmount: price + sale.vatAmount,
    vanticEnabled: true,
    vanticPercent: sale.vanticPercent,
    vanticAmount: sale.vanticAmount,
    vanticBasis: 'market_bargain_subtotal',
    vanticPayer: 'client',
    dgcEnabled: sale.deliveryMethod === 'delivery',
    dgcPercent: sale.dgcPercent,
    dgcAmount: sale.dgcAmount,
    dgcBasis: 'delivery_fee',
    dgcPayer: 'client',
    dgcChargeCode: 'DGC',
    currency: 'NGN',
    policySnapshot: sale.policySnapshot,
    totalAmount: total,
    ...{ depositPaid: 0, paidAmount: 0, balance: total, minimumPaymentAmount: total },
    fullPaymentRequired: true,
    financialStatus: 'awaiting_proforma',
    paymentStatus: 'unpaid',
    withdrawalStatus: 'locked',
    approvalState: 'none',
    fulfilmentStatus: sale.fulfilmentStatus,
    status: 'pending',
    ...{ openedAt: now, createdAt: now, updatedAt: now },
    negotiationStatus: 'tailor_accepted',
    proposalVersion,
    proposalHistory: sale.proposalHistory,
    clientApprovedAt: request.clientApprovedAt,
    tailorAcceptedAt: isoTime(now),
    timeline: [
      buildTimelineEntry(
        workspace,
        'market_agreement_accepted',
        isFixedPrice(request) ? 'Fixed-price Market sale accepted' : 'Market bargain accepted',
        entry,
      ),
    ],
  };
}

async function storeOrderOf(
  workspace: Workspace,
  request: BrovikJobRequest,
  sale: BrovikMarketAgreement,
): Promise<BrovikOrder> {
  const order = marketOrderOf(workspace, request, sale);
  const existing = orderOf(workspace, order.id) ?? (await getOrder(order.id));
  if (existing) return existing;
  const withInvoice = { ...order, ...newProformaIds(order, timeOfSale(sale)), piStatus: 'created' };
  return upsertBrovikOrder(order.id, { ...withInvoice, businessUid: workspace.me });
}

/**
 * Makes a sale of what both sides have agreed on, with its order and its invoice. The request is
 * accepted last: until then it stays in the list, and a next try goes on where this one broke off.
 */
async function concludeMarketSale(workspace: Workspace, request: BrovikJobRequest) {
  // An earlier try may have got that far. What was typed for it is forgotten after a restart.
  const sale = (await findAgreementOfRequest(request.id)) ?? (await beginSale(workspace, request));
  const order = await storeOrderOf(workspace, request, sale);
  const invoice = await upsertBrovikProformaInvoice(String(order.piV2Id), {
    ...buildProformaInvoice(workspace, order),
    source: 'brovik_market_purchase',
  });
  if (!invoice) throw new Error('The order has no invoice.');
  const { id: piId, piNo } = invoice;
  const agreement = await updateMarketAgreementState(sale.id, { piId, piNo });
  await storeMove(workspace, request, {
    negotiationStatus: 'tailor_accepted',
    acceptedAt: Date.now(),
    acceptedOrderId: order.id,
    acceptedOrderSerialNo: order.serialNo,
    marketAgreementId: sale.id,
    invoiceId: piId,
    invoiceSerialNo: piNo,
    invoiceTotal: invoice.totalAmount,
    invoiceBalance: invoice.balance,
  });
  dropTerms(workspace, request.id);
  showOrder(workspace, order);
  showProforma(workspace, invoice);
  showAgreement(workspace, agreement);
  return { order, invoice, agreement };
}

/** The seller sends the invoice next. */
async function acceptPurchase(workspace: Workspace, request: BrovikJobRequest): Promise<boolean> {
  const { invoice } = await concludeMarketSale(workspace, request);
  frame.change(workspace, { proformaPreview: invoice.id });
  await sendBrovikPush(request.senderUid, 'brovik-job-request-accepted', request.id);
  workspaceAlert(
    workspace,
    'success',
    'Market Agreement Locked',
    `The accepted ${isFixedPrice(request) ? 'sale' : 'bargain'} is locked. PI ${invoice.piNo} is ready to send through the existing PI / Cofra flow.`,
  );
  return true;
}

export const purchaseAcceptance: RequestAcceptance = {
  accept: acceptPurchase,
  resume(workspace, { invoiceId }) {
    const invoice = proformaOf(workspace, invoiceId ?? '');
    frame.change(
      workspace,
      invoice ? { proformaPreview: invoice.id } : { activeTab: 'marketplace' },
    );
  },
};
