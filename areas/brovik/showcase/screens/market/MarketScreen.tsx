import { type ComponentType, createElement } from 'react';

import { frame } from '../../../workspace/frame';
import { useSlice } from '../../../workspace/screens/useWorkspace';
import { listingForms } from '../../listings/listingForm';
import { market } from '../../listings/market';
import { MarketListingForm } from './form/MarketListingForm';
import { MarketBrowse } from './MarketBrowse';
import { MarketListingDetail } from './MarketListingDetail';
import { purchaseViews } from './purchases';

const views = {
  browse: MarketBrowse,
  listing_form: MarketListingForm,
  purchase: purchaseViews.purchase,
  listing: MarketListingDetail,
} satisfies Record<string, ComponentType | undefined>;

/** Ready-made garments: a business lists its own, and clients find those of all. */
export function MarketScreen() {
  const isBusiness = useSlice(frame, (now) => now.workspaceMode === 'business');
  const sellerView = useSlice(listingForms, (now) => now.marketView);
  const buyerView = useSlice(market, ({ openPurchaseId, openListing }) =>
    openPurchaseId ? 'purchase' : openListing ? 'listing' : 'browse',
  );
  return createElement(views[isBusiness ? sellerView : buyerView] ?? MarketBrowse);
}
