/**
 * AES-256-GCM by the device itself, which takes some 10 milliseconds for a megabyte where a script
 * takes 200. A nonce serves only once for each key.
 */
interface Aes {
  seal(content: Uint8Array, nonce: Uint8Array): Promise<Uint8Array>;
  /** Rejects if the content isn't what was sealed. */
  open(sealed: Uint8Array, nonce: Uint8Array): Promise<Uint8Array>;
}

export type OpenAes = (key: Uint8Array) => Promise<Aes>;
