import { filled, mapFields } from '../mapping/choices';
import type { BrovikMarketAgreement } from '../showcase/market';
import type { BrovikOrder } from '../work/orders';
import type { TransactionType } from './evidence';

/** An order, or a sale of the market. */
export type Transaction = BrovikOrder | BrovikMarketAgreement;

const text = (...names: string[]) => filled(...names).text();

/** An order or a purchase of the market, whose extras are the listing as it was sold. */
const summary = {
  reference: text('serialNo', 'jobRef', 'id'),
  garment: filled('garmentType', '.garmentType', '.title', 'title').or('—'),
  businessName: filled('businessName', '.businessName').or('—'),
};

const references = {
  paymentReference: text('cofraReference'),
  deliveryReference: text('deliveryReference'),
};

const parties = {
  order: {
    ...references,
    orderId: text('id'),
    orderReference: text('serialNo', 'id'),
    sellerUid: text('businessUid'),
    buyerUid: text('clientUid'),
    businessId: text('businessUid'),
  },
  market: {
    ...references,
    marketAgreementId: text('id'),
    marketListingId: text('listingId'),
    sellerUid: text('sellerUid'),
    buyerUid: text('buyerUid'),
    businessId: text('.shopId'),
  },
};

const listingOf = (transaction: Transaction) =>
  'listingSnapshot' in transaction ? transaction.listingSnapshot : {};

export const summaryOf = (transaction: Transaction) =>
  mapFields(summary, transaction, listingOf(transaction));

/** Whose it is. The server checks this. */
export const partiesOf = (type: TransactionType, transaction: Transaction) =>
  mapFields(parties[type], transaction, listingOf(transaction));
