import { createCipheriv, createDecipheriv, createHmac, randomBytes } from 'node:crypto';

const cipher = 'aes-256-gcm';
const nonceLength = 12;
const tagLength = 16;

/** Encrypts data before it is stored, so that not even the database's owner can read it. */
export class Vault {
  constructor(private readonly key: Uint8Array) {}

  seal(bytes: Uint8Array): Buffer {
    const nonce = randomBytes(nonceLength);
    const encryption = createCipheriv(cipher, this.key, nonce);
    const sealed = [encryption.update(bytes), encryption.final()];
    return Buffer.concat([nonce, encryption.getAuthTag(), ...sealed]);
  }

  /** Throws if the data was encrypted with another key, or changed since. */
  open(sealed: Uint8Array): Buffer {
    const nonce = sealed.subarray(0, nonceLength);
    const tagEnd = nonceLength + tagLength;
    const decryption = createDecipheriv(cipher, this.key, nonce);
    decryption.setAuthTag(sealed.subarray(nonceLength, tagEnd));
    return Buffer.concat([decryption.update(sealed.subarray(tagEnd)), decryption.final()]);
  }

  /** The same text always gives the same bytes, which nobody without the key can tell. */
  sign = (text: string): Buffer => createHmac('sha256', this.key).update(text).digest();

  sealRecord = (record: object): Buffer => this.seal(Buffer.from(JSON.stringify(record)));

  openRecord = <Value>(sealed: Uint8Array): Value => JSON.parse(this.open(sealed).toString());
}
