import { poly1305 } from '@noble/ciphers/_poly1305.js';
import { xsalsa20 } from '@noble/ciphers/salsa.js';
import { equalBytes } from '@noble/ciphers/utils.js';

import { breather } from '../async';
import { boxOverhead } from './boxes';

/** A multiple of the cipher's blocks of 64 bytes. */
const stepLength = 65_536;
/** The start of the key stream authenticates the box; the rest encrypts the content. */
const signingKeyLength = 32;

/** XORs the content with the key stream, in steps. */
async function combine(content: Uint8Array, nonce: Uint8Array, key: Uint8Array) {
  const rest = breather();
  const bytes = new Uint8Array(signingKeyLength + content.length);
  bytes.set(content, signingKeyLength);
  for (let start = 0; start < bytes.length; start += stepLength) {
    const step = bytes.subarray(start, start + stepLength);
    xsalsa20(key, nonce, step, step, start / 64);
    await rest();
  }
  return bytes.subarray(signingKeyLength);
}

async function sign(sealed: Uint8Array, nonce: Uint8Array, key: Uint8Array) {
  const rest = breather();
  const signature = poly1305.create(xsalsa20(key, nonce, new Uint8Array(signingKeyLength)));
  for (let start = 0; start < sealed.length; start += stepLength) {
    signature.update(sealed.subarray(start, start + stepLength));
    await rest();
  }
  return signature.digest();
}

/** Like `sealBox`, but for whole files: the phone keeps drawing meanwhile. */
export async function sealLongBox(
  content: Uint8Array,
  nonce: Uint8Array,
  key: Uint8Array,
): Promise<Uint8Array> {
  const sealed = await combine(content, nonce, key);
  const box = new Uint8Array(boxOverhead + sealed.length);
  box.set(await sign(sealed, nonce, key));
  box.set(sealed, boxOverhead);
  return box;
}

/** Null if the box isn't authentic. */
export async function openLongBox(
  box: Uint8Array,
  nonce: Uint8Array,
  key: Uint8Array,
): Promise<Uint8Array | null> {
  const sealed = box.subarray(boxOverhead);
  const signature = await sign(sealed, nonce, key);
  if (!equalBytes(signature, box.subarray(0, boxOverhead))) return null;
  return combine(sealed, nonce, key);
}
