/*
 * Compares the boxes made in steps with tweetnacl's `secretbox`, byte for byte, and checks that
 * another key or a single flipped bit gives null.
 */
import nacl from 'tweetnacl';

import { openLongBox, sealLongBox } from './longBoxes';

const key = new Uint8Array(32).fill(7);
const nonce = new Uint8Array(24).fill(9);
const contentOf = (length: number) => Uint8Array.from({ length }, (_, place) => place * 31);

// 32 bytes of the key stream go before the content, so 65,504 bytes just fill the first step of
// 65,536 and 65,505 need a second.
test.each([0, 1, 65_503, 65_504, 65_505, 200_000])(
  'a file of %d bytes has the same box as a text',
  async (length) => {
    const content = contentOf(length);
    const box = await sealLongBox(content, nonce, key);
    expect(Buffer.compare(box, nacl.secretbox(content, nonce, key))).toBe(0);
    const opened = await openLongBox(box, nonce, key);
    expect(opened && Buffer.compare(opened, content)).toBe(0);
  },
);

test('a box that was changed anywhere does not open, and neither does one of another key', async () => {
  const box = await sealLongBox(contentOf(70_000), nonce, key);
  expect(await openLongBox(box, nonce, new Uint8Array(32))).toBeNull();
  // Byte 0 is in the signature, 16 is the first of the sealed content, and 69,000 is signed in the
  // second step.
  for (const place of [0, 16, 69_000]) {
    const changed = Uint8Array.from(box);
    changed[place] = (changed[place] ?? 0) ^ 1;
    expect(await openLongBox(changed, nonce, key)).toBeNull();
  }
});
