import type { UploadFile } from './fileUpload.types';

/** Node has no `XMLHttpRequest`. */
export const postFile: UploadFile = async (url, headers, { uri, name, type }) => {
  const file = await (await fetch(uri)).blob();
  const form = new FormData();
  form.append('file', file.slice(0, file.size, type), name);
  return fetch(url, { method: 'POST', headers, body: form });
};
