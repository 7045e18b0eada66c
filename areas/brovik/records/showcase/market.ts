import { type Fields, fieldsOf, isoTime, numberOf, textOf, timeOf } from '@/base/fields';
import { listMarket } from '@/contract/tailoringSearches';
import { runProcedure } from '@/server/runProcedure';
import { changesSince } from '../mapping/changes';
import {
  filled,
  given,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
  sameNames,
} from '../mapping/choices';
import { changeRow, findRow, listPage, listRows, saveRow } from '../mapping/rows';
import { askedGarmentOf } from './askedGarment';

/** Garments on offer, and the sales that came of them. */
const listings = 'brovik_market_listings';
export const agreementsTable = 'brovik_market_agreements';

const listing = {
  ...sameNames({
    id: '',
    sellerUid: '',
    shopId: '',
    businessName: '',
    title: '',
    garmentType: '',
    description: '',
    sizeNote: '',
    colour: '',
    material: '',
    quantity: 0,
    pricingMode: 'negotiable',
    status: 'active',
    createdAt: null,
    updatedAt: null,
  }),
  globalFabricId: filled('global_fabric_id', '.globalFabricId').or(''),
  media: listIn('media'),
  /** In naira. 0 if there is none. */
  askingPrice: filled('.askingPrice').number(),
  condition: filled('.condition').or(''),
  marketSizePreset: filled('.marketSizePreset').or(''),
  marketMeasurementUnit: filled('.marketMeasurementUnit').or('in'),
  marketMeasurements: objectIn('.marketMeasurements').change(
    (sizes): Readonly<Record<string, string>> =>
      Object.fromEntries(Object.entries(sizes ?? {}).map(([name, size]) => [name, textOf(size)])),
  ),
  fitNote: filled('.fitNote').or(''),
  features: listIn<string>('.features'),
  inspectionNote: filled('.inspectionNote').or(''),
};

/** How far the seller would go down. Only they get it, with their own list. */
interface PriceLimits {
  minimumAcceptablePrice?: number | null;
  autoDeclineBelow?: number | null;
}

export type BrovikMarketListing = RecordOf<typeof listing> & PriceLimits;

export function brovikMarketListingFromRow(row: Fields): BrovikMarketListing {
  // Some servers give a list of one.
  const [limits] = [row.limits].flat();
  return { ...mapFields(listing, row, fieldsOf(row.metadata)), ...fieldsOf(limits) };
}

const trimmed = (name: string) => filled(name).text();
const trimmedOrNull = (name: string) => trimmed(name).change((text) => text || null);

const listingRow = {
  id: trimmed('id'),
  seller_uid: trimmed('sellerUid'),
  shop_id: filled('shopId').or(''),
  business_name: filled('businessName').or('Tailor Business'),
  title: trimmed('title'),
  garment_type: trimmed('garmentType'),
  description: trimmedOrNull('description'),
  size_note: trimmedOrNull('sizeNote'),
  colour: trimmedOrNull('colour'),
  material: trimmedOrNull('material'),
  global_fabric_id: filled('globalFabricId', 'global_fabric_id'),
  media: listIn('media'),
  pricing_mode: filled('pricingMode', '.pricingMode').or('bargainable'),
  status: filled('status').or('active'),
  metadata: objectIn('metadata').or({}),
  updated_at: filled<unknown>('updatedAt').change((time) => isoTime(timeOf(time) || Date.now())),
};

const wholeStock = (quantity: unknown) => Math.max(0, Math.trunc(numberOf(quantity)));

function listingRowOf(fields: Fields): Fields {
  const row = mapFields(listingRow, fields, fieldsOf(fields.metadata));
  return fields.quantity === undefined ? row : { ...row, quantity: wholeStock(fields.quantity) };
}

/**
 * Without a quantity, the stock stays as it is: every sale lowers it on the server, and this phone may
 * not have heard of it yet. Of a listing that is there, only what was changed since its `earlier` states counts.
 */
export async function upsertMarketListing(
  fields: Fields,
  earlier?: readonly (Fields | null)[],
): Promise<BrovikMarketListing> {
  const row = listingRowOf(fields);
  if (!row.id || !row.seller_uid) throw new Error('Market listing id and seller are required');
  const changes = earlier && {
    changedFields: changesSince(earlier, fields, listingRowOf, 'metadata'),
  };
  const metadata = { ...fieldsOf(row.metadata), ...changes };
  return brovikMarketListingFromRow(await saveRow(listings, { ...row, metadata }));
}

