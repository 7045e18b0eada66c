/*
 * Seals and opens with AES-GCM, by the browser's cryptography where it exists and by a script
 * otherwise. Both append the 16-byte tag to the ciphertext, so either opens what the other has
 * sealed.
 */
import type { OpenAes } from './aes.types';

const name = 'AES-GCM';
/**
 * Changes the type only and copies nothing.
 */
const owned = (bytes: Uint8Array) => bytes as Uint8Array<ArrayBuffer>;

/** `crypto.subtle` is missing on pages without HTTPS. */
export const openAes: OpenAes = async (bytes) => {
  const { subtle } = crypto;
  if (!subtle) {
    // Loaded on demand, so that other pages needn't fetch it.
    const { gcm } = await import('@noble/ciphers/aes.js');
    return {
      seal: async (content, nonce) => gcm(bytes, nonce).encrypt(content),
      open: async (sealed, nonce) => gcm(bytes, nonce).decrypt(sealed),
    };
  }
  const key = await subtle.importKey('raw', owned(bytes), name, false, ['encrypt', 'decrypt']);
  return {
    seal: async (content, nonce) =>
      new Uint8Array(await subtle.encrypt({ name, iv: owned(nonce) }, key, owned(content))),
    open: async (sealed, nonce) =>
      new Uint8Array(await subtle.decrypt({ name, iv: owned(nonce) }, key, owned(sealed))),
  };
};
