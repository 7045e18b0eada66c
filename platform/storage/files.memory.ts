/*
 * Keeps file contents in a Map by address, so that code which writes, reads, moves and removes
 * files runs without a device. What one method puts there the others find, for as long as the
 * module lives. `read` fetches an address that has no entry, and `open`, `readText`, `keep` and
 * `copyChanged` build on it through `this`, so they have to be called on the object.
 */
import type { FileStore } from './files.types';

const contents = new Map<string, Uint8Array>();

/** Stands in for the device's files in unit tests. */
export const files: FileStore = {
  canDownload: true,
  addressOf: (path) => `file:///documents/${path}`,
  isReadable: (address) => (contents.get(address)?.length ?? 0) > 0,
  async download(url, address) {
    const response = await fetch(url);
    const { ok, status } = response;
    // The status travels on the error, as on the phone, so that callers can tell a refusal from a
    // lost connection.
    if (!ok) throw Object.assign(new Error(`Download failed (${status})`), { status });
    contents.set(address, new Uint8Array(await response.arrayBuffer()));
  },
  async read(address) {
    return contents.get(address) ?? new Uint8Array(await (await fetch(address)).arrayBuffer());
  },
  async open(address) {
    const content = await this.read(address);
    return {
      size: content.length,
      read: async (start, length) => content.slice(start, start + length),
      close: () => {},
    };
  },
  async readText(address) {
    return new TextDecoder().decode(await this.read(address));
  },
  async write(address, content) {
    contents.set(address, content);
    return address;
  },
  async store(address, content) {
    contents.set(address, content);
  },
  async keep(picked, address) {
    contents.set(address, await this.read(picked));
    return address;
  },
  async copyChanged(from, to, _type, { sliceLength, change }) {
    const content = await this.read(from);
    const parts: Uint8Array[] = [];
    // Ten bytes in slices of four give 0–4, 4–8 and 8–10; the third is the last, as its end, 12,
    // reaches past the content.
    for (let start = 0; start < content.length; start += sliceLength) {
      const end = start + sliceLength;
      const slice = content.slice(start, end);
      parts.push(await change(slice, parts.length, end >= content.length));
    }
    contents.set(to, new Uint8Array(Buffer.concat(parts)));
    return to;
  },
  sourceOf: (address) => address,
  restore: async () => {},
  release: async () => {},
  async move(from, to) {
    const content = contents.get(from);
    if (content) contents.set(to, content);
    contents.delete(from);
  },
  remove: (address) => void contents.delete(address),
};
