/*
 * Fetches the file's address to get a blob, then leaves the sending and its progress to sendBytes.
 */
import { files } from '../storage/files.web';
import { sendBytes } from './byteUpload';
import type { UploadFile } from './fileUpload.types';

/** Files in browsers have `blob:` and `data:` addresses. */
export const sendFile: UploadFile = async (
  url,
  { uri, name, type },
  { fields = {}, ...options },
) => {
  const file = await (await fetch(files.sourceOf(uri))).blob();
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.append(field, value);
  // A slice of the full size has the same bytes but carries the caller's type.
  form.append('file', file.slice(0, file.size, type), name);
  return sendBytes(url, form, options);
};
