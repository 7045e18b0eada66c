import { randomBytes } from '@/platform/security/random';
import { secrets } from '@/platform/security/secrets';
import { singleFlight } from '../async';
import { fromBase64, toBase64 } from '../bytes/base64';
import { keyLength, publicKeyOf } from './boxes';

export const boxAlgorithm = 'x25519-xsalsa20-poly1305';

/** The key pair of this install, as Base64. */
export interface DeviceCryptoIdentity {
  publicKey: string;
  privateKey: string;
  algorithm: typeof boxAlgorithm;
  /** Of this form of device keys, not of any conversation's key. */
  keyVersion: 1;
}

const privateKeyEntry = 'orvanta.device.crypto.private.v1';
const publicKeyEntry = 'orvanta.device.crypto.public.v1';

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
 * The pair is made at first use and then kept. Where an entry is damaged a new pair takes its
 * place, which the server learns when it is registered the next time.
 */
export const ensureDeviceCryptoIdentity = singleFlight(async () => {
  const [privateKey, publicKey] = await Promise.all([
    secrets.get(privateKeyEntry),
    secrets.get(publicKeyEntry),
  ]);
  if (isKey(privateKey) && isKey(publicKey)) return identityOf(publicKey, privateKey);

  const secretKey = randomBytes(keyLength);
  const created = identityOf(toBase64(publicKeyOf(secretKey)), toBase64(secretKey));
  await secrets.set(privateKeyEntry, created.privateKey);
  await secrets.set(publicKeyEntry, created.publicKey);
  return created;
});
