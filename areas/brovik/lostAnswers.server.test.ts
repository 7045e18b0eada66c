/*
 * Plays through things that people do on their phones while the server's answer gets lost, and
 * checks that doing them again has its effect once. Each case prepares the phones, sends while
 * answers to matching requests are lost, lets the person go on in some way, and sends again as
 * usual. Then the rows on the server are compared with what the case expects. Shared parts such as
 * `listing` or `offer` are spread into several cases, which replace single steps of them. The test
 * at the end loses something else: the loading of the lists after an offer has arrived.
 */
import { connect } from '@/backend/testing/groupPhones';
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { onBothRoads } from '@/backend/testing/roads';
import { openTailoring, type Tailoring } from '@/backend/testing/tailoringPhones';
import { until } from '@/backend/testing/waiting';
import { changeAsServer, rowsOf, shakeHands } from '@/backend/testing/workshops';
import { closePhones } from '@/backend/testing/workspacePhone';
import type { Fields } from '@/base/fields';

// Phones report the lost answers here, and pushes to people without a phone.
jest.spyOn(console, 'warn').mockImplementation();
jest.spyOn(console, 'log').mockImplementation();

afterEach(closePhones);

interface Case {
  what: string;
  /** Whose answers get lost. */
  of: RegExp;
  /**
   * Runs before answers get lost, so what it prepares arrives in the usual way.
   */
  begin?: (all: Tailoring) => unknown;
  /**
   * Called twice with the same phones: first while answers get lost, then again after `goOn`.
   */
  send: (all: Tailoring) => Promise<unknown>;
  /** What the person does before they send again. */
  goOn?: (all: Tailoring) => unknown;
  /** What the server has in the end. */
  rows: (all: Tailoring) => Promise<Fields[]>;
  /**
   * A function, since the identifiers of the people are known only once the phones are open. It
   * names just the fields that matter to the case.
   */
  expected: (all: Tailoring) => Fields[];
  /** What the person reads then. */
  shows?: (all: Tailoring) => boolean;
}

/**
 * Either name is enough for a request to match.
 */
const requests = /brovik_job_requests|job-request-create/;

const jobRequest = {
  of: requests,
  // The functions of a phone take the workspace as their first argument, so it is split off from
  // them here.
  begin({ client: { workspace, ...phone }, folake }: Tailoring) {
    phone.ownMeasurements.change(workspace, {
      individualMeasurements: [{ label: 'Waist', value: '88' }] as never,
    });
    phone.findTailor.change(workspace, { foundTailor: { ownerUid: folake.id } as never });
    phone.editRequest(workspace, { garmentType: 'Agbada', pieces: 1 });
  },
  // The first attempt may fail for want of an answer. Caught here, that can't end the test before
  // the second attempt; the rows tell whether it worked.
  send: ({ client }: Tailoring) => client.sendJobRequestToTailor(client.workspace).catch(() => {}),
  // Without a filter, so that a request made twice shows up as a second row.
  rows: ({ ada }: Tailoring) => rowsOf(ada, 'brovik_job_requests', {}),
};

/**
 * A purchase ends up in the same table as a request to a tailor, so it shares the pattern and the
 * rows.
 */
const purchase = {
  of: requests,
  send: ({ client, listing }: Tailoring) =>
    client.submitPurchaseInterest(client.workspace, listing),
  rows: jobRequest.rows,
};

const rating = {
  of: /brovik_submit_job_rating/,
  // The order has to exist before its status can be changed, and the handshake between the two
  // people comes before both.
  async begin({ folake, ada }: Tailoring) {
    const order = { id: `BM-${folake.id}`, clientUid: ada.id, status: 'ready', subtotal: 100 };
    await shakeHands(ada, folake);
    await folake.upsertBrovikOrder(order.id, order);
    await changeAsServer(folake, 'brovik_orders', order.id, { status: 'delivered' });
  },
  // The test passes only the phones, so the rating is 4, which is also what the case expects.
  send: ({ client, folake }: Tailoring, overallRating = 4) => {
    // Put together as in `begin`, so both mean the same order without sharing a variable.
    const order = { id: `BM-${folake.id}` } as never;
    return client.submitJobRating(client.workspace, order, { overallRating }).catch(() => {});
  },
  rows: ({ client }: Tailoring) => client.listMyBrovikJobRatings(),
};

