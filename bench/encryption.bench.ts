/*
 * Compares the app's encryption and decryption of texts with bare `secretbox` calls on the same
 * thousand texts and the same key. The bytes and nonces of the bare side are made in advance, so
 * it pays for the cipher alone, and the ratio shows what the conversions and the rest add.
 */
import nacl from 'tweetnacl';

import { toBase64 } from '@/base/bytes/base64';
import { toUtf8 } from '@/base/bytes/utf8';
import { decryptGroupText, encryptGroupText } from '@/base/crypto/texts';
import { type Rows, timeRatio } from './measure';

/**
 * `secretbox` takes a key of exactly 32 bytes and a nonce of 24.
 */
const key = nacl.randomBytes(32);
const keyText = toBase64(key);

/** From one word to a long letter, in the envelope of a message. */
const texts = Array.from({ length: 1000 }, (_, index) =>
  JSON.stringify({ contentType: 'rich_document', text: 'Ẹ káàárọ̀! '.repeat(1 + (index % 40)) }),
);
const contents = texts.map((text) => ({ content: toUtf8(text), nonce: nacl.randomBytes(24) }));

export const rows: Rows = async () => [
  {
    what: 'Encrypting and decrypting 1,000 texts',
    comparedWith: 'the bare cipher calls',
    ratio: await timeRatio(
      () => texts.forEach((text) => decryptGroupText(encryptGroupText(text, keyText), keyText)),
      () =>
        contents.forEach(({ content, nonce }) =>
          nacl.secretbox.open(nacl.secretbox(content, nonce, key), nonce, key),
        ),
    ),
    limit: 1.3,
  },
];
