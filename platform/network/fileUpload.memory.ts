/*
 * Sends the form with Node's own fetch, after reading the whole file into memory.
 */
import { files } from '../storage/files.memory';
import type { UploadFile } from './fileUpload.types';

/** Node has no `XMLHttpRequest`. */
export const sendFile: UploadFile = async (
  url,
  { uri, name, type },
  { fields = {}, ...options },
) => {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.append(field, value);
  form.append('file', new Blob([new Uint8Array(await files.read(uri))], { type }), name);
  // The options may replace POST, but the body comes last and stays the form.
  return fetch(url, { method: 'POST', ...options, body: form });
};
