import { failureOf } from '@/base/failure';
import {
  type BrovikMarketAgreement,
  type BrovikMarketListing,
  findActiveMarketListing,
  listActiveMarketListings,
  listMarketAgreements,
  listMarketListingsForSeller,
} from '../../records/showcase/market';
import { workspaceAlert } from '../../workspace/alerts';
import { frame } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import type { BrovikWorkspaceMode } from '../../workspace/tabs';
import type { Workspace, WorkspaceJob } from '../../workspace/workspace.types';

interface MarketState {
  /** A seller's own, or all that are on offer. The latest change comes first. */
  marketListings: readonly BrovikMarketListing[];
  /** How many there are on the server. They load page by page. Above 1000 there are more. */
  listingCount: number;
  marketSearch: string;
  /** What the listings were loaded for: a search, on one side of the workspace. */
  loadedSearch: string;
  loadedMode: BrovikWorkspaceMode;
  isLoadingMore: boolean;
  /** The person's sales and purchases. */
  marketAgreements: readonly BrovikMarketAgreement[];
  marketLoading: boolean;
  marketError: string;
  /** What a buyer looks at. */
  openListing: BrovikMarketListing | null;
  /** The id of what a buyer has looked at last, where the list goes on. */
  lastListingId: string;
  /** The id of the agreement that a buyer looks at, or "". */
  openPurchaseId: string;
  /** The same for a seller, who comes from its order. */
  openSaleId: string;
  /** What was bought and sold has a page of its own, as there may be many listings before it. */
  showsDeals: boolean;
}

export const market = slice<MarketState>('market', () => ({
  marketListings: [],
  listingCount: 0,
  marketSearch: '',
  loadedSearch: '',
  loadedMode: null,
  isLoadingMore: false,
  marketAgreements: [],
  marketLoading: false,
  marketError: '',
  openListing: null,
  lastListingId: '',
  openPurchaseId: '',
  openSaleId: '',
  showsDeals: false,
}));

const pageSize = 30;

/** The side on which the market is open, or null. */
export const openMode = (workspace: Workspace) => {
  const { activeTab, workspaceMode } = frame.of(workspace);
  return activeTab === 'marketplace' ? workspaceMode : null;
};

/** Returns what puts them into the market, in place of those from there on. */
async function loadListings(workspace: Workspace, from: number, limit = pageSize) {
  const search = market.of(workspace).marketSearch;
  const mode = openMode(workspace);
  const wanted = { search, from, limit };
  const { listings, count } = await (mode === 'business'
    ? listMarketListingsForSeller(workspace.me, wanted)
    : listActiveMarketListings(wanted));
  return () => {
    const now = market.of(workspace);
    // Another search follows.
    if (now.marketSearch !== search || openMode(workspace) !== mode) return;
    const isSameList = now.loadedSearch === search && now.loadedMode === mode;
    const others = isSameList ? now.marketListings : [];
    const loaded = new Set(listings.map(({ id }) => id));
    const isOther = ({ id }: BrovikMarketListing) => !loaded.has(id);
    market.change(workspace, {
      marketListings: [
        ...others.slice(0, from).filter(isOther),
        ...listings,
        ...others.slice(from + limit).filter(isOther),
      ],
      listingCount: count,
      loadedSearch: search,
      loadedMode: mode,
    });
  };
}

const keepError = (workspace: Workspace, error: unknown) =>
  market.change(workspace, {
    marketLoading: false,
    marketError: failureOf(error, 'Market data unavailable').message,
  });

async function loadMarketFeed(workspace: Workspace) {
  market.change(workspace, { marketLoading: true, marketError: '' });
  // As many as are shown, so that the list doesn't shrink under the finger.
  const shown = Math.max(pageSize, market.of(workspace).marketListings.length);
  const [showListings, marketAgreements] = await Promise.all([
    loadListings(workspace, 0, shown),
    listMarketAgreements(workspace.me),
  ]);
  return { showListings, marketAgreements };
}

export const marketFeed = loader({
  what: 'market',
  inputs(workspace) {
    const mode = openMode(workspace);
    return mode !== null && [mode];
  },
  load: loadMarketFeed,
  // An answer from before a step of a sale would take it back.
  changes: (workspace) => market.of(workspace).marketAgreements,
  take(workspace, { showListings, marketAgreements }) {
    showListings();
    market.change(workspace, { marketAgreements, marketLoading: false });
  },
  onFailure: keepError,
  // The server tells people only of what they may read. Buyers follow the listings by `marketChanges`.
  watch: (workspace) => ({
    brovik_market_agreements: '',
    ...(openMode(workspace) === 'business' && {
      brovik_market_listings: `seller_uid=eq.${workspace.me}`,
    }),
  }),
});

/** In milliseconds. */
const typingPause = 300;

/** Whether the server hasn't answered for the text in the search field yet. */
export const isSearching = ({ marketSearch, loadedSearch }: MarketState): boolean =>
  marketSearch.trim() !== loadedSearch.trim();

export const marketSearch: WorkspaceJob = {
  inputs(workspace) {
    const now = market.of(workspace);
    return openMode(workspace) !== null && isSearching(now) && [now.marketSearch];
  },
  start(workspace, isCurrent) {
    const timer = setTimeout(() => {
      market.change(workspace, { marketError: '' });
      loadListings(workspace, 0).then(
        (show) => isCurrent() && show(),
        (error) => isCurrent() && keepError(workspace, error),
      );
    }, typingPause);
    return () => clearTimeout(timer);
  },
};

export async function loadMoreListings(workspace: Workspace): Promise<void> {
  const now = market.of(workspace);
  const { length } = now.marketListings;
  if (now.isLoadingMore || isSearching(now) || length >= now.listingCount) return;
  market.change(workspace, { isLoadingMore: true, marketError: '' });
  try {
    const show = await loadListings(workspace, length);
    show();
  } catch (error) {
    keepError(workspace, error);
  } finally {
    // eslint-disable-next-line no-restricted-syntax -- It loads a page of a list, by itself.
    market.change(workspace, { isLoadingMore: false });
  }
}

/**
 * Shows a garment to a buyer. The server tells nobody of paused ones, so the list may still have some:
 * this asks whether the garment is there.
 */
export async function openListing(
  workspace: Workspace,
  listing: BrovikMarketListing,
): Promise<void> {
  const { id } = listing;
  market.change(workspace, { openListing: listing, lastListingId: id });
  const stored = await findActiveMarketListing(id).catch((error) => {
    // The request to buy it asks again.
    console.warn('[Brovik] listing not read', error);
    return listing;
  });
  if (market.of(workspace).openListing?.id !== id) return;
  market.change(workspace, { openListing: stored });
  if (stored) return;
  market.change(workspace, ({ marketListings, listingCount }) => ({
    marketListings: marketListings.filter((each) => each.id !== id),
    listingCount: listingCount - 1,
  }));
  const message = `${listing.title} is not on offer any more.`;
  workspaceAlert(workspace, 'info', 'Market Listing', message);
}
