import { watchRows } from '@/server/watchRows';
import {
  type BrovikMarketListing,
  brovikMarketListingFromRow,
} from '../../records/showcase/market';
import type { Workspace, WorkspaceJob } from '../../workspace/workspace.types';
import { isFound, isOnOffer } from './listing';
import { isSearching, market, openMode } from './market';

/** A burst of changes is shown at once. In milliseconds. */
const burst = 1500;

interface Change {
  listing: BrovikMarketListing;
  isNew: boolean;
}

function show(workspace: Workspace, changes: readonly Change[]): void {
  market.change(workspace, ({ marketListings: before, listingCount, marketSearch }) => {
    const changed = new Set(changes.map(({ listing }) => listing.id));
    const offered = changes.filter(
      ({ listing }) => isOnOffer(listing) && isFound(listing, marketSearch),
    );
    const marketListings = [
      ...offered.map(({ listing }) => listing).reverse(),
      ...before.filter(({ id }) => !changed.has(id)),
    ];
    const offeredIds = new Set(offered.map(({ listing }) => listing.id));
    const gone = before.filter(({ id }) => changed.has(id) && !offeredIds.has(id)).length;
    const added = offered.filter(({ isNew }) => isNew).length;
    return {
      marketListings,
      // Others may be on pages that aren't loaded yet.
      listingCount: Math.max(listingCount + added - gone, marketListings.length),
    };
  });
}

/**
 * Shows buyers the garments that change, as the server tells them: if each change led to a new request
 * from everybody who looks at the market, a full market would keep the server busy.
 */
export const marketChanges: WorkspaceJob = {
  inputs: (workspace) => openMode(workspace) === 'individual' && [],
  start(workspace) {
    let changes = new Map<string, Change>();
    let timer: ReturnType<typeof setTimeout> | undefined;
    function showLater(): void {
      timer ??= setTimeout(() => {
        timer = undefined;
        const now = market.of(workspace);
        // An answer that is on its way may be older.
        if (now.marketLoading || now.isLoadingMore || isSearching(now)) return showLater();
        show(workspace, [...changes.values()]);
        changes = new Map();
      }, burst);
    }
    const stop = watchRows({
      name: 'brovik_market',
      tables: { brovik_market_listings: '' },
      onChange(event, row) {
        // The server doesn't say which one was deleted. Opening it tells.
        if (event === 'DELETE') return;
        const listing = brovikMarketListingFromRow(row);
        const isNew = event === 'INSERT' || changes.get(listing.id)?.isNew === true;
        // The latest change is the last one.
        changes.delete(listing.id);
        changes.set(listing.id, { listing, isNew });
        showLater();
      },
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  },
};
