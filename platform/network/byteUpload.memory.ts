import type { PutBytes } from './byteUpload.types';

/** Node can't report the progress of an upload. */
export const putBytes: PutBytes = (url, { headers, bytes, signal }) =>
  fetch(url, { method: 'PUT', headers, body: bytes as Uint8Array<ArrayBuffer>, signal });
