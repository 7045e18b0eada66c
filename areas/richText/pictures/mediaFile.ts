/*
 * Encrypts pictures into files and opens them again with the key of a conversation. A file is laid
 * out as mark, nonce and box, and both directions count their offsets from the same lengths, so
 * they must change together. The key arrives as text and is turned into bytes and checked anew on
 * each call. Failures are thrown, which lets a caller with several keys go on to the next.
 */
import { hexToBytes } from '@noble/hashes/utils.js';

import { fromBase64 } from '@/base/bytes/base64';
import { toUtf8 } from '@/base/bytes/utf8';
import { boxOverhead, drawNonce, keyLength, nonceLength } from '@/base/crypto/boxes';
import { openLongBox, sealLongBox } from '@/base/crypto/longBoxes';

/** How the text of a conversation's key is written. */
export type MediaKeyFormat = 'base64' | 'hex';

export interface MediaKey {
  key: string;
  format: MediaKeyFormat;
}

/** A picture's file: this mark, the nonce and the box. */
const magic = toUtf8('OVM1');
/**
 * By so many bytes a file is longer than its picture; the limit for downloads is raised by it.
 */
export const overhead = magic.length + nonceLength + boxOverhead;

/**
 * Text that cannot be decoded and a key of the wrong length end in the same error.
 */
function keyBytes({ key, format }: MediaKey): Uint8Array {
  const text = key.trim();
  if (format === 'hex') {
    if (/^[\da-f]{64}$/i.test(text)) return hexToBytes(text);
  } else {
    try {
      const bytes = fromBase64(text);
      if (bytes.length === keyLength) return bytes;
    } catch {
      // It is no Base64 at all.
    }
  }
  throw new Error('Invalid Orvanta media key');
}

/** Two files of the same picture differ. */
export async function encryptRichMediaBytes(bytes: Uint8Array, key: MediaKey): Promise<Uint8Array> {
  // Drawn for each file and stored openly in it, since the box cannot be opened without it.
  const nonce = drawNonce();
  const box = await sealLongBox(bytes, nonce, keyBytes(key));
  const file = new Uint8Array(magic.length + nonce.length + box.length);
  file.set(magic);
  file.set(nonce, magic.length);
  file.set(box, magic.length + nonce.length);
  return file;
}

export async function decryptRichMediaBytes(file: Uint8Array, key: MediaKey): Promise<Uint8Array> {
  // A file of exactly this length would hold no picture at all, so it is refused too.
  if (file.length <= overhead) throw new Error('Invalid Orvanta encrypted media');
  if (magic.some((byte, place) => file[place] !== byte)) {
    throw new Error('Unsupported Orvanta encrypted media');
  }
  const boxStart = magic.length + nonceLength;
  const nonce = file.slice(magic.length, boxStart);
  const bytes = await openLongBox(file.subarray(boxStart), nonce, keyBytes(key));
  // No bytes means that the box did not open with this key, be it the wrong one or the file
  // altered.
  if (!bytes) throw new Error('Orvanta media authentication failed');
  return bytes;
}
