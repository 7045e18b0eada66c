import { File, Paths } from 'expo-file-system';

import type { FileStore } from './files.types';

export const files: FileStore = {
  addressOf: (path) => new File(Paths.document, path).uri,
  isReadable: (address) => new File(address).size > 0,
  async download(url, address) {
    const file = new File(address);
    file.parentDirectory.create({ intermediates: true, idempotent: true });
    await File.downloadFileAsync(url, file, { idempotent: true });
  },
  read: (address) => new File(address).bytes(),
  async write(address, content) {
    const file = new File(address);
    file.create({ intermediates: true, overwrite: true });
    file.write(content);
    return address;
  },
  move: (from, to) => new File(from).move(new File(to), { overwrite: true }),
  remove(address) {
    try {
      new File(address).delete();
    } catch {
      // It is gone already, or stays until the next try.
    }
  },
};
