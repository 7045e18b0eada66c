import type { FileStore } from './files.types';

/** These addresses end with the page. */
const kept = new Set<string>();

/** Browsers store no files for the app. Those that it writes last until the page is closed. */
export const files: FileStore = {
  canDownload: false,
  addressOf: (path) => path,
  isReadable: (address) => kept.has(address),
  download: async () => {
    throw new Error('A browser has no files.');
  },
  read: async (address) => new Uint8Array(await (await fetch(address)).arrayBuffer()),
  readText: async (address) => (await fetch(address)).text(),
  write: async (_, content, type) =>
    URL.createObjectURL(new Blob([new Uint8Array(content)], { type })),
  async keep(picked) {
    kept.add(picked);
    return picked;
  },
  move: async () => {},
  remove: (address) => URL.revokeObjectURL(address),
};
