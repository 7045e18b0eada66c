/*
 * Checks, with a test server behind a phone, what a look costs and what a kept look leaves behind.
 * Both tests get a person, a phone and a workspace from `openStudio`, then call the same slices
 * and actions as the screens do. What comes from the server arrives later, so it is awaited with
 * `until` or fetched by a refresh before it is compared. `close` ends each test.
 */
import { createPhone } from '@/backend/testing/phone';
import { until, untilSo } from '@/backend/testing/waiting';
import { changeAsServer, openClient, rowsOf } from '@/backend/testing/workshops';

/**
 * The modules are required when this is called and not when the test file loads, so `createPhone`
 * decides when they come in. All exports land in one object; if two modules share a name, the
 * later one wins.
 */
const load = () => ({
  ...(require('../openWorkspace') as typeof import('../openWorkspace')),
  ...(require('./credits') as typeof import('./credits')),
  ...(require('../requests/requestForm') as typeof import('../requests/requestForm')),
  ...(require('../requests/requestMedia') as typeof import('../requests/requestMedia')),
  ...(require('./designs') as typeof import('./designs')),
  ...(require('./makeLook') as typeof import('./makeLook')),
  ...(require('../requests/requestForm') as typeof import('../requests/requestForm')),
  ...(require('@/platform/storage/files') as typeof import('@/platform/storage/files')),
  ...(require('./studio') as typeof import('./studio')),
  ...(require('../records/work/designs') as typeof import('../records/work/designs')),
  ...(require('@/server/client') as typeof import('@/server/client')),
});

// The first test makes a look fail on purpose, and its warnings would only clutter the output.
jest.spyOn(console, 'warn').mockImplementation();

/**
 * A picture from which a look can be made, as a `data:` address like those that `lookPictures`
 * holds.
 */
const photo =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8Dwn4EIAAAqBQH/0nbb1AAAAABJRU5ErkJggg==';

/**
 * Returns only once the pricing has arrived, so no test starts a look while it is still null.
 */
async function openStudio(name: string) {
  const person = await openClient(name);
  const phone = await createPhone(person, load);
  const workspace = phone.openWorkspace({ me: person.id, mode: 'individual' });
  await until(workspace, () => phone.credits.of(workspace).pricing !== null);
  return { person, phone, workspace };
}

type OpenStudio = Awaited<ReturnType<typeof openStudio>>;

/**
 * A realtime connection that stays open can keep Jest from ending.
 */
function close({ phone, workspace }: OpenStudio): void {
  workspace.close();
  void phone.supabase.realtime.disconnect();
}

