/*
 * Gathers the showcase's state slices, background jobs, purchase acceptance and navigation targets
 * into the one object by which the workspace takes them in.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { catalog, catalogLoader, storageLoader } from './catalog';
import { entryForm } from './entryForm';
import { marketChanges } from './listings/followMarket';
import { listingForms } from './listings/listingForm';
import { market, marketFeed, marketSearch } from './listings/market';
import { openPurchase, openSale } from './purchases/agreements';
import { purchaseAcceptance } from './purchases/concludeSale';
import { purchaseChoices } from './purchases/purchaseRequest';
import { tailorWorks } from './tailorCatalog';

export const showcase: WorkspaceRoom = {
  slices: [catalog, entryForm, market, listingForms, purchaseChoices, tailorWorks],
  jobs: [catalogLoader, storageLoader, marketFeed, marketSearch, marketChanges],
  acceptances: { purchase: purchaseAcceptance },
  targets: {
    // Without an id nothing is opened. Buyer and seller reach a sale through different functions,
    // hence two targets.
    individual_market: (workspace, id) => id && openPurchase(workspace, id),
    business_market: (workspace, id) => id && openSale(workspace, id),
  },
};