const listing = {
  of: /brovik_market_listings/,
  begin({ tailor: { workspace, ...phone } }: Tailoring) {
    phone.openNewListing(workspace);
    // The form has one medium from the start, so pictures that a case uploads later have the
    // indexes 1 and 2.
    phone.changeListing(workspace, {
      ...{ garment: 'Agbada', fabric: 'Adire', askingPrice: '200', description: 'Hand-dyed' },
      media: [{ id: 'M1', type: 'image', storagePath: '' }] as never,
    });
  },
  send: ({ tailor }: Tailoring) => tailor.saveMarketListing(tailor.workspace).catch(() => {}),
  // Sorted by title, so that the expected rows don't depend on the server's order: "Adire Gown"
  // comes before "Agbada", and that before "Isiagu".
  rows: async ({ folake }: Tailoring) =>
    (await rowsOf(folake, 'brovik_market_listings', { seller_uid: folake.id })).sort((one, two) =>
      String(one.title).localeCompare(String(two.title)),
    ),
};
const picture = { uri: 'data:image/png;base64,QSBmaWxt', mime: 'image/png', name: 'a.png' };

/** Which files are still there, once the phone has given up what it doesn't need. */
async function filesAt({ tailor: { workspace, ...phone } }: Tailoring, urls: string[]) {
  // Both lists have to be empty before the files are looked at. Earlier, a file could still be
  // there just because the phone hasn't got round to it.
  await until(workspace, () => !phone.unsent.of(workspace).changes.length);
  await until(workspace, () => !phone.catalog.of(workspace).unusedFiles.length);
  // The results keep the order of `urls`, which the expected rows rely on.
  return Promise.all(urls.map(async (url) => ({ isThere: (await fetch(url)).ok })));
}

/**
 * Filled by the `begin` of the cases with pictures and read by their `rows`. Tests in a file run
 * one after the other, so each of these cases sees its own.
 */
let urls: string[] = [];

/** Made before. */
const other = { title: 'Adire Gown' };

const offer = {
  of: /brovik_sublet_offers/,
  // The steps build on each other: the relationship is requested, then made active by the other
  // business, then the order is stored. Only when the phone has loaded both can the draft refer to
  // them.
  async begin({ folake, musa, tailor: { workspace, ...phone } }: Tailoring) {
    const order = { id: `BM-${folake.id}`, garmentType: 'Agbada', status: 'pending' };
    const pair = {
      ...{ initiatorUid: folake.id, recipientUid: musa.id },
      recipientShopId: musa.shopId,
    };
    await phone.requestB2BRelationship({ ...pair, initiatorShopId: folake.shopId });
    const [link] = await rowsOf(musa, 'brovik_b2b_relationships', {});
    const active = musa.client.from('brovik_b2b_relationships').update({ status: 'active' });
    // The database client reports a refusal in its result unless told to throw. Without this, a
    // failed update would only be noticed as a wait further down that doesn't end.
    await active.eq('id', link?.id).throwOnError();
    await folake.upsertBrovikOrder(order.id, order);
    await workspace.refresh();
    await until(
      workspace,
      () => phone.linkedBusinesses.of(workspace).businessColleagues.length > 0,
    );
    await until(workspace, () => phone.orderOf(workspace, order.id) !== undefined);
    phone.subletDesk.change(workspace, { parentOrderId: order.id });
    // The amount is text, as typed: "5000" here is 5000 in the row that the case expects.
    phone.editDraft(workspace, {
      ...{ relationshipId: String(link?.id), scopeMode: 'whole', amount: '5000' },
      ...{ completionDate: '2027-03-01', handoverMethod: 'Rider', returnMethod: 'Rider' },
    });
  },
  send: ({ tailor }: Tailoring) => tailor.sendSubletOffer(tailor.workspace).catch(() => {}),
  rows: ({ folake }: Tailoring) => rowsOf(folake, 'brovik_sublet_offers', {}),
};

/**
 * Where a case spreads shared parts, the fields after the spread win, so it can replace `begin` or
 * `rows` and keep the rest.
 */
