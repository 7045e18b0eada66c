/*
 * Creates, stores and uses named ECDSA key pairs. The caller supplies the storage, and
 * createIamKey puts the public key and the signatures on top of it.
 */
import type { IamKey } from './iamKey.types';

interface KeyPairs {
  get(name: string): Promise<CryptoKeyPair | undefined>;
  set(name: string, pair: CryptoKeyPair): Promise<void>;
}

const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' };

/**
 * Passes each byte as an argument of its own, which suits short results only: a P-256 signature
 * has 64 bytes.
 */
const toBase64 = (bytes: ArrayBuffer) => btoa(String.fromCharCode(...new Uint8Array(bytes)));

/** Signs with the browser's own cryptography, which never shows a private key to the page. */
export function createIamKey(pairs: KeyPairs): IamKey {
  async function createPair(name: string): Promise<CryptoKeyPair> {
    // False keeps the private key from being exported; the public one can be exported regardless.
    const pair = await crypto.subtle.generateKey(algorithm, false, ['sign', 'verify']);
    // Stored before it is returned, so that sign finds every key whose public half was handed out.
    await pairs.set(name, pair);
    return pair;
  }

  return {
    async getOrCreatePublicKey(name) {
      const { publicKey } = (await pairs.get(name)) ?? (await createPair(name));
      return toBase64(await crypto.subtle.exportKey('spki', publicKey));
    },
    async sign(name, text) {
      const pair = await pairs.get(name);
      if (!pair) throw new Error('This device holds no such key.');
      const bytes = new TextEncoder().encode(text);
      return toBase64(await crypto.subtle.sign(algorithm, pair.privateKey, bytes));
    },
  };
}
