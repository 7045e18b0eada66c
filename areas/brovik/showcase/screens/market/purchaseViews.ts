import type { ComponentType } from 'react';

import type { BrovikMarketListing } from '../../../records/showcase/market';

/** What the market shows of buying and selling. Each part says nothing if there is nothing to show. */
export interface PurchaseViews {
  /** Covers the market while `openPurchaseId` is set. */
  purchase?: ComponentType;
  /** Below a listing's facts: how a buyer asks for it. */
  request?: ComponentType<{ listing: BrovikMarketListing }>;
  /** Below the listings on offer: what the person has bought. */
  purchases?: ComponentType;
  /** Below a seller's listings: who asks for them, and what was sold. */
  sales?: ComponentType;
  /** Beside "List Garment": how many ask. */
  interest?: ComponentType;
}
