/*
 * Sends pictures and films to the catalogue's media address over HTTP, as a phone would, and
 * checks what is stored, refused and removed. `upload` and `remove` act for whichever client they
 * are given, so the same call serves the owner and a stranger. `film` and `picture` make the
 * smallest files that the checks can judge. The tests fetch the public addresses afterwards, since
 * an answer of 200 to a removal doesn't prove that the file is gone.
 */
import { randomUUID } from 'node:crypto';

import { deleteAccount } from '@/contract/account';
import { catalogStorage } from '@/contract/catalogMedia';
import { createPhone } from '../../../testing/phone';
import { serverAddress } from '../../../testing/server';
import { type Client, openBusiness, openClient } from '../../../testing/workshops';

const address = () => `${serverAddress()}/api/media/catalog/media`;
const authorization = ({ token }: Client) => ({ authorization: `Bearer ${token}` });

async function upload(
  by: Client,
  catalogEntryId: string,
  file: Blob,
  mediaType = 'image',
  mediaId: string = randomUUID(),
) {
  const body = new FormData();
  const fields = { catalogEntryId, mediaType, mediaId, caption: 'Front' };
  for (const [name, value] of Object.entries(fields)) body.append(name, value);
  // Goes last, so that the fields come before it in the body and are known by the time its bytes
  // arrive.
  body.append('file', file, 'work');
  const reply = await fetch(address(), { method: 'POST', headers: authorization(by), body });
  return { status: reply.status, ...(await reply.json()) };
}

const remove = (by: Client, catalogEntryId: string, storageKey: string) =>
  fetch(address(), {
    method: 'DELETE',
    headers: { ...authorization(by), 'content-type': 'application/json' },
    body: JSON.stringify({ catalogEntryId, storageKey }),
  });

const loadAsk = () => require('@/server/ask') as typeof import('@/server/ask');

const picture = (size = 10) => new Blob([new Uint8Array(size)], { type: 'image/png' });

/** The header of a film of so many seconds. */
function film(seconds: number): Blob {
  // Holds just what the length reader looks at. The name ends at 4, where a zero byte means
  // version 0, so the scale lies at 4 + 12 = 16 and the length at 4 + 16 = 20. film(61) writes
  // 61,000 units at 1,000 a second, which is 61 s.
  const header = Buffer.alloc(40);
  header.write('mvhd', 0, 'latin1');
  header.writeUInt32BE(1000, 16);
  header.writeUInt32BE(seconds * 1000, 20);
  return new Blob([header], { type: 'video/mp4' });
}

