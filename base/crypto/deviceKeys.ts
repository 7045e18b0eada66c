import { randomBytes } from '@/platform/security/random';
import { singleFlight } from '../async';
import { fromBase64, toBase64 } from '../bytes/base64';
import { privateKeyEntry, publicKeyEntry } from '../storedKeys';
import { keyLength, publicKeyOf } from './boxes';

export const boxAlgorithm = 'x25519-xsalsa20-poly1305';

/** What encrypts messages, in the words for people. */
export const cipherName = 'XSalsa20-Poly1305';

/** The key pair of this install, as Base64. */
export interface DeviceCryptoIdentity {
  publicKey: string;
  privateKey: string;
  algorithm: typeof boxAlgorithm;
  /** Of this form of device keys, not of any conversation's key. */
  keyVersion: 1;
}

const identityOf = (publicKey: string, privateKey: string): DeviceCryptoIdentity => ({
  publicKey,
  privateKey,
  algorithm: boxAlgorithm,
  keyVersion: 1,
});

export function isKey(text: string | null): text is string {
  try {
    return text !== null && fromBase64(text).length === keyLength;
  } catch {
    return false;
  }
}

/**
 * Creates the key pair at first use. A damaged one is replaced, and the server learns the new key
 * at the next registration.
 */
export const ensureDeviceCryptoIdentity = singleFlight(async () => {
  const [privateKey, publicKey] = await Promise.all([privateKeyEntry.get(), publicKeyEntry.get()]);
  if (isKey(privateKey) && isKey(publicKey)) return identityOf(publicKey, privateKey);

  const secretKey = randomBytes(keyLength);
  const created = identityOf(toBase64(publicKeyOf(secretKey)), toBase64(secretKey));
  await privateKeyEntry.set(created.privateKey);
  await publicKeyEntry.set(created.publicKey);
  return created;
});
