import { hexToBytes } from '@noble/hashes/utils.js';

import { fromBase64, toBase64 } from '../bytes/base64';
import { fromUtf8, toUtf8 } from '../bytes/utf8';
import { drawNonce, openBox, sealBox } from './boxes';

const tag = 'OV2';

/** How every text leaves the phone: the tag, the nonce and the box, both as Base64. */
export type ChatCipherText = `${typeof tag}.${string}.${string}`;

function seal(text: string, key: Uint8Array): ChatCipherText {
  const nonce = drawNonce();
  return `${tag}.${toBase64(nonce)}.${toBase64(sealBox(toUtf8(text), nonce, key))}`;
}

function open(nonce: string, box: string, key: Uint8Array): string | null {
  const content = openBox(fromBase64(box), fromBase64(nonce), key);
  return content && fromUtf8(content);
}

/** For groups, and for direct messages from key version 2 on. The key is Base64. */
export const encryptGroupText = (text: string, key: string): ChatCipherText =>
  seal(text, fromBase64(key));

export function decryptGroupText(cipherText: string, key: string): string {
  const [foundTag, nonce, box] = String(cipherText ?? '').split('.');
  if (foundTag !== tag || !nonce || !box) throw new Error('Unsupported Orvanta group cipher');
  const text = open(nonce, box, fromBase64(key));
  if (text === null) throw new Error('Group message authentication failed');
  return text;
}

function directKeyOf(key: string): Uint8Array {
  const digits = String(key ?? '').trim();
  if (!/^[\da-f]{64}$/i.test(digits)) throw new Error('Invalid Orvanta direct-message key');
  return hexToBytes(digits);
}

/** For direct messages of key version 1. The key is hexadecimal. */
export const encryptText = (text: string, key: string): ChatCipherText =>
  seal(text, directKeyOf(key));

/** Never fails: what can't be read comes back as a marker in square brackets. */
export function decryptText(cipherText: string, key: string): string {
  const given = String(cipherText ?? '');
  if (!given.startsWith(`${tag}.`)) return legacyDecryptText(given, key);
  try {
    const [, nonce, box, ...rest] = given.split('.');
    const text = nonce && box && !rest.length ? open(nonce, box, directKeyOf(key)) : null;
    return text ?? '[Unable to decrypt message]';
  } catch {
    return '[Unable to decrypt message]';
  }
}

/** Senders and readers of a message choose alike, by its conversation and its key version. */
export const textCipherOf = (isGroup: boolean, keyVersion: number) =>
  isGroup || keyVersion >= 2
    ? { encrypt: encryptGroupText, decrypt: decryptGroupText }
    : { encrypt: encryptText, decrypt: decryptText };

/** Texts of the first versions: each character is combined with one digit of the key. */
function legacyDecryptText(given: string, key: string): string {
  if (!given) return '';
  try {
    if (!key) throw new Error('A key is missing');
    const text = fromUtf8(fromBase64(given));
    return Array.from({ length: text.length }, (_, index) => {
      const digit = parseInt(key.charAt(index % key.length), 16) || 0;
      return String.fromCharCode(text.charCodeAt(index) ^ digit);
    }).join('');
  } catch {
    return '[Encrypted message]';
  }
}
