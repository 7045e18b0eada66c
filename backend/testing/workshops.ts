/*
 * Opens accounts whose phones carry the tailoring records, and offers the steps and queries that
 * tests share. A business is a client with a profile and a shop id on top. Person and record
 * functions form one flat object, so a call such as `ada.upsertBusinessHandshake` acts as Ada.
 * `rowsOf` and `changeAsServer` go past these functions, straight to the database with the
 * person's client.
 */
import type { Fields } from '@/base/fields';
import { createPhone } from './phone';
import { type Person, signUpPerson } from './server';

let opened = 0;

/** A person's phone with the records of the tailoring workspace. */
export async function openClient(name: string) {
  const person = await signUpPerson(name);
  const records = await createPhone(person, () => ({
    ...(require('@/areas/brovik/records/people/businessProfiles') as typeof import('@/areas/brovik/records/people/businessProfiles')),
    ...(require('@/areas/brovik/records/people/clients') as typeof import('@/areas/brovik/records/people/clients')),
    ...(require('@/areas/brovik/records/people/following') as typeof import('@/areas/brovik/records/people/following')),
    ...(require('@/areas/brovik/records/people/handshakes') as typeof import('@/areas/brovik/records/people/handshakes')),
    ...(require('@/areas/brovik/records/people/staff') as typeof import('@/areas/brovik/records/people/staff')),
    ...(require('@/areas/brovik/records/work/jobRequests') as typeof import('@/areas/brovik/records/work/jobRequests')),
    ...(require('@/areas/brovik/records/work/orders') as typeof import('@/areas/brovik/records/work/orders')),
    ...(require('@/areas/brovik/records/money/invoices') as typeof import('@/areas/brovik/records/money/invoices')),
    ...(require('@/areas/wallet/receipts') as typeof import('@/areas/wallet/receipts')),
    ...(require('@/areas/brovik/records/showcase/market') as typeof import('@/areas/brovik/records/showcase/market')),
    ...(require('@/areas/brovik/records/showcase/catalogue') as typeof import('@/areas/brovik/records/showcase/catalogue')),
  }));
  // The records come last: an export named `id` or `client` would replace the person's own field.
  return { ...person, name, ...records };
}

export type Client = Awaited<ReturnType<typeof openClient>>;

/** The same for a business, with its profile. */
export async function openBusiness(name: string) {
  const owner = await openClient(name);
  opened += 1;
  // For an id that starts with `a1b2`, the first business gets `SHOP-A1B-1001`. The number keeps
  // shops apart whose ids begin alike.
  const shopId = `SHOP-${owner.id.slice(0, 3).toUpperCase()}-${String(1000 + opened)}`;
  await owner.upsertBusinessProfile(owner.id, { stableShopId: shopId, businessName: name });
  return { ...owner, shopId };
}

export type Business = Awaited<ReturnType<typeof openBusiness>>;

/** The client asks the business for a handshake, and it accepts. */
export async function shakeHands(client: Client, business: Business): Promise<void> {
  // Both sides write under this one id, so that the acceptance changes the client's request
  // instead of adding a second handshake. The client has to go first, as there is nothing to
  // accept before.
  const id = `BHI-${business.shopId}-${client.id}`;
  const asked = { businessUid: business.id, clientUid: client.id, shopId: business.shopId };
  await client.upsertBusinessHandshake(id, { ...asked, status: 'pending_business_acceptance' });
  await business.upsertBusinessHandshake(id, { ...asked, status: 'accepted' });
}

/** What the database's client returns for rows of a table, past the app's repositories. */
export async function rowsOf({ client }: Person, table: string, where: Fields): Promise<Fields[]> {
  // Rows have to equal `where` in all its fields. If none does, the result is an empty array and
  // not an error.
  const { data } = await client.from(table).select().match(where).throwOnError();
  return data;
}

/** As if the server had changed a row by itself, such as after a payment. */
export async function changeAsServer(
  { client }: Person,
  table: string,
  id: string,
  changes: Fields,
) {
  const given = { p_table: table, p_id: id, p_changes: changes };
  // The database client reports a refusal in its result. Without `throwOnError`, the test would go
  // on with an unchanged row.
  await client.rpc('change_as_server', given).throwOnError();
}
