/*
 * Checks that picture bytes survive encryption and decryption, that a damaged file or wrong key is
 * refused with the message of the first failed check, and that a message's picture is opened from
 * the app's own server. The message tests replace the global fetch, so the addresses asked for can
 * be counted and compared without a network.
 */
import { generateGroupKey } from '@/base/crypto';
import { ORVANTA_SUPABASE_URL } from '@/server/client';
import { decryptRichMediaBytes, encryptRichMediaBytes, type MediaKey } from './mediaFile';
import { openRichPicture } from './openPicture';

/**
 * These 64 characters are 32 bytes as hex, but they are also valid base64, which would give 48
 * bytes. That lets the same text serve as a key of the wrong length below.
 */
const hexKey: MediaKey = { key: 'Ab'.repeat(32), format: 'hex' };
const groupKey = (): MediaKey => ({ key: generateGroupKey(), format: 'base64' });
const image = new Uint8Array([1, 2, 3]);

test.each([hexKey, groupKey()])(
  'a picture comes out of its file with a $format key',
  async (key) => {
    const file = await encryptRichMediaBytes(image, key);
    // Encryption adds a fixed 44 bytes, so the 3 bytes here become 47.
    expect(file).toHaveLength(image.length + 44);
    expect(await decryptRichMediaBytes(file, key)).toEqual(image);
    // The same image and key must give different bytes the second time, so encryption may not be
    // deterministic.
    expect(await encryptRichMediaBytes(image, key)).not.toEqual(file);
  },
);

test('what is wrong with a file is said in the order in which it is looked at', async () => {
  const file = await encryptRichMediaBytes(image, hexKey);
  const badKey: MediaKey = { ...hexKey, format: 'base64' };
  const foreign = Uint8Array.from(file).fill(0, 0, 4);
  // Earlier rows also carry the faults of later ones: the first is too short, has foreign leading
  // bytes and comes with a bad key. Its message therefore proves which check runs first.
  const cases: [Uint8Array, MediaKey, string][] = [
    [foreign.subarray(0, 44), badKey, 'Invalid Orvanta encrypted media'],
    [foreign, badKey, 'Unsupported Orvanta encrypted media'],
    [file, badKey, 'Invalid Orvanta media key'],
    [file, { ...hexKey, key: hexKey.key.slice(1) }, 'Invalid Orvanta media key'],
    [file, groupKey(), 'Orvanta media authentication failed'],
  ];
  for (const [bytes, key, message] of cases) {
    await expect(decryptRichMediaBytes(bytes, key)).rejects.toThrow(message);
  }
});

describe('a picture of a message', () => {
  const pictureAt = (mediaUrl: string) => ({
    src: mediaUrl,
    mediaUrl,
    mediaId: 'same',
    storagePath: null,
    mimeType: 'image/png',
    encrypted: true,
  });
  // The host differs from the app's server on purpose: the path is kept, and the request must
  // still go to ORVANTA_SUPABASE_URL.
  const address = (name: string) =>
    `https://other-name.example/storage/v1/object/public/chat-media/${name}`;
  const serve = (file: Uint8Array) =>
    jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(Buffer.from(file)));
  afterEach(() => jest.restoreAllMocks());

  test('is fetched once from the server, and opened by the key that fits', async () => {
    const key = groupKey();
    const fetching = serve(await encryptRichMediaBytes(image, key));
    const keysOf = async () => [groupKey(), key, groupKey()];
    const picture = pictureAt(address('a.ovm'));
    // Both calls start before either has finished, so they must share one fetch. The third call
    // below brings no keys and can succeed only from the kept result.
    const opened = await Promise.all([1, 2].map(() => openRichPicture(picture, keysOf)));
    opened.push(await openRichPicture(picture, async () => []));
    expect(new Set(opened).size).toBe(1);
    expect(fetching.mock.calls.map(([url]) => url)).toEqual([
      `${ORVANTA_SUPABASE_URL}/storage/v1/object/public/chat-media/a.ovm`,
    ]);
    const other = await openRichPicture(pictureAt(address('b.ovm')), keysOf);
    expect(other).not.toBe(opened[0]);
  });

  test('is never fetched from elsewhere, and never larger than one can be', async () => {
    const fetching = serve(new Uint8Array(16_000_000));
    // The last address climbs out of the chat-media folder, so the right path prefix alone is not
    // enough.
    for (const elsewhere of ['https://other.example/a.ovm', 'file:///a', address('../../a')]) {
      for (const encrypted of [true, false]) {
        const picture = { ...pictureAt(elsewhere), encrypted };
        await expect(openRichPicture(picture, async () => [hexKey])).rejects.toThrow('server');
      }
    }
    // This has to stand before the large picture, whose address is acceptable and may reach fetch.
    expect(fetching).not.toHaveBeenCalled();
    const large = openRichPicture(pictureAt(address('large.ovm')), async () => [hexKey]);
    await expect(large).rejects.toThrow('The file is too large');
  });
});
