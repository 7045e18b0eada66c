/*
 * Turns a buyer's interest in a market listing into a stored job request and tells the seller. The
 * buyer's choices live in a workspace slice, next to a record of what was sent for which listing.
 * A submission first looks for obstacles, then builds the fields from the choices, the listing and
 * the signed-in user, and sends them under an id that is kept until the answer is in. Only after
 * the server has returned the stored request are the choices reset, the listing closed and the
 * seller told. A failure leads to an alert instead and leaves the choices as they were.
 */
import { type Fields } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import { createTasks, type Tasks } from '@/store/tasks';
import { dateNumber } from '../../orders/proformas';
import type { BrovikMarketListing } from '../../records/showcase/market';
import { type BrovikJobRequest, upsertBrovikJobRequest } from '../../records/work/jobRequests';
import { showRequest } from '../../requests/jobRequests';
import { workspaceAlert } from '../../workspace/alerts';
import { slice } from '../../workspace/slices';
import { createNotification } from '../../workspace/telling/notifications';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';
import { isFixedPrice } from '../listings/listing';
import { market, openListing } from '../listings/market';
import { coverOf } from '../works';

interface PurchaseChoices {
  deliveryMethod: 'pickup' | 'delivery';
  /**
   * Kept as typed, with any spaces around it. The check and the request each trim it when they
   * read it.
   */
  deliveryAddress: string;
  /** What was sent, by the listing's id, until the server has answered. */
  sent: Readonly<Record<string, SentRequest | null>>;
}

/**
 * Leaves out `sent`, so resetting the choices after one success doesn't drop what is kept for
 * other listings.
 */
const noChoices = { deliveryMethod: 'pickup', deliveryAddress: '' } as const;

/** How a buyer wants to get the garment. */
export const purchaseChoices = slice<PurchaseChoices>(
  'purchaseChoices',
  () => ({ ...noChoices, sent: {} }),
  ['deliveryMethod', 'deliveryAddress', 'sent'],
);

export const purchaseTasks: (workspace: Workspace) => Tasks = pageState(createTasks);

/** Why the garment can't be asked for, as an alert. */
function obstacleTo(workspace: Workspace, listing: BrovikMarketListing): [string, string] | null {
  // The first obstacle wins, so a seller looking at their own listing hears about that before
  // anything about address or price.
  const { deliveryMethod, deliveryAddress } = purchaseChoices.of(workspace);
  if (listing.sellerUid === workspace.me) {
    return ['Your Listing', 'You cannot submit purchase interest to your own Market listing.'];
  }
  // An address of blanks counts as missing: '   ' trims to ''. With pickup the address isn't
  // looked at, even if one was typed earlier.
  if (deliveryMethod === 'delivery' && !deliveryAddress.trim()) {
    return [
      'Delivery Address Required',
      'Enter the address where the T/B should send the garment.',
    ];
  }
  if (listing.askingPrice <= 0) {
    return [
      'Listing Price Unavailable',
      'This Market listing does not have a valid T/B asking price.',
    ];
  }
  return null;
}

/** What the buyer says. Charges and the copy of the garment are the server's. */
function requestFor(workspace: Workspace, listing: BrovikMarketListing): Fields {
  const { deliveryMethod, deliveryAddress } = purchaseChoices.of(workspace);
  const { user } = useAppStore.getState();
  const { title, sellerUid, garmentType, material } = listing;
  // Names fall back with ||, so an empty name gets the default as well as a missing one. An
  // address left over from before a switch to pickup is sent as ''.
  return {
    ...{ requestKind: 'market_purchase', requestType: 'market_purchase', context: 'market' },
    senderUid: workspace.me,
    fromName: user?.name || 'Orvanta Buyer',
    fromPhone: user?.phone ?? '',
    receiverUid: sellerUid,
    businessId: listing.shopId,
    businessName: listing.businessName || 'Tailor Business',
    title: `Interest in ${title}`,
    description: `I am interested in purchasing ${title}.`,
    garmentType: garmentType || title,
    garmentImage: coverOf(listing) || null,
    fabricType: material,
    globalFabricId: listing.globalFabricId || null,
    pieces: 1,
    marketListingId: listing.id,
    // The server refuses the request if the price has changed.
    marketAskingPrice: listing.askingPrice,
    marketDeliveryMethod: deliveryMethod,
    marketDeliveryAddress: deliveryMethod === 'delivery' ? deliveryAddress.trim() : '',
    deliveryMethod,
    fabricSource: 'client',
    labourAmount: listing.askingPrice,
    negotiationStatus: isFixedPrice(listing) ? 'fixed_price_requested' : '',
    source: 'brovik_market',
  };
}

