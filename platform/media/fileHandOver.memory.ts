import type { FileHandOver, FileToHandOver } from './fileHandOver.types';

/** What a unit test has opened, saved or shared. */
export const handedOver: FileToHandOver[] = [];

export const fileHandOver: FileHandOver = {
  async open(file) {
    handedOver.push(file);
  },
  async save(file) {
    handedOver.push(file);
    return true;
  },
  async share(file) {
    handedOver.push(file);
    return true;
  },
};