/** Offers a garment, or keeps it back. Null if it isn't the person's own. */
export async function updateMarketListingStatus(
  id: string,
  status: 'active' | 'paused',
): Promise<BrovikMarketListing | null> {
  const changes = { status, updated_at: new Date().toISOString() };
  const row = await changeRow(listings, { id }, changes);
  return row && brovikMarketListingFromRow(row);
}

interface ListingsWanted {
  /** Words that are in the listings' texts. */
  search?: string;
  /** Skips so many, as they have been loaded before. */
  from?: number;
  limit?: number;
}

interface MarketListings {
  listings: BrovikMarketListing[];
  /** Of all that the search finds. Above 1000 it may only say that there are more. */
  count: number;
}

const searched = ['title', 'garment_type', 'business_name', 'material', 'size_note'];

export async function listActiveMarketListings({
  search = '',
  from = 0,
  limit = 250,
}: ListingsWanted): Promise<MarketListings> {
  const wanted = { p_search: search, p_from: from, p_limit: limit };
  const found = await runProcedure(listMarket, wanted);
  return { ...found, listings: found.listings.map(brovikMarketListingFromRow) };
}

const offered = { status: 'active' };
const inStock: [string, 'gt', number][] = [['quantity', 'gt', 0]];

/** Null if it isn't on offer any more. */
export async function findActiveMarketListing(id: string): Promise<BrovikMarketListing | null> {
  const row = await findRow(listings, { where: { id, ...offered }, conditions: inStock });
  return row && brovikMarketListingFromRow(row);
}

/** Also those that are paused or sold out, and how far the seller would go down with the price. */
export async function listMarketListingsForSeller(
  sellerUid: string,
  { search = '', from = 0, limit = 250 }: ListingsWanted = {},
): Promise<MarketListings> {
  const wanted = {
    where: { seller_uid: sellerUid },
    columns: ['*', 'limits:brovik_market_limits(minimumAcceptablePrice,autoDeclineBelow)'],
    search: { columns: searched, text: search },
    newest: 'updated_at',
    sorted: ['id'],
    limit,
  };
  const { rows, count } = await listPage(listings, wanted, from);
  return { listings: rows.map(brovikMarketListingFromRow), count };
}

const agreement = {
  ...sameNames({
    id: '',
    requestId: '',
    listingId: '',
    sellerUid: '',
    buyerUid: '',
    proposalVersion: 0,
    agreedGarmentAmount: 0,
    deliveryMethod: 'pickup',
    deliveryAddress: '',
    deliveryFee: 0,
    vatPercent: 0,
    vatAmount: 0,
    vanticPercent: 0,
    vanticAmount: 0,
    dgcPercent: 0,
    dgcAmount: 0,
    totalAmount: 0,
    policySnapshot: {} as Fields,
    proposalHistory: [] as Fields[],
    paymentStatus: 'unpaid',
    fulfilmentStatus: 'awaiting_payment',
    piId: null,
    piNo: null,
    cofraReference: null,
    packagingEvidenceId: null,
    receiptEvidenceId: null,
    receiptEligibilityStartedAt: null,
    receiptSource: null,
    receiptFallbackAt: null,
    receiptFallbackSource: null,
    receiptFallbackProof: {} as Fields,
    receiptConfirmedAt: null,
    acceptedAt: null,
    packagedAt: null,
    inTransitAt: null,
    receivedAt: null,
    deliveredAt: null,
    createdAt: null,
    updatedAt: null,
  }),
  listingSnapshot: objectIn('listing_snapshot').or<Fields>({}).change(askedGarmentOf),
  vatEnabled: filled('vat_enabled').flag(),
  fullPaymentRequired: given<unknown>('full_payment_required').change((value) => value !== false),
  disputeEligibilityExpiryTimestamp: filled('dispute_eligibility_expires_at'),
  returnEligibilityExpiryTimestamp: filled('return_eligibility_expires_at'),
};

export type BrovikMarketAgreement = RecordOf<typeof agreement>;

export const brovikMarketAgreementFromRow = (row: Fields): BrovikMarketAgreement =>
  mapFields(agreement, row);

export async function listMarketAgreements(
  userId: string,
  limit = 250,
): Promise<BrovikMarketAgreement[]> {
  const either = { columns: ['seller_uid', 'buyer_uid'], is: userId };
  const rows = await listRows(agreementsTable, { either, newest: 'updated_at', limit });
  return rows.map(brovikMarketAgreementFromRow);
}