/**
 * The keys are the two outcomes of isFixedPrice. As constants these are pairs, which the
 * submission takes apart into title and message.
 */
const successes = {
  fixed: [
    'Purchase Request Sent',
    'The T/B has been notified that you want to purchase at the stated fixed price.',
  ],
  bargainable: [
    'Interest Sent',
    'The T/B has been notified. Bargaining will continue inside Orvanta.',
  ],
} as const;

/** Asks the seller for the garment: at its price, or to begin a bargain. */
export async function submitPurchaseInterest(
  workspace: Workspace,
  listing: BrovikMarketListing,
): Promise<void> {
  // Checked outside the task, so a refusal here neither sends nor keeps anything.
  const obstacle = obstacleTo(workspace, listing);
  if (obstacle) {
    workspaceAlert(workspace, 'info', ...obstacle);
    return;
  }
  // Built once, before the task starts: edits to the choices during sending don't reach this
  // request. It holds nothing that depends on the clock, so a second press with the same choices,
  // listing and user builds equal fields.
  const request = requestFor(workspace, listing);
  const now = Date.now();
  // Merges into the choices current at that moment, so entries of other listings survive.
  const keep = (sent: SentRequest | null) =>
    purchaseChoices.change(workspace, (choices) => ({
      sent: { ...choices.sent, [listing.id]: sent },
    }));
  // Hands over what an earlier, unanswered press left for this listing, or null if there is none.
  const form = {
    kept: purchaseChoices.of(workspace).sent[listing.id] ?? null,
    keep,
    newId: () => `MREQ-${now}-${randomLetters(4)}`,
  };
  const failure = 'Unable to send purchase interest.';
  // The listing is loaded again only if the buyer is still looking at it; otherwise a late failure
  // would pull them back to it.
  const onFailure = (message: string) => {
    workspaceAlert(workspace, 'error', 'Interest Not Sent', message);
    // Perhaps it has changed.
    if (market.of(workspace).openListing?.id === listing.id) void openListing(workspace, listing);
  };
  await purchaseTasks(workspace).run({ failure, onFailure }, async () => {
    const stored = await sendOnce(request, form, ({ id, earlier: replaces }) => {
      // Ends in the last six digits of the clock: 1700000123456 gives 123456.
      const jobRef = `OVM-${dateNumber(now)}-${String(now).slice(-6)}`;
      const dated = { jobRef, replaces };
      return upsertBrovikJobRequest(id, { ...request, ...dated });
    });
    // Thrown before the resets below, so the buyer's choices remain for another try.
    if (!stored) throw new Error('The request has no number.');
    showRequest(workspace, stored);
    purchaseChoices.change(workspace, noChoices);
    // Answered now, so a later request for this listing starts afresh instead of taking up this
    // one.
    keep(null);
    market.change(workspace, { openListing: null });
    const [title, message] = successes[isFixedPrice(listing) ? 'fixed' : 'bargainable'];
    workspaceAlert(workspace, 'success', title, message);
    // Not awaited: the buyer's success doesn't depend on whether or when the seller is reached.
    void tellSeller(workspace, listing, stored);
  });
}

/** Never fails. The request is in the seller's list anyway. */
async function tellSeller(
  workspace: Workspace,
  { sellerUid, businessName, title }: BrovikMarketListing,
  request: BrovikJobRequest,
): Promise<void> {
  await sendBrovikPush(sellerUid, 'brovik-job-request', request.id);
  // Leads the seller to this very request among the incoming ones.
  await createNotification(workspace, {
    type: 'brovik_market_interest',
    title: 'New Market Purchase Interest',
    message: `${request.clientName || 'Orvanta Buyer'} is interested in ${title}.`,
    clientUid: sellerUid,
    clientName: businessName || 'Tailor Business',
    sourceId: request.id,
    priority: 'high',
    action: { screen: 'orders', subTab: 'incoming', requestId: request.id },
  });
}
