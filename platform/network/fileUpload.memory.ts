import { files } from '../storage/files.memory';
import type { UploadFile } from './fileUpload.types';

/** Node has no `XMLHttpRequest`. */
export const postFile: UploadFile = async (url, headers, { uri, name, type }) => {
  const form = new FormData();
  form.append('file', new Blob([new Uint8Array(await files.read(uri))], { type }), name);
  return fetch(url, { method: 'POST', headers, body: form });
};
