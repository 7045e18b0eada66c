/*
 * Uploads files longer than one piece while a replaced `fetch` loses requests or answers in the
 * storage's place. Each test puts the original back in `finally`, and then downloads the file to
 * compare it byte by byte with what was sent.
 */
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';

const loadModules = () => ({
  ...(require('./storageUploads') as typeof import('./storageUploads')),
  ...(require('@/platform/storage/files') as typeof import('@/platform/storage/files')),
});

const bucket = 'brovik-evidence';

test('a large file goes on after a break, and nobody else adds to it', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  const phone = await createPhone(ann, loadModules);
  // Two full pieces of 6,291,456 bytes and a last one of 2,417,088. The piece length is no
  // multiple of 251, so swapped pieces would show.
  const content = new Uint8Array(15_000_000).map((_, index) => index % 251);
  const uri = await phone.files.write('file:///film.mp4', content, 'video/mp4');
  const path = `${ann.id}/order/film.mp4`;
  let address = '';
  // `address` is read at each call, so the second upload gets what the first one kept.
  const upload = () =>
    phone.uploadImmutableFile(bucket, path, uri, 'video/mp4', {
      resumption: { address, keep: (begun) => (address = begun) },
    });

  const { fetch } = globalThis;
  const sent: number[] = [];
  let lost = 0;
  let looks = 0;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'HEAD' && lost && looks++ === 0) throw new TypeError('Failed to fetch');
    if (init?.method !== 'PATCH') return fetch(input, init);
    sent.push((init.body as Uint8Array).length);
    // The answer to the first piece is lost, with the first look for it, and the second piece as well.
    if (sent.length > 1 && lost) throw new TypeError('Failed to fetch');
    const reply = await fetch(input, init);
    if (sent.length === 1 && lost) throw new TypeError('Failed to fetch');
    return reply;
  };
  try {
    lost = 1;
    // The first look fails after 1 second, the second succeeds after 5 more. No pause is left when
    // the second piece fails, so the upload gives up.
    await expect(upload()).rejects.toThrow('Failed to fetch');
    expect(sent).toHaveLength(2);
    // The offset is the one the upload has reached, so it can't be the reason for the refusal.
    const headers = { 'x-orvanta-session': bob.token, 'upload-offset': '6291456' };
    const theft = await fetch(address, { method: 'PATCH', headers, body: 'x' });
    expect(theft.status).toBe(403);
    lost = 0;
    sent.length = 0;
    await upload();
  } finally {
    globalThis.fetch = fetch;
  }
  // The first piece had arrived although its answer was lost, so only the other two are sent.
  expect(sent).toEqual([6_291_456, 15_000_000 - 2 * 6_291_456]);
  const link = await phone.createSignedFileUrl(bucket, path);
  const stored = await fetch(link!);
  expect(stored.headers.get('content-type')).toBe('video/mp4');
  expect(Buffer.compare(Buffer.from(await stored.arrayBuffer()), content)).toBe(0);
  await expect(upload()).rejects.toThrow('(409)');
}, 20_000);

test('what a network that wants people to sign in takes has not arrived, and is sent again', async () => {
  const ann = await signUpPerson('Ann');
  const phone = await createPhone(ann, loadModules);
  const content = new Uint8Array(8_000_000).map((_, index) => index % 251);
  const uri = await phone.files.write('file:///song.mp3', content, 'audio/mpeg');
  const { fetch } = globalThis;
  const swallowed: string[] = [];
  let pieces = 0;
  // The count rises before the check, so the second piece itself is already swallowed.
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'PATCH') pieces += 1;
    // From the second piece on, until the phone has looked once.
    if (pieces !== 2 || swallowed.includes('HEAD')) return fetch(input, init);
    swallowed.push(init?.method ?? 'GET');
    // A reply with status 200 but no `upload-offset`, which must not count as progress.
    return new Response('<html>Sign in to the hotel’s network</html>');
  };
  try {
    await phone.uploadImmutableFile(bucket, `${ann.id}/order/song.mp3`, uri, 'audio/mpeg');
  } finally {
    globalThis.fetch = fetch;
  }
  // Piece two and the first look are swallowed; the next look finds 6,291,456 bytes, and the
  // remaining 1,708,544 go out as the third request.
  expect([swallowed, pieces]).toEqual([['PATCH', 'HEAD'], 3]);
  const link = await phone.createSignedFileUrl(bucket, `${ann.id}/order/song.mp3`);
  const stored = await (await fetch(link!)).arrayBuffer();
  expect(Buffer.compare(Buffer.from(stored), content)).toBe(0);
}, 20_000);
