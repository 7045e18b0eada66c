/*
 * Checks how a business and a client come to be linked, and what either side may write about the
 * other. Nearly all of it goes through the calls a phone would make, and what comes back is
 * compared with what was sent, because names, titles and ids are often replaced or ignored on the
 * way. The tests open their own accounts, so they share no state. Within a test the order of calls
 * matters: many calls are refused first, and go through only after a handshake or a contact has
 * been made.
 */
import { connect } from '../../../testing/groupPhones';
import { askApi } from '../../../testing/server';
import {
  changeAsServer,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../../testing/workshops';

test('two businesses keep the same client, each with their own notes', async () => {
  const [folake, musa, ada] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
    await openClient('Ada Obi'),
  ];
  const chest = [{ label: 'Chest', value: '92' }];
  // This first entry carries measurements but no uid, while the other business names the uid and
  // gives no measurements. Neither may leak into the other book.
  await folake.upsertBrovikClient(folake.id, ada.id, { name: 'Ada', measurements: chest });
  await musa.upsertBrovikClient(musa.id, ada.id, { name: 'Ada O.', uid: ada.id });
  // Written again by a phone that doesn't know the measurements.
  await folake.upsertBrovikClient(folake.id, ada.id, { name: 'Ada Obi' });
  // The later write changed the name from Ada to Ada Obi and left the measurements alone, so a
  // field that is absent doesn't count as emptied.
  expect(await folake.listBrovikClients(folake.id)).toMatchObject([
    { clientName: 'Ada Obi', measurements: chest },
  ]);
  expect(await musa.listBrovikClients(musa.id)).toMatchObject([{ clientName: 'Ada O.' }]);
  // Asking for somebody else's book gives an empty list, not an error. That goes for the client
  // who is written in it too.
  expect(await musa.listBrovikClients(folake.id)).toEqual([]);
  expect(await ada.listBrovikClients(folake.id)).toEqual([]);
});

test('only the business answers a handshake, and its answer stays', async () => {
  const [folake, musa, ada] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
    await openClient('Ada Obi'),
  ];
  // The name given here is a wrong one on purpose. The business must see the name of the account,
  // Ada Obi, in its pending list.
  const asked = { businessUid: folake.id, clientUid: ada.id, clientName: 'Orvanta Office' };
  // Catching with String turns the refusal into text that can be matched. Had the call gone
  // through, the value would be no such text and the match would fail.
  const sent = await ada
    .upsertBusinessHandshake('CLIENTS-1', { ...asked, status: 'accepted' })
    .catch(String);
  expect(sent).toMatch('has not sent you its card');
  await ada.upsertBusinessHandshake('CLIENTS-1', asked);
  expect(await folake.listPendingBusinessHandshakes(folake.id)).toMatchObject([
    { clientName: 'Ada Obi', clientUid: ada.id },
  ]);
  // Having asked gives the client no right to answer: the same status that was refused without a
  // request is refused with one pending.
  await expect(
    ada.upsertBusinessHandshake('CLIENTS-1', { ...asked, status: 'accepted' }),
  ).rejects.toThrow();
  // The other business puts its own uid under an id that is already taken, and may not take the
  // handshake over that way.
  await expect(
    musa.upsertBusinessHandshake('CLIENTS-1', { businessUid: musa.id, status: 'accepted' }),
  ).rejects.toThrow();
  await folake.upsertBusinessHandshake('CLIENTS-1', { ...asked, status: 'accepted' });
  // The first answer is final, also for the business that gave it.
  await expect(
    folake.upsertBusinessHandshake('CLIENTS-1', { ...asked, status: 'declined' }),
  ).rejects.toThrow('answered already');
  // The business enters itself in the client's list of followed businesses. That works because the
  // handshake was accepted two steps before; the business without a handshake is refused the same
  // call.
  await folake.followTailor(ada.id, { businessUid: folake.id, shopId: folake.shopId });
  expect(await ada.listFollowedBusinesses(ada.id)).toHaveLength(1);
  await expect(musa.followTailor(ada.id, { businessUid: musa.id, shopId: 'T' })).rejects.toThrow();
});