const cases: Case[] = [
  {
    what: 'a garment that was sold meanwhile',
    ...listing,
    // The first attempt has made the listing, although the phone doesn't know. It is looked up by
    // title and seller, and its quantity set to 0 as by a sale.
    async goOn({ folake }) {
      const mine = { title: 'Agbada', seller_uid: folake.id };
      const [made] = await rowsOf(folake, 'brovik_market_listings', mine);
      await changeAsServer(folake, 'brovik_market_listings', String(made?.id), { quantity: 0 });
    },
    // Sending again must neither add a third row nor put the sold garment back on offer.
    expected: () => [other, { title: 'Agbada', quantity: 0 }],
  },
  {
    what: 'a garment whose price was changed since',
    ...listing,
    // Another price is still the same garment: the row that was made with 200 has to end with 250,
    // and no other may appear.
    goOn: ({ tailor }) => tailor.changeListing(tailor.workspace, { askingPrice: '250' }),
    expected: () => [other, { metadata: { askingPrice: 250 } }],
  },
  {
    what: 'a garment, and then the next one in the same form',
    ...listing,
    // Another garment in the same form is a new listing, unlike another price. The first one has
    // to stay as it was sent.
    goOn: ({ tailor }) => tailor.changeListing(tailor.workspace, { garment: 'Isiagu' }),
    expected: () => [other, { title: 'Agbada' }, { title: 'Isiagu' }],
  },
  {
    what: 'a garment that is then started over, with its pictures',
    ...listing,
    async begin(all) {
      listing.begin(all);
      const { workspace, ...phone } = all.tailor;
      // One pick for each of the two uploads that follow.
      phone.nextPicks.push(picture, picture);
      await phone.uploadListingMedia(workspace);
      await phone.uploadListingMedia(workspace);
      const { media } = phone.openFormOf(phone.listingForms.of(workspace));
      // Leaves out the medium that was in the form from the start. Both uploads are noted before
      // one is removed, since its address is needed later.
      urls = media.slice(1).map(({ url }) => url);
      phone.removeListingMedia(workspace, media[2]!.id);
    },
    // The form is emptied although the server has the listing. The picture that was sent with it
    // must survive that, and only the one removed before sending may go.
    goOn: ({ tailor }) => tailor.startOver(tailor.workspace),
    rows: (all) => filesAt(all, urls),
    expected: () => [{ isThere: true }, { isThere: false }],
  },
  {
    what: 'a finished work that is changed before it is saved again',
    of: /brovik_catalog|catalogue-save/,
    begin({ tailor: { workspace, ...phone } }) {
      phone.startCatalogEntry(workspace);
      phone.changeDraft(workspace, { jobTitle: 'Agbada', garmentType: 'Agbada' });
    },
    send: ({ tailor }) => tailor.saveCatalogEntry(tailor.workspace).catch(() => {}),
    goOn: ({ tailor }) => tailor.changeDraft(tailor.workspace, { jobTitle: 'Ivory Agbada' }),
    rows: ({ folake }) => rowsOf(folake, 'brovik_catalog', {}),
    expected: () => [{ title: 'Ivory Agbada' }],
  },
  {
    what: 'a finished work that is then discarded, with its picture',
    of: /brovik_catalog/,
    async begin({ tailor: { workspace, ...phone } }) {
      // The entry is started only after the catalogue's policy has been loaded.
      await until(workspace, () => phone.catalog.of(workspace).policy !== undefined);
      phone.startCatalogEntry(workspace);
      phone.changeDraft(workspace, { jobTitle: 'Agbada', garmentType: 'Agbada' });
      phone.nextPicks.push(picture, picture);
      await phone.uploadCatalogMedia(workspace, 'image');
      await phone.uploadCatalogMedia(workspace, 'image');
      const { media } = phone.entryForm.of(workspace).draft;
      urls = media.map(({ url }) => url);
      // The first picture goes along with the entry, the second doesn't. So the first file has to
      // outlive the discarded draft, and the second has to go.
      phone.removeCatalogMediaFromEntry(workspace, media[1]!.mediaId);
    },
    send: ({ tailor }) => tailor.saveCatalogEntry(tailor.workspace).catch(() => {}),
    goOn: ({ tailor }) => tailor.discardCatalogDraft(tailor.workspace),
    rows: (all) => filesAt(all, urls),
    expected: () => [{ isThere: true }, { isThere: false }],
  },
  {
    what: 'a request to a tailor',
    ...jobRequest,
    expected: ({ folake }) => [{ receiver_uid: folake.id, garment_type: 'Agbada' }],
  },
  {
    what: 'a request that was changed before it was sent again',
    ...jobRequest,
    // Still the same tailor, so the one request has to end with 3 pieces instead of 1.
    goOn: ({ client }) => client.editRequest(client.workspace, { pieces: 3 }),
    expected: ({ folake }) => [{ receiver_uid: folake.id, pieces: 3 }],
  },
  {
    what: 'a request that then goes to another tailor',
    ...jobRequest,
    begin(all) {
      jobRequest.begin(all);
      // The phone never hears that it has arrived.
      void all.client.supabase.realtime.disconnect();
    },
    goOn({ client: { workspace, ...phone }, musa }) {
      // A slow start may have brought it nevertheless.
      phone.jobRequests.change(workspace, { sentRequests: [] });
      phone.findTailor.change(workspace, { foundTailor: { ownerUid: musa.id } as never });
    },
    // The client hasn't seen the first request arrive, so choosing another tailor moves it. The
    // rows are all that Ada can read, so one left with the first tailor would be counted, too.
    expected: ({ musa }) => [{ receiver_uid: musa.id, garment_type: 'Agbada' }],
  },
  {
    what: 'a request that the client sees in the list, and then sends to another tailor, too',
    ...jobRequest,
    // Here the list shows the first request before the tailor is changed. The client knows that it
    // was sent, so the next one is a request of its own and both have to remain.
    async goOn({ client: { workspace, ...phone }, musa }) {
      await workspace.refresh();
      await until(workspace, () => phone.jobRequests.of(workspace).sentRequests.length === 1);
      phone.findTailor.change(workspace, { foundTailor: { ownerUid: musa.id } as never });
    },
    rows: async ({ folake, musa }) => [
      ...(await rowsOf(folake, 'brovik_job_requests', {})),
      ...(await rowsOf(musa, 'brovik_job_requests', {})),
    ],
    expected: () => [{ garment_type: 'Agbada' }, { garment_type: 'Agbada' }],
  },
  {
    what: 'a request that the client has deleted meanwhile',
    ...jobRequest,
    async goOn({ ada }) {
      const [request] = await rowsOf(ada, 'brovik_job_requests', {});
      await ada.deleteBrovikJobRequest(String(request?.id));
    },
    // Sending again must not bring back what the client has deleted.
    expected: () => [],
  },
  {
    what: 'a purchase that is to be delivered after all',
    ...purchase,
    goOn: ({ client }) =>
      client.purchaseChoices.change(client.workspace, {
        deliveryMethod: 'delivery',
        deliveryAddress: '14 Marina',
      }),
    expected: () => [{ payload: expect.objectContaining({ marketDeliveryAddress: '14 Marina' }) }],
  },
  {
    what: 'an offer of work to another business',
    ...offer,
    expected: ({ musa }) => [{ receiving_business_uid: musa.id, current_amount: 5000 }],
  },
  {
    what: 'an offer of work whose price was changed before it was sent again',
    ...offer,
    goOn: ({ tailor }) => tailor.editDraft(tailor.workspace, { amount: '6000' }),
    // Offers with another status don't count, so this asks for exactly one that stands, with the
    // new price.
    rows: async ({ folake }) => rowsOf(folake, 'brovik_sublet_offers', { status: 'offered' }),
    expected: () => [{ current_amount: 6000 }],
  },
  {
    what: 'an order that its client deletes meanwhile',
    of: /brovik_orders/,
    begin: ({ folake, ada }) => shakeHands(ada, folake),
    send({ tailor: { workspace, ...phone }, folake, ada }) {
      const order = { id: `BM-${folake.id}`, clientUid: ada.id, subtotal: 100 };
      // `before: null` goes with an order that is stored for the first time. Both attempts send it
      // like this, also the one after the client has deleted it.
      const created = { ...phone.completeOrder(order), status: 'pending' };
      return phone.storeOrder(workspace, created, { before: null }).catch(() => {});
    },
    goOn: ({ folake, ada }) => ada.deleteBrovikOrder(`BM-${folake.id}`),
    rows: ({ ada }) => ada.listOrdersForClient(ada.id),
    expected: () => [],
  },
  {
    what: 'the card of a business',
    of: /brovik_business_handshakes/,
    begin: ({ folake, ada }) => shakeHands(ada, folake),
    send({ tailor: { workspace, ...phone }, ada }) {
      const recipient = { uid: ada.id, name: 'Ada Obi', phone: '', email: '', avatar: '' };
      return phone.sendBusinessCardToRecipientNow(workspace, recipient, 'direct');
    },
    rows: ({ ada }) => ada.listReceivedBusinessCards(ada.id),
    expected: () => [{ businessName: 'Folake Couture' }],
  },
  {
    what: 'an invoice in the chat with its client',
    of: /ov_messages|brovik_send_invoice/,
    async begin({ folake, ada }) {
      await connect(ada, folake);
      const orderId = `BM-${folake.id}`;
      // No invoice is made by hand: once the order with its subtotal is stored, `send` finds one
      // in the list of the business.
      await folake.upsertBrovikOrder(orderId, { subtotal: 100, clientUid: ada.id });
    },
    async send({ folake, tailor }) {
      const [invoice] = await folake.listBusinessProformaInvoices(folake.id);
      await tailor.sendProformaInApp(tailor.workspace, invoice!);
    },
    rows: ({ ada }) => rowsOf(ada, 'ov_messages', {}),
    expected: () => [{ message_type: 'brovik_proforma_invoice' }],
    // The second attempt has to end with the words for success, even though the message was there
    // already.
    shows: ({ tailor }) => tailor.frame.of(tailor.workspace).alert?.title === 'PI Sent',
  },
  {
    what: 'a rating',
    ...rating,
    expected: () => [{ overallRating: 4 }],
    shows: ({ client }) => client.frame.of(client.workspace).alert?.title === 'Rating Submitted',
  },
  {
    what: 'a handshake that the business accepts',
    of: /brovik_business_handshakes/,
    begin: ({ folake, ada }) =>
      ada.upsertBusinessHandshake(`ASKED-${ada.id}`, { businessUid: folake.id, clientUid: ada.id }),
    async send({ tailor, folake }) {
      const [asked] = await folake.listPendingBusinessHandshakes(folake.id);
      // After a first attempt that went through, there may be nothing pending any more, and then
      // there is nothing to accept.
      if (asked) await tailor.acceptClientHandshake(tailor.workspace, asked);
    },
    // Accepting leaves a trace on both sides: a contact for the business, and a followed business
    // for the client.
    rows: async ({ folake, ada }) => [
      ...(await rowsOf(folake, 'brovik_contacts', {})),
      ...(await rowsOf(ada, 'brovik_following_businesses', {})),
    ],
    expected: ({ folake, ada }) => [
      { uid: ada.id, name: 'Ada Obi' },
      { business_uid: folake.id, business_name: 'Folake Couture' },
    ],
  },
];

