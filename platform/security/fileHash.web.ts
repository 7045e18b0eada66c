import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex } from '@noble/hashes/utils.js';

import { files } from '../storage/files';

const sliceSize = 4 * 1024 * 1024;

/** The MD5 of a file in hexadecimal. Reads it slice by slice: films are too large for the memory. */
export async function md5OfFile(address: string): Promise<string> {
  const file = await files.open(address);
  const hash = md5.create();
  for (let start = 0; start < file.size; start += sliceSize) {
    hash.update(await file.read(start, sliceSize));
  }
  return bytesToHex(hash.digest());
}
