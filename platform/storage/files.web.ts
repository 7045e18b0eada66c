import type { FileStore } from './files.types';

/**
 * Browsers keep no files: downloads fail, so pictures are shown from their web address. Written
 * files last until the page is left.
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
