import type { UploadFile } from './fileUpload.types';
import { postForm } from './postForm';

/** Files in browsers have `blob:` and `data:` addresses. */
export const postFile: UploadFile = async (url, headers, { uri, name, type }, onProgress) => {
  const file = await (await fetch(uri)).blob();
  const form = new FormData();
  form.append('file', file.slice(0, file.size, type), name);
  return postForm(url, headers, form, onProgress);
};
