/*
 * Records files for unit tests instead of handing them over. Opening, saving and sharing add to
 * one list in order, and saving and sharing report success.
 */
import type { FileHandOver, FileToHandOver, SharedWords } from './fileHandOver.types';

/** What a unit test has opened, saved or shared. */
export const handedOver: (FileToHandOver & Partial<SharedWords>)[] = [];

export const fileHandOver: FileHandOver = {
  forgetShared() {},
  async open(file) {
    handedOver.push(file);
  },
  async save(file) {
    handedOver.push(file);
    return true;
  },
  async share(file, _title, words) {
    handedOver.push({ ...file, ...words });
    return true;
  },
};
