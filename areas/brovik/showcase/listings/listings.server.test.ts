/*
 * Follows market listings from the seller's form to the buyer's list, on phones that are opened
 * for people made within each test. openMarket gives a test the market tab with its first load
 * done, and the test then calls the market's functions and reads the state or the stored rows
 * back. The steps of a test build on one another, so they can't be moved about freely.
 */
import { until, untilListening } from '@/backend/testing/waiting';
import { changeAsServer, openBusiness, openClient, rowsOf } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';
import { garmentTypeOptions } from '../../workspace/business/choices';
import type { BrovikWorkspaceMode } from '../../workspace/tabs';

/**
 * The modules are required when this is called, not imported at the top, so the helper that opens
 * a phone settles when they load. The last one is typed as its memory version, which has the
 * nextPicks queue that stands for the seller's choice of a file.
 */
const loadPhone = () => ({
  ...(require('../../garments/library') as typeof import('../../garments/library')),
  ...(require('../../workspace/frame') as typeof import('../../workspace/frame')),
  ...(require('./market') as typeof import('./market')),
  ...(require('./listingForm') as typeof import('./listingForm')),
  ...(require('./listingMedia') as typeof import('./listingMedia')),
  ...(require('./saveListing') as typeof import('./saveListing')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
});

/** A person's phone with the market open. */
async function openMarket(
  person: Awaited<ReturnType<typeof openClient>>,
  mode: BrovikWorkspaceMode,
) {
  const phone = await openWorkspacePhone(person, mode, loadPhone);
  const { workspace } = phone;
  phone.openTab(workspace, 'marketplace');
  // This and alert are functions, so that a test sees the state at the moment it asks and not as
  // it was when the phone was opened.
  const now = () => phone.market.of(workspace);
  const alert = () => phone.frame.of(workspace).alert?.message;
  // marketLoading is false before the first load too. loadedMode changes from null only when an
  // answer is put into the list, so the two together mean that the load is done.
  await until(workspace, () => now().loadedMode === mode && !now().marketLoading);
  await untilListening(phone);
  return { ...phone, now, alert };
}

/**
 * The same seller and number give the same id, with 7 written as 007. Writing the rows again under
 * another title therefore changes them and adds none.
 */
const rowOf = (sellerUid: string, number: number, title: string) => ({
  id: `MKT-${sellerUid}-${String(number).padStart(3, '0')}`,
  seller_uid: sellerUid,
  title,
  quantity: 1,
  // As no phone of ours writes it.
  media: [null],
});

test('a seller lists a garment in seven steps, and changing it later leaves the stock alone', async () => {
  const folake = await openBusiness('Folake Couture');
  const { workspace, now, alert, ...phone } = await openMarket(folake, 'business');
  const change = (fields: Parameters<typeof phone.changeListing>[1]) =>
    phone.changeListing(workspace, fields);
  const next = () => phone.advanceListingStep(workspace);
  phone.openNewListing(workspace);
  // Step 1 needs a garment, so the form stays there and an alert says so.
  next();
  expect(alert()).toMatch('Select a garment');
  change({ garment: 'Agbada', sizePreset: 'M', fitNote: ' slim fit ', quantity: '3' });
  change({ measurements: { waist: '32', chest: '40', hip: ' ' } });
  change({ fabric: 'Adire', askingPrice: '42,500', minimumPrice: '50000', autoDeclineBelow: '9' });
  // The minimum of 50000 is above the asking price of 42,500, so the save ends at its checks and
  // the form stays open.
  await phone.saveMarketListing(workspace);
  expect(alert()).toMatch('cannot be higher than the asking price');
  // With no minimum to compare with, the auto-decline amount of 50000 is held against the asking
  // price itself.
  change({ minimumPrice: '', autoDeclineBelow: '50000' });
  await phone.saveMarketListing(workspace);
  expect(alert()).toMatch('cannot be higher than the asking price');
  change({ minimumPrice: '40000', autoDeclineBelow: '9' });
  phone.nextPicks.push({ uri: 'data:image/png;base64,QSBmaWxt', mime: 'image/png', name: 'a.png' });
  await phone.uploadListingMedia(workspace);

  // What was typed waits until it is saved.
  phone.closeListingForm(workspace);
  phone.openNewListing(workspace);
  await phone.saveMarketListing(workspace);
  expect(alert()).toBe('Agbada is live in Market.');
  const [listing] = now().marketListings;
  // The note follows the order of measurementFields, so the chest comes before the waist although
  // it was typed after it. The blank hip is left out.
  expect(listing).toMatchObject({
    sizeNote: 'M · Chest / Bust 40 in · Waist 32 in · slim fit',
    minimumAcceptablePrice: 40_000,
    media: [{ storagePath: expect.stringContaining(`brovik-market/${folake.id}/${listing?.id}/`) }],
  });

  phone.editMarketListing(workspace, listing!);
  change({ askingPrice: '45000' });
  // The form was opened with a quantity of 3, which the seller doesn't touch. The save must then
  // leave the quantity out, or it would put 3 back over the 2 that is stored by now.
  await changeAsServer(folake, 'brovik_market_listings', listing!.id, { quantity: 2 });
  await phone.saveMarketListing(workspace);
  await phone.toggleListingStatus(workspace, listing!);
  const [row] = await rowsOf(folake, 'brovik_market_listings', { id: listing!.id });
  expect(row).toMatchObject({ quantity: 2, status: 'paused', metadata: { askingPrice: 45_000 } });
  await workspace.refresh();
  expect(now().marketListings[0]).toMatchObject({ minimumAcceptablePrice: 40_000 });
});

test('buyers load page by page, search all, and see changes without asking again', async () => {
  const [musa, ada] = [await openBusiness('Músá 50% Styles'), await openClient('Ada Obi')];
  const numbers = Array.from({ length: 40 }, (_, number) => number);
  const write = (title: string) =>
    musa.client
      .from('brovik_market_listings')
      .upsert(numbers.map((number) => rowOf(musa.id, number, `${title} ${number}`)))
      .throwOnError();
  await write('Kaftan');
  const { workspace, now, alert, ...phone } = await openMarket(ada, 'individual');
  const search = async (marketSearch: string) => {
    phone.market.change(workspace, { marketSearch });
    // This waits for the answer to this very text, as isSearching compares the field with the
    // search that the list was loaded for.
    await until(workspace, () => !phone.isSearching(now()));
  };
  // The percent sign has to count as a plain character here, and the next search has to find the
  // accented name without its accents.
  await search('50% kaftan');
  await search('musa kaftan');
  expect(now().listingCount).toBe(40);
  expect(now().marketListings).toHaveLength(30);
  await phone.loadMoreListings(workspace);
  // A listing that came with both pages would make the set smaller than 40.
  expect(new Set(now().marketListings.map(({ id }) => id)).size).toBe(40);
  await search('KAFTAN 39');
  expect(now().marketListings).toMatchObject([{ title: 'Kaftan 39', media: [] }]);
  // In SQL patterns an underscore stands for any one character, which would match "kaftan". Here
  // it may match only itself.
  await search('kaf_an');
  expect(now().marketListings).toEqual([]);
  await search('');
  // With those of other tests on this server.
  const { listingCount } = now();

  let loads = 0;
  workspace.store.subscribe((states, before) => {
    const isLoading = (all: typeof states) => (all.market as ReturnType<typeof now>).marketLoading;
    // Counts only the moment when loading begins, not each change of state while it lasts.
    if (isLoading(states) && !isLoading(before)) loads += 1;
  });
  // These are the same 40 ids with new titles, so the count must stay as it was while the titles
  // change on the buyer's phone.
  await write('Agbada');
  await until(workspace, () => now().marketListings.some(({ title }) => title === 'Agbada 0'));
  expect(now()).toMatchObject({ listingCount });
  expect(loads).toBe(0);

  const [listing] = now().marketListings;
  await changeAsServer(musa, 'brovik_market_listings', listing!.id, { status: 'paused' });
  // The buyer still holds the listing as it was before the pause. Opening it asks the server,
  // which no longer finds it on offer.
  await phone.openListing(workspace, listing!);
  expect(alert()).toMatch('is not on offer any more');
});

test('whatever a business specialises in can be listed', async () => {
  const folake = await openBusiness('Folake Couture');
  const { workspace, ...phone } = await openMarket(folake, 'business');
  const library = () => phone.library.of(workspace).garments;
  await until(workspace, () => library().length > 0);
  const isListed = (type: string) => phone.garmentsNamed(library(), type).length > 0;
  // Comparing the leftovers with an empty list makes a failure name the types that the library
  // lacks.
  expect(garmentTypeOptions.filter((type) => !isListed(type))).toEqual([]);
});
