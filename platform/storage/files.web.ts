/*
 * Gives files to an app in the browser as blobs behind object URLs. `sources` leads from the
 * address that the app knows to the URL that works on this page, and the database has a copy of
 * what was stored or kept. After loading, `restore` has to run before `isReadable` and `sourceOf`
 * know those files again. Reading goes through `blobOf`, which takes object URLs and network
 * addresses alike.
 */
import type { FileStore } from './files.types';
import { completed, openStore } from './keyValue.web';

/** Where the database has the files that haven't gone out yet, by the address that the app knows. */
const prefix = 'orvanta:file:';

/** The addresses that show the kept files. They end with the page. */
const sources = new Map<string, string>();

/** Browsers store no files for the app. Those that it writes last until the page is closed. */
export const files: FileStore = {
  canDownload: false,
  addressOf: (path) => path,
  isReadable: (address) => sources.has(address),
  download: async () => {
    throw new Error('A browser has no files.');
  },
  read: async (address) => new Uint8Array(await (await blobOf(address)).arrayBuffer()),
  async open(address) {
    const blob = await blobOf(address);
    return {
      size: blob.size,
      read: async (start, length) =>
        new Uint8Array(await blob.slice(start, start + length).arrayBuffer()),
      close: () => {},
    };
  },
  readText: async (address) => (await blobOf(address)).text(),
  // The given address goes unused: only the returned URL leads to the content, and the database
  // gets no copy.
  write: async (_, content, type) =>
    URL.createObjectURL(new Blob([new Uint8Array(content)], { type })),
  async store(address, content, type) {
    const blob = new Blob([new Uint8Array(content)], { type });
    // Set before the database is asked, so the file can be shown even if saving it fails.
    sources.set(address, URL.createObjectURL(blob));
    await remember(address, blob);
  },
  async keep(picked) {
    // On this page the picked address still works, so it leads to itself. After the next load,
    // `restore` puts a fresh URL behind the same address.
    sources.set(picked, picked);
    await remember(picked, await blobOf(picked));
    return picked;
  },
  async copyChanged(from, _to, type, { sliceLength, change }) {
    const content = await blobOf(from);
    const parts: BlobPart[] = [];
    for (let start = 0; start < content.size; start += sliceLength) {
      const end = start + sliceLength;
      const slice = new Uint8Array(await content.slice(start, end).arrayBuffer());
      parts.push(new Uint8Array(await change(slice, parts.length, end >= content.size)));
    }
    return URL.createObjectURL(new Blob(parts, { type }));
  },
  sourceOf: (address) => sources.get(address) ?? address,
  async restore() {
    const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
    const names = (await completed((await openStore('readonly')).getAllKeys(range))) as string[];
    for (const name of names) {
      const address = name.slice(prefix.length);
      // What was added on this page already has a working URL.
      if (sources.has(address)) continue;
      const blob = await completed<Blob>((await openStore('readonly')).get(name));
      sources.set(address, URL.createObjectURL(blob));
    }
  },
  // Deletes the database's copy only; the entry in `sources` stays, so this page can go on showing
  // the file.
  async release(address) {
    const store = await openStore('readwrite');
    await completed(store.delete(prefix + address));
  },
  move: async () => {},
  remove(address) {
    // Frees the blob's memory. An address from `write` has no entry, as it is the object URL
    // itself. The lookup has to come before the entry is deleted.
    URL.revokeObjectURL(sources.get(address) ?? address);
    sources.delete(address);
    void files.release(address).catch(() => {});
  },
};

async function remember(address: string, blob: Blob): Promise<void> {
  try {
    const store = await openStore('readwrite');
    await completed(store.put(blob, prefix + address));
  } catch (error) {
    console.warn('[Files] a file will be lost when the page is loaded again', error);
  }
}

/** Milliseconds without anything of a file. Phones give up by themselves, browsers would wait for ever. */
const longestSilence = 30_000;

/**
 * Fetches a file whole, and aborts after too long a silence. Each part that arrives starts the
 * timer anew, so a large file may take minutes as long as it keeps coming.
 */
async function blobOf(address: string): Promise<Blob> {
  const cancel = new AbortController();
  const giveUp = () => cancel.abort();
  let timer = setTimeout(giveUp, longestSilence);
  try {
    const response = await fetch(sources.get(address) ?? address, { signal: cancel.signal });
    if (!response.ok) throw new Error(`Network request failed (${response.status})`);
    const arrivals = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(part, controller) {
        clearTimeout(timer);
        timer = setTimeout(giveUp, longestSilence);
        controller.enqueue(part);
      },
    });
    const { headers } = response;
    // Without `await` here, `finally` would stop the timer before the body has arrived. The
    // headers give the blob its type.
    return await new Response(response.body?.pipeThrough(arrivals), { headers }).blob();
  } finally {
    clearTimeout(timer);
  }
}