test('businesses store media of their works within the limits, and only they remove them', async () => {
  const [folake, eve] = [await openBusiness('Folake Couture'), await openClient('Eve')];
  const { ask } = await createPhone(folake, loadAsk);
  const entry = `CAT-${randomUUID()}`;
  const { status, media } = await upload(folake, entry, picture(1000));
  expect(status).toBe(200);
  expect(media).toMatchObject({ type: 'image', sizeBytes: 1000, caption: 'Front' });
  expect((await fetch(media.url)).headers.get('content-type')).toBe('image/png');
  const { policy, storage } = await ask(catalogStorage);
  expect(policy).toMatchObject({ configured: true, tier: { maxPicturesPerEntry: 8 } });
  expect(storage).toMatchObject({ usedBytes: 1000, allocatedBytes: 1073741824 });

  // An entry that isn't stored yet belongs to nobody, so the refusal of Eve's upload below depends
  // on this save. Her removal fails by the key alone, which starts with another id than hers.
  await folake.upsertBrovikCatalogItem(entry, { tailorUid: folake.id, media: [media] });
  expect(await upload(eve, entry, picture())).toMatchObject({ status: 403 });
  expect((await remove(eve, entry, media.storageKey)).status).toBe(403);

  // One byte more than 10 MiB, a type that isn't allowed, and one second more than 60.
  const refusals: [Blob, string, string][] = [
    [picture(10485761), 'image', 'exceeds the current Ridaviv Ozozaz file-size limit'],
    [new Blob(['<svg/>'], { type: 'image/svg+xml' }), 'image', 'image/svg+xml is not currently'],
    [film(61), 'video', 'This video is 61.0s; the current Ridaviv Ozozaz limit is 60s.'],
  ];
  // A refused file must be gone again, or the two refused here as images would take up places in
  // the count further down.
  for (const [file, type, error] of refusals) {
    expect(await upload(folake, entry, file, type)).toMatchObject({
      status: 422,
      error: expect.stringContaining(error),
    });
  }
  const second = await upload(folake, entry, film(12), 'video');
  expect(second.media).toMatchObject({ type: 'video', durationSeconds: 12 });
  // There is room for seven more.
  const atOnce = Array.from({ length: 8 }, () => upload(folake, entry, picture()));
  // One picture is stored already, so eight more make nine, and exactly one must be refused
  // although all arrive together. The film takes none of the places for pictures.
  const refused = (await Promise.all(atOnce)).filter((reply) => reply.status !== 200);
  expect(refused).toMatchObject([
    { error: 'Ridaviv Ozozaz currently allows 8 picture(s) per Catalog entry.' },
  ]);

  // The phone didn't hear that the work was saved with it.
  expect((await remove(folake, entry, media.storageKey)).status).toBe(200);
  // The removal was answered with 200, but the file stays as long as the saved work shows it.
  expect((await fetch(media.url)).ok).toBe(true);
  await folake.upsertBrovikCatalogItem(entry, { tailorUid: folake.id, media: [] });
  // A repeated request finds nothing left to remove.
  expect((await remove(folake, entry, media.storageKey)).status).toBe(200);
  expect((await remove(folake, entry, media.storageKey)).status).toBe(200);
  expect((await fetch(media.url)).ok).toBe(false);
});

test('nobody finds the pictures of a hidden work where they were, or of a business that is gone', async () => {
  const [folake, eve] = [await openBusiness('Folake Couture'), await openBusiness('Eve')];
  const entry = `CAT-${randomUUID()}`;
  const { media } = await upload(folake, entry, picture());
  const work = {
    tailorUid: folake.id,
    catalogKind: 'completed_work_portfolio',
    clientConsent: 'allowed',
    image: media.url,
    media: [media],
  };
  const save = (visibility: string) =>
    folake.upsertBrovikCatalogItem(entry, { ...work, visibility });
  // Others may give a file the id of one that they see, and hide theirs.
  const imitate = async (image: string) => {
    const copy = `CAT-${randomUUID()}`;
    // The copy has the same last part in its name, but lies in Eve's own folder and entry. Mixing
    // up the two would move or remove the wrong file.
    const { media } = await upload(eve, copy, picture(), 'image', image.split('/').pop());
    for (const visibility of ['client_visible', 'hidden']) {
      const imitation = {
        ...work,
        tailorUid: eve.id,
        image: media.url,
        media: [media],
        visibility,
      };
      await eve.upsertBrovikCatalogItem(copy, imitation);
    }
  };
  const isThere = async (url: string) => (await fetch(url)).ok;
  expect((await save('client_visible')).image).toBe(media.url);

  await imitate(media.url);
  // `work` keeps the first address throughout, as a phone with old data would, so the current one
  // has to be read from each answer.
  const hidden = await save('hidden');
  // Hiding gives the picture a new address and ends the old one, which others may have kept.
  expect(await Promise.all([media.url, hidden.image].map(isThere))).toEqual([false, true]);
  // Written again by a phone that heard no answer, and hidden a second time.
  expect((await save('client_visible')).image).toBe(hidden.image);
  await imitate(hidden.image);
  expect((await save('client_visible')).image).toBe(hidden.image);
  // The second hiding must change the address once more, as the first new one was shown to others
  // in between.
  const again = await save('private');
  expect(await Promise.all([hidden.image, again.image].map(isThere))).toEqual([false, true]);
  // The key is still that of the upload, two addresses ago. It leads to the present file, which
  // stays because the work shows it.
  expect((await remove(folake, entry, media.storageKey)).status).toBe(200);
  expect(await isThere(again.image)).toBe(true);
  const { ask } = await createPhone(folake, loadAsk);
  await ask(deleteAccount, { confirm: true });
  expect(await isThere(again.image)).toBe(false);
});
