/*
 * Tries the shared stock against a test server, with one phone per `open`. The first test loses an
 * answer on purpose, repeats the change, then looks at the result from a second phone of the same
 * business and from another business. The second test starts with stock that exists on the phone
 * alone and expects it to stay untouched.
 */
import type { Person } from '@/backend/testing/server';
import { until, untilSo } from '@/backend/testing/waiting';
import { openBusiness } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

// Turns the inventory service on and keeps the other settings. Jest hoists this above the imports,
// so the factory has to require what it uses by itself.
jest.mock('@/config/tailoring', () => {
  const { TAILORING_API } = jest.requireActual('@/config/tailoring');
  return { TAILORING_API: { ...TAILORING_API, BM_INVENTORY_API_ENABLED: true } };
});

const load = () => ({
  ...(require('./inventory') as typeof import('./inventory')),
  ...(require('./sharedStock') as typeof import('./sharedStock')),
  ...(require('./stock') as typeof import('./stock')),
  ...(require('../storedKeys') as typeof import('../storedKeys')),
  ...(require('../workspace/frame') as typeof import('../workspace/frame')),
});

jest.spyOn(console, 'warn').mockImplementation();

/**
 * Opening the same person twice gives two phones of one business. `stock` and `alert` are
 * functions, so they read the state at the time of each call.
 */
async function open(person: Person) {
  const phone = await openWorkspacePhone(person, 'business', load);
  const { workspace } = phone;
  const stock = () => phone.stockIn(phone.inventory.of(workspace));
  const alert = () => phone.frame.of(workspace).alert?.title;
  return { ...phone, stock, alert };
}

const lace = { ...{ name: 'Lace', category: 'Fabric', unit: 'yards' }, qty: '10', cost: '4,000' };

test('all phones of a business share its stock, and a lost answer changes it once', async () => {
  const [ann, eve] = [await openBusiness('Ann’s'), await openBusiness('Eve’s')];
  const shop = await open(ann);
  const { workspace } = shop;
  await until(workspace, () => shop.stockLoader.hasLoaded(workspace));

  // The real `fetch` is kept before the spy takes its place. The mock calls it first and throws
  // afterwards, so the server has made the change and only its answer is lost.
  const { fetch } = globalThis;
  const lost = jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const reply = await fetch(...request);
    if (String(request[0]).endsWith('/inventory-action')) throw new TypeError('Network failed');
    return reply;
  });
  expect(await shop.addMaterial(workspace, { ...shop.emptyMaterial, ...lace })).toBe(false);
  expect(shop.alert()).toBe('Inventory Update Failed');
  lost.mockRestore();
  // The same form again gives the same material and event ids, so the service sees a repeat. The
  // single item expected further down proves that no second lace was made.
  expect(await shop.addMaterial(workspace, { ...shop.emptyMaterial, ...lace })).toBe(true);
  const id = shop.stock()[0]?.id ?? '';
  // Taking 11 of 10 yards is refused and changes nothing. Taking 4 then leaves 6, with 4 used and
  // one entry in the history.
  expect(await shop.takeMaterial(workspace, id, '11')).toBe(false);
  expect(await shop.takeMaterial(workspace, id, '4')).toBe(true);

  const [other, stranger] = [await open(ann), await open(eve)];
  await until(other.workspace, () => other.stock().length > 0);
  expect(other.stock()).toMatchObject([{ id, qty: 6, usedQty: 4, usageHistory: [{ qty: 4 }] }]);
  await until(stranger.workspace, () => stranger.stockLoader.hasLoaded(stranger.workspace));
  expect(stranger.stock()).toEqual([]);
  // The other business knows the id, but its restock fails. The quantity isn't touched by it.
  expect(await stranger.addOneMaterial(stranger.workspace, id)).toBe(false);
  expect(await other.removeMaterial(other.workspace, id)).toBe(true);
  expect(other.stock()).toEqual([]);
});

test('stock from before stays as it was, with a copy', async () => {
  const shop = await open(await openBusiness('Ann’s'));
  const { workspace } = shop;
  // Puts the lace straight into the phone's own list, past the service, which makes the stock
  // await migration. The restock is then refused, so the quantity stays 10 and doesn't become 11.
  shop.addInventoryMaterial(workspace, { ...shop.emptyMaterial, ...lace });
  expect(await shop.addOneMaterial(workspace, shop.stock()[0]?.id ?? '')).toBe(false);
  expect(shop.alert()).toBe('Inventory Migration Pending');
  expect(shop.stock()).toMatchObject([{ name: 'Lace', qty: 10 }]);
  // The copy is written in the background, so the test waits for it. It is a list of lists, hence
  // the double brackets.
  await untilSo(async () => (await shop.formerStockKey.get()) !== null);
  expect(await shop.formerStockKey.get()).toMatchObject([[{ name: 'Lace' }]]);
});
