import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';

import { toHex } from './hex';

/** SHA-256 of a text, as 64 lower-case hexadecimal digits. */
export const sha256Hex = (text: string): string => toHex(sha256(utf8ToBytes(text)));
