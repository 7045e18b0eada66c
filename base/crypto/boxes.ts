import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import nacl from 'tweetnacl';

import { randomBytes } from '@/platform/security/random';
import { fromBase64 } from '../bytes/base64';

export const keyLength = nacl.secretbox.keyLength;
export const nonceLength = nacl.secretbox.nonceLength;
/** What a box is longer than its content. */
export const boxOverhead = nacl.secretbox.overheadLength;

let hasRandomSource = false;

/** The cipher library finds no random source of its own on a phone. */
export function ensureNaClPrng(): void {
  if (hasRandomSource) return;
  nacl.setPRNG((target, count) => target.set(randomBytes(count)));
  hasRandomSource = true;
}

ensureNaClPrng();

export const drawKey = (): Uint8Array => nacl.randomBytes(keyLength);
export const drawNonce = (): Uint8Array => nacl.randomBytes(nonceLength);

export const publicKeyOf = (secretKey: Uint8Array): Uint8Array =>
  nacl.box.keyPair.fromSecretKey(secretKey).publicKey;

/** From this length on the other library is the quicker one. Both make the same boxes. */
const longContent = 1024;

export function sealBox(content: Uint8Array, nonce: Uint8Array, key: Uint8Array): Uint8Array {
  if (content.length < longContent) return nacl.secretbox(content, nonce, key);
  return xsalsa20poly1305(key, nonce).encrypt(content);
}

/** Null if the box isn't authentic. */
export function openBox(box: Uint8Array, nonce: Uint8Array, key: Uint8Array): Uint8Array | null {
  if (box.length < longContent) return nacl.secretbox.open(box, nonce, key);
  const cipher = xsalsa20poly1305(key, nonce);
  try {
    return cipher.decrypt(box);
  } catch {
    return null;
  }
}

const maxSharedKeys = 64;
const sharedKeys = new Map<string, Uint8Array>();

/** The key that two devices share. To compute one takes a phone as long as a hundred boxes. */
export function sharedKeyOf(publicKey: string, secretKey: string): Uint8Array {
  const name = `${publicKey} ${secretKey}`;
  const known = sharedKeys.get(name);
  if (known) return known;
  const key = nacl.box.before(fromBase64(publicKey), fromBase64(secretKey));
  const [oldest] = sharedKeys.keys();
  if (sharedKeys.size >= maxSharedKeys && oldest !== undefined) sharedKeys.delete(oldest);
  sharedKeys.set(name, key);
  return key;
}
