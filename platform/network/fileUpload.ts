import type { UploadFile } from './fileUpload.types';

/** Expo's `fetch` can't send a file by its address; the request below it can. */
export const postFile: UploadFile = (url, headers, file) =>
  new Promise((resolve, reject) => {
    const form = new FormData();
    // React Native reads the file at this address while it sends.
    form.append('file', file as unknown as Blob);
    const request = new XMLHttpRequest();
    request.open('POST', url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.onload = () => {
      const { status, responseText } = request;
      resolve({ ok: status >= 200 && status < 300, status, text: async () => responseText });
    };
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.send(form);
  });