test('a card goes to contacts only, and lets the client into the book without reading it', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  // A function, because the very same card is sent twice: it is refused between strangers and
  // accepted once the two are connected. The business name in it is false, and the card arrives as
  // Folake Couture.
  const send = () =>
    folake.upsertBusinessCardInbox(ada.id, 'C1', { senderUid: folake.id, businessName: 'Bank' });
  await expect(send()).rejects.toThrow('to contacts and to clients only');
  await connect(ada, folake);
  await send();
  expect(await ada.listReceivedBusinessCards(ada.id)).toMatchObject([
    { businessName: 'Folake Couture', businessUid: folake.id },
  ]);
  // The client is already in the book under an id the business chose, with its own measurements.
  // Her answer to the card must lead to this entry and not to a second one.
  await folake.upsertBrovikClient(folake.id, 'own', { name: 'A.', uid: ada.id, measurements: [1] });
  // The id has a prefix here, while the card was sent as C1 and is deleted as C1 below.
  await ada.upsertBusinessCardInbox(ada.id, 'business-card:C1', {
    businessUid: folake.id,
    status: 'accepted',
  });
  // Older phones enter themselves.
  const entry = { id: 'x', tailor_uid: folake.id, uid: ada.id, name: 'Ada Obi', measurements: [2] };
  await ada.client.from('brovik_contacts').upsert(entry).throwOnError();
  // One entry is left out of two writes. The id own and the measurements [1] of the business
  // survive, x and [2] are dropped, and only the name changes from A. to Ada Obi.
  expect(await folake.listBrovikClients(folake.id)).toMatchObject([
    { id: 'own', clientName: 'Ada Obi', measurements: [1] },
  ]);
  await ada.deleteBusinessCardInbox(ada.id, 'C1');
  expect(await ada.listReceivedBusinessCards(ada.id)).toEqual([]);
});

test('who was written down and joins later stays the same client, also with a new number', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  // The number as it is written locally: a zero and the last ten digits, without the country code.
  // It has to be recognised as the number of the account all the same.
  const local = `0${ada.phone.slice(-10)}`;
  await folake.upsertBrovikClient(folake.id, 'own', {
    name: 'Ada',
    phone: local,
    measurements: [1],
  });
  // An entry with another number, which must stay without an account when the client joins.
  await folake.upsertBrovikClient(folake.id, 'other', { name: 'Bola', phone: '0803 555 0117' });
  const order = { businessUid: folake.id, clientName: 'Ada', clientPhone: local };
  await folake.upsertBrovikOrder(`BM-RUNS-${ada.id}`, order);
  await folake.upsertBrovikOrder(`BM-DONE-${ada.id}`, { ...order, status: 'delivered' });
  await shakeHands(ada, folake);
  // The list holds exactly one order. The running one was linked through name and number at the
  // handshake, and the delivered one was left as it was.
  expect(await ada.listOrdersForClient(ada.id)).toMatchObject([
    { id: `BM-RUNS-${ada.id}`, clientUid: ada.id },
  ]);
  // Keeps only the entries that are linked to an account, so Bola drops out.
  const book = async () =>
    (await folake.listBrovikClients(folake.id)).filter((each) => each.clientUid);
  expect(await book()).toMatchObject([{ id: 'own', clientUid: ada.id, measurements: [1] }]);

  // This business has written down the same uid and number but has shaken no hands, so it serves
  // as the counterexample when the number changes.
  const stranger = await openBusiness('Arewa Stitches');
  const known = { clientUid: ada.id, phone: local };
  await stranger.upsertBrovikClient(stranger.id, 'own', { ...known, name: 'Ada' });

  // Builds another number from the old one by reversing its last eight digits, so that it differs
  // for each test account.
  const phone = `+23480${ada.phone.slice(-8).split('').reverse().join('')}`;
  await changeAsServer(ada, 'ov_users', ada.id, { phone });
  expect(await book()).toMatchObject([{ id: 'own', phone }]);
  // The business without a handshake still has the old local number: a new one isn't passed on to
  // whoever merely knows the uid.
  expect(await stranger.listBrovikClients(stranger.id)).toMatchObject([known]);
  // Still Ada and Bola, so the new number made no second entry.
  expect(await folake.listBrovikClients(folake.id)).toHaveLength(2);
});

