import { PlainFailure } from '@/base/failure';
import { type Fields, isoTime } from '@/base/fields';
import { columnOf, columnsEach, filled, mapFields } from '../mapping/choices';
import { addRowOnce, changeRow, findRow } from '../mapping/rows';
import {
  agreementsTable,
  type BrovikMarketAgreement,
  brovikMarketAgreementFromRow,
} from './market';

/** The sale that a request has led to. */
export async function findAgreementOfRequest(
  requestId: string,
): Promise<BrovikMarketAgreement | null> {
  const row = await findRow(agreementsTable, { where: { request_id: requestId } });
  return row && brovikMarketAgreementFromRow(row);
}

const saleRow = {
  ...columnsEach('id requestId listingId sellerUid buyerUid', (name) => filled(name).text()),
  delivery_fee: filled('deliveryFee').number(),
  vat_enabled: filled('vatEnabled').flag(),
};

/**
 * Concludes a sale. Price, charges and delivery are those that both sides have agreed on; of a garment
 * with a fixed price, the seller says here what its delivery costs. There is one sale for a request: if another
 * phone has concluded it meanwhile, it is that one.
 */
export const createMarketAgreement = async (fields: Fields): Promise<BrovikMarketAgreement> =>
  brovikMarketAgreementFromRow(
    await addRowOnce(agreementsTable, mapFields(saleRow, fields), ['request_id']),
  );

/** What the seller adds to a sale. Payment and receipt are the server's. */
interface AgreementChanges {
  fulfilmentStatus?: 'packaged' | 'in_transit';
  /** In milliseconds. */
  packagedAt?: number;
  inTransitAt?: number;
  packagingEvidenceId?: string;
}

export async function updateMarketAgreementState(
  id: string,
  changes: AgreementChanges,
): Promise<BrovikMarketAgreement> {
  const columns = Object.entries({ ...changes, updatedAt: Date.now() }).map(([name, value]) => [
    columnOf(name),
    typeof value === 'number' ? isoTime(value) : value,
  ]);
  const row = await changeRow(agreementsTable, { id }, Object.fromEntries(columns));
  if (!row) throw new PlainFailure('This sale isn’t there any more.');
  return brovikMarketAgreementFromRow(row);
}
