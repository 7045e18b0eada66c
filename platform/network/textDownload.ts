import type { DownloadText } from './textDownload.types';

/** In milliseconds. A large file may take long, but not stand still. */
const maxPause = 60_000;

/** Uses XMLHttpRequest, as `fetch` doesn't report progress. The phone itself decodes the text. */
export const downloadText: DownloadText = (url, { headers = {}, onProgress }) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('GET', url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    let timer = setTimeout(() => request.abort(), maxPause);
    request.onprogress = ({ loaded }) => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), maxPause);
      onProgress(loaded);
    };
    request.onloadend = () => clearTimeout(timer);
    request.onabort = () => reject(new TypeError('Network request timed out'));
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.onload = () => {
      if (request.status === 200) resolve(request.responseText);
      else reject(new Error(`The file could not be downloaded (${request.status}).`));
    };
    request.send();
  });
