import type { FileStore } from './files.types';

/** A browser keeps no files for the app: what would be one is shown from where it comes from. */
export const files: FileStore = {
  addressOf: (path) => path,
  isReadable: () => false,
  download: async () => {
    throw new Error('A browser has no files.');
  },
  move: async () => {},
  remove: () => {},
};