test('a look takes one credit, a failed one gives it back, and without credit it is made all the same', async () => {
  const open = await openStudio('Bola Ade');
  const { person, phone, workspace } = open;
  // These are functions because each check has to read the state of that moment.
  const look = () => phone.studio.of(workspace);
  const balance = () => phone.credits.of(workspace).balance;
  const account = () => rowsOf(person, 'tryon_credit_accounts', {});
  // The row has to exist before its balance can be set to 1. The phone then learns of the change
  // in its own time, hence the second wait.
  await untilSo(async () => (await account()).length > 0);
  await changeAsServer(person, 'tryon_credit_accounts', person.id, { balance: 1 });
  await until(workspace, () => balance() === 1);

  // No look comes of this picture. The balance is 1 before and has to be 1 again afterwards, so
  // the failure costs nothing.
  phone.lookPictures.change(workspace, { body: 'data:image/gif;base64,AAAA' });
  await phone.analyzeTamselDesign(workspace);
  expect(look()).toMatchObject({ generatedImage: null, hasFailed: true, running: '' });
  expect(look().status).toMatch(/^TRYON failed: /);
  await until(workspace, () => balance() === 1);

  phone.lookPictures.change(workspace, { body: photo });
  const first = phone.analyzeTamselDesign(workspace);
  // Read straight after the call, without an await: the id of the look has to be set before the
  // first pause in the making. The second call below then finds a look under way, and the single
  // credit ends at 0 with no look left open.
  const finished = look().running;
  await Promise.all([first, phone.analyzeTamselDesign(workspace)]);
  expect(phone.credits.of(workspace)).toMatchObject({ balance: 0, openLooks: [] });
  const { generatedImage } = look();
  expect((await fetch(generatedImage ?? '')).headers.get('content-type')).toBe('image/png');

  // As if the answer had been lost: the picture comes later, and no credit comes back for it.
  phone.studio.change(workspace, { generatedImage: null });
  // Puts the finished look back among the open ones. The refresh has to bring the same picture
  // again, and the balance has to stay at 0.
  phone.credits.change(workspace, { openLooks: [finished] });
  await workspace.refresh();
  expect(look().generatedImage).toBe(generatedImage);
  expect(balance()).toBe(0);

  // The balance is 0 now, so this look is made with a note about the funding that is required, and
  // its picture differs from the first.
  await phone.analyzeTamselDesign(workspace);
  expect(phone.credits.of(workspace).charge).toMatch(/^Cofra funding required: NGN 500\./);
  expect(look().generatedImage).not.toBe(generatedImage);
  // The first one comes late once more, and takes nobody's place.
  phone.credits.change(workspace, { openLooks: [finished] });
  // The studio already shows a newer look, so the late picture must not replace it. The gallery is
  // matched as an array, which also checks its length: one design, with the first picture.
  await workspace.refresh();
  expect(look().generatedImage).not.toBe(generatedImage);
  expect(phone.designs.of(workspace).myDesigns).toMatchObject([{ generatedImage }]);

  // The owner of the account tries to raise the balance with their own client. The row still says
  // 0 afterwards.
  await person.client.from('tryon_credit_accounts').update({ balance: 9 }).eq('id', person.id);
  expect(await account()).toMatchObject([{ balance: 0 }]);
  close(open);
});

// No look is made here: the pictures are kept as they were picked. The title comes from the prompt
// without its outer spaces, and the fabric stands in for the missing result, which is also what
// `previewOf` would choose.
test('a kept look has its pictures on the server, and belongs to somebody', async () => {
  const open = await openStudio('Ada Obi');
  const { person, phone, workspace } = open;
  phone.lookPictures.change(workspace, { fabric: photo });
  phone.studio.change(workspace, { prompt: ' Gold senator ' });
  await phone.saveTryOnDesign(workspace);
  const [row] = await phone.listBrovikTamselDesigns(person.id);
  expect(row).toMatchObject({ title: 'Gold senator', status: 'saved', ownerUid: person.id });
  const { fabricImage, generatedImage } = row!;
  expect(generatedImage).toBe(fabricImage);
  expect((await fetch(String(fabricImage))).ok).toBe(true);
  expect(phone.designs.of(workspace).myDesigns).toMatchObject([{ fabricImage }]);
  // Its copies for a request leave the phone with it, or when another look takes its place.
  const copy = () => phone.requestForm.of(workspace).fabricPhoto?.uri ?? '';
  const [design] = phone.designs.of(workspace).myDesigns;
  await phone.sendDesignToTailor(workspace, design!);
  // The address is stored as text now, since `copy()` gives the second one after the next request.
  // By then the first file must be gone and the second readable, until the form is reset.
  const first = copy();
  await phone.sendDesignToTailor(workspace, design!);
  const second = copy();
  expect([first, second].map(phone.files.isReadable)).toEqual([false, true]);
  phone.resetRequestForm(workspace);
  expect(phone.files.isReadable(second)).toBe(false);
  // No owner is named, so this has to be refused.
  await expect(phone.upsertBrovikTamselDesign('TAMSEL-1', { title: 'Lost' })).rejects.toThrow();

  // What is said of a look leaves a request with its picture.
  phone.lookPictures.change(workspace, { fabric: null, design: photo });
  await phone.saveTryOnDesign(workspace);
  await phone.sendDesignToTailor(workspace, phone.designs.of(workspace).myDesigns[0]!);
  const form = () => phone.requestForm.of(workspace);
  expect(form().description).toMatch(/Gold senator/);
  // The prompt was never cleared, so the description still quotes it. Taking away the only style
  // picture has to empty the description and the chosen item as well.
  phone.removeStyle(workspace, 'styleImages', 0);
  expect(form()).toMatchObject({ description: '', selectedCatalogItem: null });
  close(open);
});
