/** In milliseconds. Large files may take long, but not stand still. */
const maxPause = 60_000;

/** Posts a form and tells how much of it has gone out, from 0 to 1. `fetch` can't. */
export const postForm = (
  url: string,
  headers: Record<string, string>,
  form: FormData,
  onProgress?: (share: number) => void,
): Promise<Pick<Response, 'ok' | 'status' | 'text'>> =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    let timer = setTimeout(() => request.abort(), maxPause);
    request.upload.onprogress = ({ loaded, total }) => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), maxPause);
      onProgress?.(total ? loaded / total : 0);
    };
    request.onloadend = () => clearTimeout(timer);
    request.onabort = () => reject(new TypeError('Network request timed out'));
    request.onload = () => {
      const { status, responseText } = request;
      resolve({ ok: status >= 200 && status < 300, status, text: async () => responseText });
    };
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.send(form);
  });
