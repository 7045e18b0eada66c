import type { UploadBytes } from './fileUpload.types';

/** Node's requests don't report their progress. */
export const sendBytes: UploadBytes = (url, body, { method = 'POST', headers, signal }) =>
  fetch(url, { method, headers, body: body as Uint8Array<ArrayBuffer>, signal });
