/*
 * Sets the scene for tests of the tailoring workspace: three accounts, an open workspace for two
 * of them, and one listing. `folake`, `musa` and `ada` carry the record functions of their first
 * phones, while `tailor` and `client` are second phones of Folake and Ada, with other modules and
 * a store of their own. What is done on one phone therefore reaches another through the server,
 * and tests have to wait for it. The accounts come first, because a workspace opens for a person
 * who is already signed up.
 */
import { until } from './waiting';
import { openBusiness, openClient } from './workshops';
import { openWorkspacePhone } from './workspacePhone';

/** What people do in the tailoring workspace. */
const loadPhone = () => ({
  ...(require('@/areas/brovik/clients/handshakes/businessHandshakes') as typeof import('@/areas/brovik/clients/handshakes/businessHandshakes')),
  ...(require('@/areas/brovik/clients/handshakes/findTailor') as typeof import('@/areas/brovik/clients/handshakes/findTailor')),
  ...(require('@/areas/brovik/clients/handshakes/sendCard') as typeof import('@/areas/brovik/clients/handshakes/sendCard')),
  ...(require('@/areas/brovik/clients/measurements/ownMeasurements') as typeof import('@/areas/brovik/clients/measurements/ownMeasurements')),
  ...(require('@/areas/brovik/clients/book/colleagues') as typeof import('@/areas/brovik/clients/book/colleagues')),
  ...(require('@/areas/brovik/money/sendProforma') as typeof import('@/areas/brovik/money/sendProforma')),
  ...(require('@/areas/brovik/orders/changeOrder') as typeof import('@/areas/brovik/orders/changeOrder')),
  ...(require('@/areas/brovik/orders/orders') as typeof import('@/areas/brovik/orders/orders')),
  ...(require('@/areas/brovik/partners/offers') as typeof import('@/areas/brovik/partners/offers')),
  ...(require('@/areas/brovik/partners/subletDesk') as typeof import('@/areas/brovik/partners/subletDesk')),
  ...(require('@/areas/brovik/records/people/partnerships') as typeof import('@/areas/brovik/records/people/partnerships')),
  ...(require('@/areas/brovik/proof/ratings') as typeof import('@/areas/brovik/proof/ratings')),
  ...(require('@/areas/brovik/records/proof/ratings') as typeof import('@/areas/brovik/records/proof/ratings')),
  ...(require('@/areas/brovik/requests/jobRequests') as typeof import('@/areas/brovik/requests/jobRequests')),
  ...(require('@/areas/brovik/requests/businessTerms') as typeof import('@/areas/brovik/requests/businessTerms')),
  ...(require('@/areas/brovik/requests/requestMedia') as typeof import('@/areas/brovik/requests/requestMedia')),
  ...(require('@/areas/brovik/records/people/businessProfiles') as typeof import('@/areas/brovik/records/people/businessProfiles')),
  ...(require('@/areas/brovik/requests/requestForm') as typeof import('@/areas/brovik/requests/requestForm')),
  ...(require('@/areas/brovik/requests/sendRequest') as typeof import('@/areas/brovik/requests/sendRequest')),
  ...(require('@/areas/brovik/showcase/catalog') as typeof import('@/areas/brovik/showcase/catalog')),
  ...(require('@/areas/brovik/showcase/entryForm') as typeof import('@/areas/brovik/showcase/entryForm')),
  ...(require('@/areas/brovik/showcase/entryMedia') as typeof import('@/areas/brovik/showcase/entryMedia')),
  ...(require('@/areas/brovik/showcase/listings/listingMedia') as typeof import('@/areas/brovik/showcase/listings/listingMedia')),
  ...(require('@/areas/brovik/showcase/listings/listingForm') as typeof import('@/areas/brovik/showcase/listings/listingForm')),
  ...(require('@/areas/brovik/showcase/listings/saveListing') as typeof import('@/areas/brovik/showcase/listings/saveListing')),
  ...(require('@/areas/brovik/showcase/purchases/purchaseRequest') as typeof import('@/areas/brovik/showcase/purchases/purchaseRequest')),
  ...(require('@/areas/brovik/workspace/business/business') as typeof import('@/areas/brovik/workspace/business/business')),
  ...(require('@/areas/brovik/workspace/frame') as typeof import('@/areas/brovik/workspace/frame')),
  ...(require('@/areas/brovik/workspace/unsent') as typeof import('@/areas/brovik/workspace/unsent')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
});

/** Two businesses and a client, a phone of the first and one of the client, and a garment on the market. */
export async function openTailoring() {
  // Opened one after the other, in this order. In a fresh module registry, Folake's shop id thus
  // ends in 1001 and Musa's in 1002. Both profiles are stored before any workspace opens. Musa
  // gets no workspace, only the records.
  const [folake, musa, ada] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
    await openClient('Ada Obi'),
  ];
  // `loadPhone` runs once for each phone, in that phone's registry, so the two share no module
  // state. It spreads all exports into one object: where two modules export the same name, the
  // later one wins, and `workspace` and `supabase` from `openWorkspacePhone` win over both.
  const tailor = await openWorkspacePhone(folake, 'business', loadPhone);
  const client = await openWorkspacePhone(ada, 'individual', loadPhone);
  // Opening a workspace doesn't wait for its data. Without this, a test could act on a business
  // that is still loading. Only the tailor's is awaited, so a test that relies on the client's
  // data waits for that itself.
  await until(tailor.workspace, () => tailor.businessLoader.hasLoaded(tailor.workspace));
  // Written through Folake's records and not on `tailor`, so its workspace may not show the
  // listing yet when this returns. The id contains the account's, which is new on each call, so
  // that several scenes on one server don't overwrite each other's listing.
  const listing = await folake.upsertMarketListing({
    ...{ id: `MKT-${folake.id}-1`, sellerUid: folake.id, title: 'Adire Gown', quantity: 1 },
    ...{ pricingMode: 'fixed', metadata: { askingPrice: 200 } },
  });
  return { folake, musa, ada, tailor, client, listing };
}

export type Tailoring = Awaited<ReturnType<typeof openTailoring>>;
