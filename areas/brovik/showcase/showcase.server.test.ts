/*
 * Takes finished works through their whole life with the phone's own modules: upload, draft, save,
 * edit, rating and deletion. `onBothRoads` runs the tests, and `asksService` decides what the
 * second one expects when two phones write the same work. Steps build on each other, so a test
 * can't be cut in the middle. `until` waits for state that isn't there yet when the call before it
 * returns.
 */
import { agreeOnOrder } from '@/backend/testing/paidWork';
import { createPhone } from '@/backend/testing/phone';
import { onBothRoads } from '@/backend/testing/roads';
import { until } from '@/backend/testing/waiting';
import { changeAsServer, openBusiness, openClient } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * The modules are required when this function is called, not when the test file is read; the
 * `import` types vanish at run time.
 */
const loadPhone = () => ({
  ...(require('../orders/orders') as typeof import('../orders/orders')),
  ...(require('./catalog') as typeof import('./catalog')),
  ...(require('./entryForm') as typeof import('./entryForm')),
  ...(require('./entryMedia') as typeof import('./entryMedia')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
});

const loadClient = () => ({
  ...(require('./tailorCatalog') as typeof import('./tailorCatalog')),
  ...(require('../records/proof/ratings') as typeof import('../records/proof/ratings')),
});

onBothRoads((_mark, asksService) => {
  test('a work keeps what the form does not know, and removed pictures go once it is saved', async () => {
    const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
    const order = await agreeOnOrder(ada, folake, { fabricType: 'Adire' });
    const phone = await openWorkspacePhone(folake, 'business', loadPhone);
    const client = await createPhone(ada, loadClient);
    const { workspace } = phone;
    const used = () => phone.catalog.of(workspace).storage?.usedBytes;
    // `usedBytes` is undefined until the storage figures are there, so 0 means loaded and empty.
    // The orders must be there, too, because `linkOrder` gets one of them below.
    await until(workspace, () => phone.ordersLoader.hasLoaded(workspace) && used() === 0);

    phone.startCatalogEntry(workspace);
    const picture = { uri: 'data:image/png;base64,QSBmaWxt', mime: 'image/png', name: '' };
    phone.nextPicks.push(picture, picture);
    const first = await phone.uploadCatalogMedia(workspace, 'image');
    const second = await phone.uploadCatalogMedia(workspace, 'image');
    expect([first?.label, second?.label]).toEqual(['Front', 'View']);
    // Eight base64 characters without padding are 6 bytes, and the picture is uploaded twice: 6 +
    // 6 = 12.
    await until(workspace, () => used() === 12);
    const job = { jobTitle: 'Ivory Agbada', garmentType: 'Agbada', jobSource: 'orvanta_order' };
    phone.changeDraft(workspace, {
      ...job,
      clientConsent: 'allowed',
      visibility: 'client_visible',
    });
    // The draft names an order as its source but links none, so the save is refused. The draft
    // outlives this: linking the order and saving again is enough.
    await expect(phone.saveCatalogEntry(workspace)).rejects.toThrow('Select the related');
    phone.linkOrder(workspace, phone.orderOf(workspace, order.id)!);
    await phone.saveCatalogEntry(workspace);

    // A function, so that each use reads the catalogue as it is now and not as it was after the
    // first save.
    const stored = () => phone.catalog.of(workspace).catalog[0]!;
    expect(stored()).toMatchObject({ relatedOrderId: order.id, fabricType: 'Adire' });
    // The price is written past the form, which never gets it through `changeDraft`. The save
    // further down must not lose it.
    await folake.upsertBrovikCatalogItem(stored().id, { ...stored(), price: 85_000 });
    await workspace.refresh();
    await until(workspace, () => stored().price === 85_000);

    // Removing a picture changes the draft only. Once the draft is discarded, the work still needs
    // the file, so it must not be listed as unused.
    phone.editCatalogEntry(workspace, stored());
    phone.removeCatalogMediaFromEntry(workspace, first!.mediaId);
    phone.discardCatalogDraft(workspace);
    expect(phone.catalog.of(workspace).unusedFiles).toEqual([]);
    phone.editCatalogEntry(workspace, stored());
    phone.removeCatalogMediaFromEntry(workspace, first!.mediaId);
    await phone.saveCatalogEntry(workspace);
    // Now the removal was saved: 12 - 6 = 6 bytes stay, and the second picture becomes the cover.
    await until(workspace, () => used() === 6);
    expect(stored()).toMatchObject({ price: 85_000, image: second!.url });

    await changeAsServer(folake, 'brovik_orders', order.id, {
      status: 'delivered',
      receipt_confirmed_at: new Date().toISOString(),
    });
    await client.submitBrovikJobRating({ orderId: order.id, overallRating: 4 });
    expect(await client.loadTailorCatalog(folake.id)).toMatchObject({
      works: [{ work: { title: 'Ivory Agbada' }, rating: { overallRating: 4 } }],
      ratingCount: 1,
      averageRating: 4,
    });

    await phone.deleteCatalogEntry(workspace, stored());
    await until(workspace, () => used() === 0);
    expect((await client.loadTailorCatalog(folake.id)).works).toEqual([]);
  });

  test('a private work without pictures can be changed from two phones', async () => {
    const folake = await openBusiness('Folake Couture');
    const open = async () => {
      const phone = await openWorkspacePhone(folake, 'business', loadPhone);
      const { workspace } = phone;
      await until(workspace, () => phone.catalogLoader.hasLoaded(workspace));
      return { phone, workspace, works: () => phone.catalog.of(workspace).catalog };
    };
    const [shop, home] = [await open(), await open()];
    // Edits the first work this phone knows of, or starts a new one if it knows none. What a phone
    // has loaded therefore decides what it writes.
    const write = async ({ phone, workspace, works }: typeof shop, jobTitle: string) => {
      const [work] = works();
      if (work) phone.editCatalogEntry(workspace, work);
      else phone.startCatalogEntry(workspace);
      phone.changeDraft(workspace, { jobTitle, garmentType: 'Iro' });
      await phone.saveCatalogEntry(workspace);
    };
    await write(shop, 'Blue Iro');
    // Without this, `home` could still have an empty list and would start a second work instead of
    // changing the blue one.
    await home.workspace.refresh();
    await write(home, 'Green Iro');
    // `shop` hasn't refreshed since "Green Iro" was saved. Depending on `asksService`, its save is
    // refused and green stays, or it goes through and red replaces green.
    const late = write(shop, 'Red Iro');
    if (asksService) await expect(late).rejects.toThrow('Reload before saving');
    else await late;

    await shop.workspace.refresh();
    expect(shop.works()).toMatchObject([{ title: asksService ? 'Green Iro' : 'Red Iro' }]);
    await shop.phone.deleteCatalogEntry(shop.workspace, shop.works()[0]!);
    await home.workspace.refresh();
    expect(home.works()).toEqual([]);
  });
});
