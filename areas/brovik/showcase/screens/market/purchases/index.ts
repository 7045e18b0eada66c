import type { PurchaseViews } from '../purchaseViews';

export const purchaseViews: PurchaseViews = {};
