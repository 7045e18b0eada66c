import type { PutBytes } from './byteUpload.types';

/** Node has no request that tells how far it has come. */
export const putBytes: PutBytes = (url, { headers, bytes, signal }) =>
  fetch(url, { method: 'PUT', headers, body: bytes as Uint8Array<ArrayBuffer>, signal });
