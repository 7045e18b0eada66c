/*
 * Reads a whole file into memory and returns its MD5 in hexadecimal.
 */
import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex } from '@noble/hashes/utils.js';

import { files } from '../storage/files';

export const md5OfFile = async (address: string): Promise<string> =>
  bytesToHex(md5(await files.read(address)));
