import type { FileStore } from './files.types';

/**
 * A browser keeps no files for the app: what would be one is shown from where it comes from. What
 * the app itself writes lasts until the page is left.
 */
export const files: FileStore = {
  addressOf: (path) => path,
  isReadable: () => false,
  download: async () => {
    throw new Error('A browser has no files.');
  },
  read: async (address) => new Uint8Array(await (await fetch(address)).arrayBuffer()),
  write: async (_, content, type) =>
    URL.createObjectURL(new Blob([new Uint8Array(content)], { type })),
  move: async () => {},
  remove: (address) => URL.revokeObjectURL(address),
};