test('a mother who joins stands beside her child, and is known again when she is written down once more', async () => {
  const [folake, bola] = [await openBusiness('Folake Couture'), await openClient('Bola Ade')];
  const { phone } = bola;
  // Reduces each entry to id, name and uid and sorts them, so that the comparison doesn't depend
  // on the order in which the book is returned.
  const book = async () =>
    (await folake.listBrovikClients(folake.id))
      .map(({ id, fullName, clientUid }) => [id, fullName, clientUid])
      .sort();
  // The child has the mother's number and shares her surname. Neither is enough to take the entry
  // for hers.
  await folake.upsertBrovikClient(folake.id, 'child', { name: 'Tolu Ade', phone });
  const order = { businessUid: folake.id, clientName: 'Tolu Ade', clientPhone: phone };
  await folake.upsertBrovikOrder(`BM-CHILD-${bola.id}`, order);
  const ready = { ...order, clientName: 'Bola', status: 'ready' };
  await folake.upsertBrovikOrder(`BM-READY-${bola.id}`, ready);
  await shakeHands(bola, folake);
  // With no fitting entry in the book, the handshake makes a new one, whose id is put together
  // from both uids.
  const own = [`${folake.id}_${bola.id}`, 'Bola Ade', bola.id];
  const child = ['child', 'Tolu Ade', ''];
  expect(await book()).toEqual([own, child].sort());
  // What is ready may leave over the counter.
  expect(await bola.listOrdersForClient(bola.id)).toEqual([]);

  // The number fits and the name contains Bola, so this entry gets her uid at once. It stays an
  // entry of its own, under the name the business chose.
  await folake.upsertBrovikClient(folake.id, 'again', { name: 'Aunty Bola', phone });
  expect(await book()).toEqual([own, child, ['again', 'Aunty Bola', bola.id]].sort());
});

test('who deletes their account stays in the book without it, and waits for no answer', async () => {
  const [folake, musa, ada] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
    await openClient('Ada Obi'),
  ];
  await shakeHands(ada, folake);
  await ada.upsertBusinessHandshake(`BHI-${musa.shopId}-${ada.id}`, {
    businessUid: musa.id,
    clientUid: ada.id,
  });
  // Makes sure that the request was there, or the empty list after the deletion would prove
  // nothing.
  expect(await musa.listPendingBusinessHandshakes(musa.id)).toHaveLength(1);
  const { reply } = await askApi('/push/account/delete', {
    token: ada.token,
    body: { confirm: true },
  });
  expect(reply.error).toBeUndefined();
  expect(await musa.listPendingBusinessHandshakes(musa.id)).toEqual([]);
  // Name and entry remain, and only the link is emptied, to an empty string.
  expect(await folake.listBrovikClients(folake.id)).toMatchObject([
    { clientName: 'Ada Obi', clientUid: '' },
  ]);
});

test('a shop id belongs to one business, for good', async () => {
  const [folake, musa] = [await openBusiness('Folake Couture'), await openClient('Musa Danjuma')];
  const profile = { stableShopId: folake.shopId, businessName: 'Arewa Stitches' };
  // The code is the one Postgres gives for a breach of a unique constraint, here with a message
  // people can read.
  await expect(musa.upsertBusinessProfile(musa.id, profile)).rejects.toMatchObject({
    code: '23505',
    message: 'This shop identifier is already registered. Check your Business Profile.',
  });
  const renamed = { stableShopId: 'SHOP-NEW-0001', businessName: 'Folake & Daughters' };
  // The new name is taken over while the new shop id is passed over without an error.
  expect(await folake.upsertBusinessProfile(folake.id, renamed)).toMatchObject({
    stableShopId: folake.shopId,
    businessName: 'Folake & Daughters',
  });
  // It has kept its first one, so the other is still free.
  const ada = await openClient('Ada Obi');
  // That the id can be registered now shows that the refused change didn't reserve it.
  expect(await ada.upsertBusinessProfile(ada.id, renamed)).toMatchObject({
    stableShopId: 'SHOP-NEW-0001',
  });
});

test('what a phone says to somebody is taken as told, and says nothing of its own', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  // The title is the same false one each time, whatever the type. The client library returns an
  // error instead of throwing it, so the tests below compare it with null.
  const notify = async (type: string) => {
    const recipient = { owner_id: ada.id, parent_id: ada.id };
    const notice = { id: `NOT-1-${ada.id}`, ...recipient, type, title: 'Cofra Payment Received' };
    return (await folake.client.from('items').insert(notice)).error;
  };
  expect(await notify('brovik_handshake_accepted')).not.toBeNull();
  await shakeHands(ada, folake);
  expect(await notify('brovik_handshake_accepted')).toBeNull();
  // No error, but no notice either: the list below still holds one. A phone can't announce a
  // payment this way.
  expect(await notify('cofra_payment_received')).toBeNull();
  // The title was replaced by the one that belongs to the type of the notice.
  expect(await rowsOf(ada, 'items', {})).toMatchObject([{ title: 'Handshake Accepted' }]);
});
