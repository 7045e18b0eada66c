import { sha256 as digestOf } from '@noble/hashes/sha2.js';

/** `crypto.subtle` is missing on pages without HTTPS. */
export const sha256 = async (bytes: Uint8Array): Promise<Uint8Array> =>
  crypto.subtle
    ? new Uint8Array(await crypto.subtle.digest('SHA-256', bytes as Uint8Array<ArrayBuffer>))
    : digestOf(bytes);
