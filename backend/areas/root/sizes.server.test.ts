/*
 * Checks that the database refuses what has become too large, be it written at once, gathered in
 * one row over several requests, or passed on into another person's book.
 */
import { openBusiness, openClient, rowsOf, shakeHands } from '../../testing/workshops';

/** Two letters, and four bytes. */
const thread = '🧵';

test('what phones write has an end in bytes, also what the server adds up for them', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  const listing = { id: `MKT-${folake.id}`, sellerUid: folake.id, title: 'Gown', quantity: 1 };
  // Each field has 20,000 * 4 = 80,000 bytes. Two make 160,000 and pass; the third would bring the
  // row to 240,000, though its own request is no larger than the others.
  const add = (field: string) =>
    folake.client.from('brovik_market_listings').upsert({
      id: listing.id,
      seller_uid: folake.id,
      metadata: { changedFields: [field], [field]: thread.repeat(20_000) },
    });
  await folake.upsertMarketListing(listing);
  expect((await add('first')).error).toBeNull();
  expect((await add('second')).error).toBeNull();
  // Each time little is written, and the row keeps all of it.
  expect((await add('third')).error?.code).toBe('PT413');

  // That is 240,000 bytes at once, but only 120,000 by JavaScript's `length`.
  const event = { id: ada.id, actorUid: ada.id, metadata: { note: thread.repeat(60_000) } };
  expect((await ada.client.from('commander_audit_events').insert(event)).error?.code).toBe('PT413');

  // A client gets into the business's book by a procedure.
  await shakeHands(ada, folake);
  const handshake = { client_phone: '1'.repeat(400) };
  const change = await ada.client
    .from('brovik_business_handshakes')
    .update(handshake)
    .eq('client_uid', ada.id);
  expect(change.error?.message).toMatch('too long');
  // The refused update leaves the book with its one contact.
  expect(await rowsOf(folake, 'brovik_contacts', {})).toHaveLength(1);
});
