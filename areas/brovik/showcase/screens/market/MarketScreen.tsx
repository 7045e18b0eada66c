/*
 * Chooses the market view to show from three pieces of state: the workspace mode, the listing
 * form's view and the market's own fields. There is no stack of screens here; other code sets or
 * clears a field such as openListing, and the next render shows the matching component.
 */
import { createElement } from 'react';

import { frame } from '../../../workspace/frame';
import { useSlice } from '../../../workspace/screens/useWorkspace';
import { listingForms } from '../../listings/listingForm';
import { market } from '../../listings/market';
import { MarketListingForm } from './form/MarketListingForm';
import { MarketBrowse } from './MarketBrowse';
import { MarketListingDetail } from './MarketListingDetail';
import { MarketDeals } from './purchases/MarketDeals';
import { MarketPurchaseDetail } from './purchases/MarketPurchaseDetail';
import { MarketSaleDetail } from './purchases/MarketSales';

const views = {
  browse: MarketBrowse,
  form: MarketListingForm,
  listing: MarketListingDetail,
  deals: MarketDeals,
  sale: MarketSaleDetail,
  purchase: MarketPurchaseDetail,
};

/** Ready-made garments: a business lists its own, and clients find those of all. */
export function MarketScreen() {
  const isBusiness = useSlice(frame, (now) => now.workspaceMode === 'business');
  const isWriting = useSlice(listingForms, (now) => now.marketView === 'listing_form');
  // The first match wins, so for a business the form covers an open sale. The mode is tested along
  // with each field: with openSaleId still set, a client passes that line and gets a purchase, a
  // listing, the deals or the browse view.
  const view = useSlice(market, (now): keyof typeof views => {
    if (isBusiness && isWriting) return 'form';
    if (isBusiness && now.openSaleId) return 'sale';
    if (!isBusiness && now.openPurchaseId) return 'purchase';
    if (!isBusiness && now.openListing) return 'listing';
    return now.showsDeals ? 'deals' : 'browse';
  });
  // Each view is a component type of its own, so a change of view unmounts the former one and its
  // local state is lost.
  return createElement(views[view]);
}
