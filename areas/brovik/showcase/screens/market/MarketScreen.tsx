import { type ComponentType, createElement } from 'react';

import { frame } from '../../../workspace/frame';
import { useSlice } from '../../../workspace/screens/useWorkspace';
import { market } from '../../listings/market';
import { MarketBrowse } from './MarketBrowse';
import { MarketListingDetail } from './MarketListingDetail';
import { purchaseViews } from './purchases';

const views = {
  purchase: purchaseViews.purchase,
  listing: MarketListingDetail,
} satisfies Record<string, ComponentType | undefined>;

/** Ready-made garments: a business lists its own, and clients find those of all. */
export function MarketScreen() {
  const isBusiness = useSlice(frame, (now) => now.workspaceMode === 'business');
  const opened = useSlice(market, ({ openPurchaseId, openListing }) => {
    if (isBusiness) return null;
    if (openPurchaseId) return 'purchase';
    return openListing && 'listing';
  });
  return createElement((opened && views[opened]) || MarketBrowse);
}
