import type { UploadFile } from './fileUpload.types';

/** A browser names files by `blob:` and `data:` addresses. Its blobs stay on disk until sent. */
export const postFile: UploadFile = async (url, headers, { uri, name, type }) => {
  const file = await (await fetch(uri)).blob();
  const form = new FormData();
  form.append('file', file.slice(0, file.size, type), name);
  return fetch(url, { method: 'POST', headers, body: form });
};
