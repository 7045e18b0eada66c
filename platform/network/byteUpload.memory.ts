import type { PutBytes } from './byteUpload.types';

/** Node's requests don't report their progress. */
export const putBytes: PutBytes = (url, { headers, bytes, signal }) =>
  fetch(url, { method: 'PUT', headers, body: bytes as Uint8Array<ArrayBuffer>, signal });
