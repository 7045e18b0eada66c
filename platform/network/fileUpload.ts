import { sendBytes } from './byteUpload';
import type { UploadFile } from './fileUpload.types';

export const sendFile: UploadFile = (url, file, { fields = {}, ...options }) => {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  // React Native reads the file at this address while it sends.
  form.append('file', file as unknown as Blob);
  return sendBytes(url, form, options);
};
