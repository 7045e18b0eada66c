import type { UploadBytes } from './fileUpload.types';

/** Uses XMLHttpRequest, as `fetch` doesn't report progress. */
export const sendBytes: UploadBytes = (
  url,
  body,
  { method = 'POST', headers, onProgress, signal },
) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded, total }) => onProgress?.(total ? loaded / total : 0);
    request.onload = () => {
      const { status, responseText } = request;
      resolve({
        ok: status >= 200 && status < 300,
        status,
        headers: { get: (name) => request.getResponseHeader(name) },
        text: async () => responseText,
      });
    };
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.onabort = () => reject(new Error('The upload was cancelled.'));
    signal.addEventListener('abort', () => {
      // One that is done would forget the headers of its answer.
      if (request.readyState !== request.DONE) request.abort();
    });
    // React Native and browsers both accept bytes, and set the content length.
    request.send(body as Uint8Array<ArrayBuffer>);
  });
