/*
 * Keeps the app's files in the phone's file system, where an address is a file's URI. Methods that
 * create a file make its folders first, so callers needn't prepare any. Large files go through
 * handles, which hold a position and stay open until they are closed. Nothing has to be restored
 * or released here, as files outlast the app's process, and an address is its own source.
 */
import { File, FileMode, Paths } from 'expo-file-system';

import type { FileStore } from './files.types';

export const files: FileStore = {
  canDownload: true,
  addressOf: (path) => new File(Paths.document, path).uri,
  isReadable: (address) => new File(address).size > 0,
  async download(url, address) {
    const file = new File(address);
    file.parentDirectory.create({ intermediates: true, idempotent: true });
    // A 404 in the message becomes `status: 404` on the same error; without a status, as when the
    // network is gone, the error goes on unchanged.
    await File.downloadFileAsync(url, file, { idempotent: true }).catch((error) => {
      // It says the status in words only.
      const [, status] = /response has status: (\d+)/.exec(error.message) ?? [];
      throw status ? Object.assign(error, { status: Number(status) }) : error;
    });
  },
  read: (address) => new File(address).bytes(),
  async open(address) {
    const handle = new File(address).open(FileMode.ReadOnly);
    return {
      size: handle.size ?? 0,
      async read(start, length) {
        // Setting the position before each read lets callers read in any order. Nothing is awaited
        // between the two steps, so reads that overlap can't move each other's position.
        handle.offset = start;
        return handle.readBytes(length);
      },
      close: () => handle.close(),
    };
  },
  readText: (address) => new File(address).text(),
  async write(address, content) {
    const file = new File(address);
    file.create({ intermediates: true, overwrite: true });
    file.write(content);
    return address;
  },
  async store(address, content, type) {
    await this.write(address, content, type);
  },
  async keep(picked, address) {
    const target = new File(address);
    target.parentDirectory.create({ intermediates: true, idempotent: true });
    // Other apps own what they have shared.
    const isTemporary = picked.startsWith(Paths.cache.uri);
    // Moving avoids a second copy of what lies in the app's own cache; anything else stays where
    // it was.
    const take = isTemporary ? 'move' : 'copy';
    await new File(picked)[take](target, { overwrite: true });
    return address;
  },
  async copyChanged(from, to, _type, { sliceLength, change }) {
    const source = new File(from).open();
    const file = new File(to);
    // Empties the target before the source's size is read, so `from` and `to` must be different
    // files.
    file.create({ intermediates: true, overwrite: true });
    const target = file.open();
    try {
      const { size } = new File(from);
      // Each read continues where the one before ended. Eight bytes in slices of four give two
      // rounds, the second being the last; an empty file gives none, and `change` isn't called.
      for (let index = 0; index * sliceLength < size; index++) {
        const isLast = (index + 1) * sliceLength >= size;
        target.writeBytes(await change(source.readBytes(sliceLength), index, isLast));
      }
    } finally {
      source.close();
      target.close();
    }
    return to;
  },
  sourceOf: (address) => address,
  restore: async () => {},
  release: async () => {},
  move: (from, to) => new File(from).move(new File(to), { overwrite: true }),
  remove(address) {
    try {
      new File(address).delete();
    } catch {
      // It is gone already, or stays until the next try.
    }
  },
};
