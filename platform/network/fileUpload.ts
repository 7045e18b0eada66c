import type { UploadFile } from './fileUpload.types';
import { postForm } from './postForm';

export const postFile: UploadFile = (url, headers, file, onProgress) => {
  const form = new FormData();
  // React Native reads the file at this address while it sends.
  form.append('file', file as unknown as Blob);
  return postForm(url, headers, form, onProgress);
};
