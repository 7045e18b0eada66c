import type { FileStore } from './files.types';

const sizes = new Map<string, number>();

/** Stands in for the device's files in unit tests. */
export const files: FileStore = {
  addressOf: (path) => `file:///documents/${path}`,
  isReadable: (address) => (sizes.get(address) ?? 0) > 0,
  async download(url, address) {
    const response = await fetch(url);
    if (!response.ok) throw new Error(`Download failed (${response.status})`);
    sizes.set(address, (await response.arrayBuffer()).byteLength);
  },
  async move(from, to) {
    sizes.set(to, sizes.get(from) ?? 0);
    sizes.delete(from);
  },
  remove: (address) => void sizes.delete(address),
};
