/*
 * Gathers the purchase, request, sales and interest screens into one object typed as
 * `PurchaseViews`, so whoever takes that object needn't import the single screens.
 */
import type { PurchaseViews } from '../purchaseViews';
import { BuyerInterestCount } from './BuyerInterest';
import { MarketPurchaseDetail } from './MarketPurchaseDetail';
import { MarketPurchases } from './MarketPurchases';
import { MarketSales } from './MarketSales';
import { PurchaseRequest } from './PurchaseRequest';

export const purchaseViews: PurchaseViews = {
  purchase: MarketPurchaseDetail,
  request: PurchaseRequest,
  purchases: MarketPurchases,
  sales: MarketSales,
  interest: BuyerInterestCount,
};
