/*
 * Two signed-up people, a tailor and a client, save records through a phone of their own, and the
 * tests compare what comes back with what was sent. `onBothRoads` runs the suite and hands it a
 * `mark`, which becomes part of the shop, request and order ids. The people and phones are made
 * once in `beforeAll` and shared by the tests. Their order matters: the second test follows the
 * shop id that the first one has saved.
 */
import { createPhone } from '@/backend/testing/phone';
import { onBothRoads } from '@/backend/testing/roads';
import { type Person, signUpPerson } from '@/backend/testing/server';

/**
 * The modules are required inside a function, so they load when it is called and not when the
 * tests are imported; `createPhone` gets the function itself for each person. The casts give back
 * the types that `require` loses. If two modules export the same name, the later spread wins.
 */
const loadRecords = () => ({
  ...(require('./people/businessProfiles') as typeof import('./people/businessProfiles')),
  ...(require('./people/clients') as typeof import('./people/clients')),
  ...(require('./people/following') as typeof import('./people/following')),
  ...(require('./people/handshakes') as typeof import('./people/handshakes')),
  ...(require('./people/measurements') as typeof import('./people/measurements')),
  ...(require('./people/staff') as typeof import('./people/staff')),
  ...(require('./work/designs') as typeof import('./work/designs')),
  ...(require('./work/garmentLibrary') as typeof import('./work/garmentLibrary')),
  ...(require('./work/jobRequests') as typeof import('./work/jobRequests')),
  ...(require('./work/orders') as typeof import('./work/orders')),
  ...(require('./work/relayAttachments') as typeof import('./work/relayAttachments')),
  ...(require('./work/subletOffers') as typeof import('./work/subletOffers')),
  ...(require('./money/invoices') as typeof import('./money/invoices')),
  ...(require('./money/policies') as typeof import('./money/policies')),
  ...(require('./showcase/catalogue') as typeof import('./showcase/catalogue')),
  ...(require('./showcase/market') as typeof import('./showcase/market')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
});

type Records = ReturnType<typeof loadRecords>;

onBothRoads((mark) => {
  // Both are undefined until `beforeAll` has run, hence the `ann!` and `bob!` in the tests.
  // Nothing outside a test or hook may read them.
  let [ann, bob]: Person[] = [];
  let tailor: Records;
  let client: Records;

  beforeAll(async () => {
    [ann, bob] = [await signUpPerson('Ann Tailor'), await signUpPerson('Bob Client')];
    [tailor, client] = [await createPhone(ann, loadRecords), await createPhone(bob, loadRecords)];
  });

  test('a business is found by its shop id, which nobody else can take', async () => {
    // Untidy input shows what saving cleans up: the shop id loses its outer spaces and gets
    // capitals, the blank phone number becomes empty, and four categories shrink to `Kaftan` and
    // `Agbada`. `isActive` isn't sent, so the expected `true` is a default.
    const saved = await tailor.upsertBusinessProfile(ann!.id, {
      stableShopId: ` shop-ann-${mark.toLowerCase()} `,
      businessName: 'Ann’s',
      businessCategories: [' Kaftan ', 'Kaftan', '', 'Agbada'],
      businessPhone: '  ',
    });
    expect(saved).toMatchObject({
      stableShopId: `SHOP-ANN-${mark}`,
      businessCategories: ['Kaftan', 'Agbada'],
      businessPhone: '',
      isActive: true,
    });
    // The lookup has to accept lower case too, although the id is stored in capitals.
    expect(await client.getBusinessProfileByShopId(`shop-ann-${mark.toLowerCase()}`)).toEqual(
      saved,
    );
    const taken = { stableShopId: `SHOP-ANN-${mark}`, businessName: 'Bob’s' };
    // 23505 is PostgreSQL's code for a broken unique constraint. Callers can tell a taken shop id
    // from other failures by it.
    await expect(client.upsertBusinessProfile(bob!.id, taken)).rejects.toMatchObject({
      code: '23505',
    });
  });

  // The steps build on one another: the order leads to the invoice, and the attachment belongs to
  // the first request. `toMatchObject` ignores fields that aren't named, but a list must have
  // exactly the expected length, so a stray record fails its step.
  test('every kind of record comes back as it was saved', async () => {
    const [tailorUid, clientUid] = [ann!.id, bob!.id];
    const shopId = `SHOP-ANN-${mark}`;
    const request = {
      senderUid: clientUid,
      receiverUid: tailorUid,
      garmentType: 'Agbada',
      pieces: 2,
    };
    await client.upsertBrovikJobRequest(`REQ-${mark}`, { ...request, jobRef: 'OVJ-1' });
    // Bob has sent the request and Ann reads it, so this also shows that the receiver gets it. The
    // status was never sent.
    expect(await tailor.listIncomingJobRequests(tailorUid)).toMatchObject([
      { id: `REQ-${mark}`, ...request, status: 'pending', jobRef: 'OVJ-1' },
    ]);

    const order = { businessUid: tailorUid, clientUid, clientName: 'Bob', dueDate: '05/03/2027' };
    await tailor.upsertBrovikOrder(`ORD-${mark}`, {
      ...order,
      subtotal: 500,
      ownNote: 'x',
    });
    // Only a subtotal of 500 was saved; the total of 500 is derived from it.
    expect(await tailor.listBrovikOrders(tailorUid)).toMatchObject([
      { id: `ORD-${mark}`, ...order, totalAmount: 500, status: 'pending' },
    ]);

    await tailor.upsertBrovikClient(tailorUid, 'C1', {
      fullName: 'Bob',
      clientPhone: '080',
      clientUid,
    });
    // `fullName` and `clientPhone` come back under the names `clientName` and `phone`.
    expect(await tailor.listBrovikClients(tailorUid)).toMatchObject([
      { id: 'C1', clientName: 'Bob', phone: '080', kind: 'client', clientUid },
    ]);

    await tailor.upsertBrovikStaff('T1', {
      businessUid: tailorUid,
      name: 'Tunde',
      skills: ['Hems'],
    });
    expect(await tailor.listBrovikStaff(tailorUid)).toMatchObject([
      { id: 'T1', name: 'Tunde', skills: ['Hems'], role: 'staff' },
    ]);

    await tailor.upsertBrovikCatalogItem(`CAT-${mark}`, {
      tailorUid,
      title: 'Iro',
      visibility: 'private',
    });
    expect(await tailor.listBrovikCatalog(tailorUid)).toMatchObject([
      { id: `CAT-${mark}`, title: 'Iro', visibility: 'private', status: 'active' },
    ]);
    // True means that there was a row to mark. The list is empty afterwards because it leaves out
    // works with the status `deleted`.
    expect(await tailor.deleteBrovikCatalogItem(`CAT-${mark}`)).toBe(true);
    expect(await tailor.listBrovikCatalog(tailorUid)).toEqual([]);

    await tailor.upsertMarketListing({
      id: `MKT-${mark}`,
      sellerUid: tailorUid,
      title: 'Gown',
      quantity: 2.9,
    });
    // Stock is cut to whole pieces, not rounded: 2.9 becomes 2. `bargainable` is what saving fills
    // in when no pricing mode is given.
    expect(await tailor.listMarketListingsForSeller(tailorUid)).toMatchObject({
      count: 1,
      listings: [{ title: 'Gown', quantity: 2, pricingMode: 'bargainable' }],
    });

    // No step here saves an invoice. It comes from the order above, whose id follows `PI-` in its
    // own and whose 500 is the labour amount.
    expect(await tailor.listBusinessProformaInvoices(tailorUid)).toMatchObject([
      {
        id: `PI-ORD-${mark}`,
        piNo: expect.stringMatching(/^PI-\d{8}-\d{4}$/),
        labourAmount: 500,
        status: 'created',
      },
    ]);

    await client.followTailor(clientUid, { shopId, businessUid: tailorUid });
    // The id is made of the client and the shop, so following the same shop again would give the
    // same id.
    expect(await client.listFollowedBusinesses(clientUid)).toMatchObject([
      { id: `follow_${clientUid}_${shopId}`, shopId, businessUid: tailorUid },
    ]);

    await client.upsertBusinessHandshake(`SHAKE-${mark}`, {
      ...{ tailorUid, businessUid: tailorUid, clientUid, clientName: 'The office' },
      ...{ status: 'pending_business_acceptance', type: 'business_handshake_request' },
    });
    // The name sent was `The office`, but the tailor sees the name that Bob signed up with.
    expect(await tailor.listPendingBusinessHandshakes(tailorUid)).toMatchObject([
      { id: `SHAKE-${mark}`, clientName: 'Bob Client' },
    ]);

    const [chest] = [{ id: 'chest', label: 'Chest', category: 'Body', zone: 'Upper Body' }];
    await tailor.upsertBrovikMeasurementSetup(tailorUid, [chest!], null);
    expect(await tailor.getBrovikMeasurementSetup(tailorUid)).toMatchObject({
      fields: [chest],
      payload: { fields: [chest] },
    });
    const values = [{ ...chest!, value: '40' }];
    await client.upsertBrovikIndividualMeasurements(clientUid, [chest!], values, 'INCH', null);
    expect(await client.getBrovikIndividualMeasurements(clientUid)).toMatchObject({
      unit: 'cm',
      measurements: values,
    });

    await client.upsertBrovikTamselDesign(`TAMSEL-${mark}`, { ownerUid: clientUid, title: 'Blue' });
    expect(await client.listBrovikTamselDesigns(clientUid)).toMatchObject([{ title: 'Blue' }]);
    const picture = {
      storageBucket: 'chat-media',
      storagePath: `brovik-request-prepared/${mark}/style.jpg`,
    };
    const sent = { requestId: `REQ-${mark}`, senderUid: clientUid, receiverUid: tailorUid };
    // The file is uploaded before the attachment that points to it is saved, with Bob's own
    // client, as he is the sender.
    await bob!.client.storage.from('chat-media').upload(picture.storagePath, 'Ivory');
    await client.upsertBrovikRelayAttachment({
      attachmentType: 'style_image',
      ...picture,
      ...sent,
    });
    const [arrived] = await tailor.listBrovikRelayAttachmentsForRequest(`REQ-${mark}`);
    // The receiver marks it. The answer has the column's name, `delivered_at`, so it is the row
    // and not a mapped record. With an empty list, `arrived!.id` would throw here.
    expect(await tailor.markBrovikRelayAttachmentDelivered(arrived!.id)).toMatchObject({
      delivered_at: expect.any(String),
    });
  });

  test('the policies and the library can be read', async () => {
    expect(await tailor.getBrovikServiceChargePolicy()).toMatchObject({ vanticPercent: 5 });
    expect(await tailor.getBrovikMarketPolicy()).toMatchObject({ configured: true, dgcPercent: 3 });
    expect(await tailor.getBrovikDisputeReturnPolicy()).toMatchObject({
      configured: true,
      windows: { marketReturnHours: 72 },
      evidence: { icReceiptOpeningVideoRequired: true },
    });
    expect((await tailor.listGlobalGarments()).map(({ name }) => name)).toContain('Agbada');
    // Nothing in these tests offers a sublet to Ann, so an empty list is the right answer for a
    // valid session.
    expect(await tailor.listSubletOffersForBusiness(ann!.id)).toEqual([]);
  });

  test('an ended session is an error, not an empty list', async () => {
    const eve = await signUpPerson('Eve');
    // Eve's account is real and only her token is replaced, so the failure is due to the session
    // alone. A person of her own keeps Ann's and Bob's phones out of it.
    const phone = await createPhone({ ...eve, token: 'ended' }, loadRecords);
    const expired = 'Your Orvanta session has expired. Sign in again.';
    await expect(phone.listBrovikOrders(eve.id)).rejects.toThrow(expired);
    const order = { businessUid: eve.id };
    // Writing has to fail with the same message as reading, so that a lost save isn't taken for a
    // stored one.
    await expect(phone.upsertBrovikOrder(`ORD-${mark}`, order)).rejects.toThrow(expired);
  });
});
