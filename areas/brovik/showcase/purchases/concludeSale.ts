/*
 * Turns a market request on which buyer and seller agree into a sale, an order and an invoice, and
 * then marks the request as accepted. concludeMarketSale keeps to that order, as each step needs
 * the result of the one before. Sale and order are looked up before they are made, and the order's
 * id comes from the sale's, so a repeated try finds what an earlier one has stored. Accepting then
 * opens the invoice for the seller and tells the buyer, and resuming leads back to that invoice.
 */
import { PlainFailure } from '@/base/failure';
import { numberOf, timeOf } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import { orderOf, showOrder } from '../../orders/orders';
import { loadProforma, proformaOf } from '../../orders/proformas';
import type { BrovikMarketAgreement } from '../../records/showcase/market';
import { createMarketAgreement, findAgreementOfRequest } from '../../records/showcase/sales';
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
  // A bargained request has its fee among the agreed terms. For a fixed price the fee is read from
  // the seller's draft on this phone, so the draft has to last until the sale is made.
  if (!isFixedPrice(request)) return numberOf(terms.deliveryFee);
  return amountOf(draftOf(bargains.of(workspace).drafts, request).typed.deliveryFee);
}

/** Why the sale can't be concluded yet, or "". */
function obstacleTo(workspace: Workspace, request: BrovikJobRequest): string {
  const { negotiation, price, isDelivered } = termsOf(request);
  const hasAddress = request.marketDeliveryAddress !== '';
  // The first obstacle that is there is the one the seller reads, so the basic ones come first.
  // The whole list is worked out before the search, so each condition must also cope with a
  // request that fails an earlier one.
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
  // When nothing stands in the way, the empty text lets beginSale go on.
  return obstacles.find(([isThere]) => isThere)?.[1] ?? '';
}

/**
 * The obstacles are checked only here, before a sale exists. A later try that finds the sale
 * stored skips them, and so doesn't need the typed delivery fee again.
 */
async function beginSale(
  workspace: Workspace,
  request: BrovikJobRequest,
): Promise<BrovikMarketAgreement> {
  const obstacle = obstacleTo(workspace, request);
  if (obstacle) throw new PlainFailure(obstacle);
  // The price isn't passed along. The total that goes into the order's history is read from the
  // sale that comes back.
  return createMarketAgreement({
    id: `MAG-${Date.now()}-${randomLetters(4)}`,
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

/** The order that the buyer pays for, open at once. The server takes buyer, price and charges from the sale. */
function marketOrderOf(
  workspace: Workspace,
  request: BrovikJobRequest,
  sale: BrovikMarketAgreement,
): Partial<BrovikOrder> & { id: string } {
  // With a stored acceptedAt, a time that ends in 123456 gives the serial number MKT-123456 at
  // each try. The clock would give another number each time.
  const now = timeOfSale(sale);
  const garment = sale.listingSnapshot;
  // The sale's snapshot of the listing goes before the request here and for the fabric, and the
  // request fills in what the snapshot lacks.
  const garmentType = garment.garmentType || request.garmentType;
  const title = garment.title || garmentType || 'Garment';
  const { totalAmount, listingId, proposalVersion } = sale;
  const entry = {
    agreementId: sale.id,
    listingId,
    proposalVersion,
    totalAmount,
    pricingMode: isFixedPrice(request) ? 'fixed' : 'bargainable',
  };
  // A sale MAG-1-ABCD gets the order BM-MKT-1-ABCD. storeOrderOf relies on this fixed link to find
  // the order of an earlier try, so a random id here would lead to a second order.
  return {
    id: sale.id.replace('MAG', 'BM-MKT'),
    serialNo: `MKT-${String(now).slice(-6)}`,
    businessUid: workspace.me,
    jobRef: request.jobRef || `OVM-${now}`,
    jobRequestId: request.id,
    orderKind: 'market_purchase',
    transactionOrigin: 'marketplace',
    marketAgreementId: sale.id,
    marketListingId: listingId,
    marketListingSnapshot: garment,
    clientName: clientNameOf(request),
    clientPhone: request.clientPhone,
    title,
    businessName: garment.businessName,
    description: `Ready-to-wear Market purchase: ${title}`,
    garmentType: garmentType || 'Ready-to-wear garment',
    garmentImage: request.garmentImage,
    fabricType: garment.material || request.fabricType,
    globalFabricId: garment.globalFabricId || request.globalFabricId,
    deliveryMethod: sale.deliveryMethod,
    deliveryAddress: sale.deliveryAddress,
    deliveryFee: sale.deliveryFee,
    dgcPercent: sale.dgcPercent,
    dgcAmount: sale.dgcAmount,
    policySnapshot: sale.policySnapshot,
    status: 'pending',
    ...{ createdAt: now, updatedAt: now },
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
  // The phone's own orders are asked first and the server only if they don't have it. An order
  // that is found is returned as it is, since writing it anew would set it back to pending.
  const existing = orderOf(workspace, order.id) ?? (await getOrder(order.id));
  return existing ?? upsertBrovikOrder(order.id, order);
}

/**
 * Makes a sale of what both sides have agreed on, with its order and its invoice. The request is
 * accepted last: until then it stays in the list, and a next try goes on where this one broke off.
 */
async function concludeMarketSale(workspace: Workspace, request: BrovikJobRequest) {
  // An earlier try may have got that far. What was typed for it is forgotten after a restart.
  const sale = (await findAgreementOfRequest(request.id)) ?? (await beginSale(workspace, request));
  const order = await storeOrderOf(workspace, request, sale);
  const invoice = await loadProforma(workspace, order);
  // Stopping here leaves the request unaccepted, while the sale and the order are stored and will
  // be found by the next try.
  if (!invoice) throw new Error('The order has no invoice.');
  const { id: piId, piNo } = invoice;
  // The request gets the ids of all that was made for it, so that order, sale and invoice can be
  // reached from it later.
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
  // The draft is dropped only once the request is stored. Had a step above failed, the typed terms
  // would still be there for another try.
  dropTerms(workspace, request.id);
  showOrder(workspace, order);
  // The sale in hand was read before the invoice was loaded, so the invoice's id and number are
  // added for the list on this phone.
  showAgreement(workspace, { ...sale, piId, piNo });
  return { order, invoice };
}

/** The seller sends the invoice next. */
async function acceptPurchase(workspace: Workspace, request: BrovikJobRequest): Promise<boolean> {
  // If concluding fails, the error leaves from here: no preview opens, and the buyer isn't told of
  // an acceptance that didn't happen.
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
  // Without an invoice id, or with one that this phone doesn't know, there is no preview to open,
  // and the seller is taken to the marketplace tab instead.
  resume(workspace, { invoiceId }) {
    const invoice = proformaOf(workspace, invoiceId ?? '');
    frame.change(
      workspace,
      invoice ? { proformaPreview: invoice.id } : { activeTab: 'marketplace' },
    );
  },
};
