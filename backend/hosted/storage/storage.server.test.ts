/*
 * Drives the storage of a running test server through the client library, and through plain
 * `fetch` where status, headers or a malformed body matter. Ann signs up once, and the tests share
 * her client and what it has stored. The first test removes its picture at the end.
 */
import { createHostedClient, type Person, serverAddress, signUpPerson } from '../../testing/server';

/**
 * The folder, the space and the umlaut must survive each way that a path travels: upload, public
 * address, listing and removal.
 */
const name = 'a folder/grün.png';
let ann: Person;

beforeAll(async () => {
  ann = await signUpPerson('Ann');
});

test('a public file can be stored, replaced, listed, read by anyone, and removed', async () => {
  const pictures = ann.client.storage.from('pictures');
  const first = new Blob(['one'], { type: 'image/png' });
  expect((await pictures.upload(name, first)).data?.path).toBe(name);
  expect((await pictures.upload(name, first)).error).toMatchObject({ statusCode: '409' });
  // A Blob goes as a form, a Buffer as the plain body, so the two uploads take both ways through
  // `readUpload`.
  const second = Buffer.from('two');
  await pictures.upload(name, second, { contentType: 'image/png', upsert: true });

  const { publicUrl } = pictures.getPublicUrl(name).data;
  // "two" has the bytes 0 to 2: from 1 on, that is "wo" with a 206, while 3 is past the end and
  // gives a 416.
  const response = await fetch(publicUrl, { headers: { range: 'bytes=1-' } });
  expect([response.status, response.headers.get('content-type')]).toEqual([206, 'image/png']);
  expect(await response.text()).toBe('wo');
  expect(response.headers.get('content-security-policy')).toBe("script-src 'none'");
  expect((await fetch(publicUrl, { headers: { range: 'bytes=3-' } })).status).toBe(416);

  // A folder is listed as an entry whose id is null.
  expect((await pictures.list()).data).toMatchObject([{ name: 'a folder', id: null }]);
  expect((await pictures.list('a folder')).data).toMatchObject([{ name: 'grün.png' }]);
  expect((await pictures.remove([name])).data).toHaveLength(1);
  expect((await pictures.download(name)).error).not.toBeNull();
});

test('a private file opens only with rights or with a signed link', async () => {
  const papers = ann.client.storage.from('papers');
  await papers.upload('contract.txt', 'Agreed');
  expect(await (await papers.download('contract.txt')).data?.text()).toBe('Agreed');

  const stranger = createHostedClient().storage.from('papers');
  expect((await stranger.download('contract.txt')).error).not.toBeNull();
  expect((await stranger.upload('mine.txt', 'Hi')).error).toMatchObject({ statusCode: '403' });
  const guess = `${serverAddress()}/storage/v1/object/public/papers/contract.txt`;
  expect((await fetch(guess)).status).toBe(400);

  // A name that doesn't exist gets an error in its own entry, and the other link still works.
  const links = await papers.createSignedUrls(['contract.txt', 'nothing'], 60);
  const [link, missing] = links.data ?? [];
  expect(await (await fetch(link?.signedUrl ?? '')).text()).toBe('Agreed');
  expect(missing?.error).toBeTruthy();
  const single = await papers.createSignedUrl('contract.txt', 60);
  // Only the digits at the start of the token change, and that alone must make the link invalid.
  const forged = single.data?.signedUrl.replace(/token=\d+/, 'token=9999999999') ?? '';
  expect((await fetch(forged)).status).toBe(400);
});

// All of these are valid JSON, but none holds a list of names.
test.each([{ prefixes: 5 }, { prefixes: [{}] }, { prefixes: { a: 1 } }, 5, null])(
  'a request to remove %j is refused, and hurts nobody',
  async (body) => {
    const address = `${serverAddress()}/storage/v1/object/pictures`;
    const request = { method: 'DELETE', body: JSON.stringify(body) };
    expect((await fetch(address, request)).status).toBe(400);
    // The server must still answer others after the refusal.
    expect((await ann.client.storage.from('pictures').list()).error).toBeNull();
  },
);