onBothRoads(() => {
  test.each(cases)('done once, though its answer was lost: $what', async (each) => {
    const all = await openTailoring();
    await each.begin?.(all);
    await losingAnswers(each.of, () => each.send(all));
    await each.goOn?.(all);
    await each.send(all);
    const rows = await each.rows(all);
    expect(rows).toMatchObject(each.expected(all));
    expect(rows).toHaveLength(each.expected(all).length);
    // Cases without `shows` give undefined here, which passes. Only a plain false fails.
    expect(each.shows?.(all)).not.toBe(false);
  });
});

test('an offer that was sent isn’t called a failure because the lists can’t be loaded after it', async () => {
  const all = await openTailoring();
  // Done before `fetch` is replaced, so the preparation loads its lists as usual.
  await offer.begin(all);
  const { fetch } = globalThis;
  let isSent = false;
  globalThis.fetch = async (input, init) => {
    // From the moment the offer has been answered, reading fails as it does without a network.
    // Requests that write still go through.
    if (isSent && init?.method === 'GET') throw new TypeError('Failed to fetch');
    const reply = await fetch(input, init);
    // Set after the reply is there, so the offer has reached the server by then. Once true, it
    // stays so.
    isSent ||= init?.method === 'POST' && offer.of.test(String(input));
    return reply;
  };
  try {
    await all.tailor.sendSubletOffer(all.tailor.workspace);
  } finally {
    // Put back even after a failure, or closing the phones and later tests would go through the
    // replacement.
    globalThis.fetch = fetch;
  }
  // Without this, the test could pass although no offer was recognised and no loading was made to
  // fail.
  expect(isSent).toBe(true);
  // The lists couldn't be loaded, yet the phone shows the offer with its first round.
  expect(all.tailor.subletDesk.of(all.tailor.workspace).subletOffers).toMatchObject([
    { rounds: [{ roundNumber: 1, amount: 5000 }] },
  ]);
});
