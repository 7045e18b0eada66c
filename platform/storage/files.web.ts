import type { FileStore } from './files.types';

/** Browsers store no files for the app. Those that it writes last until the page is closed. */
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
