/*
 * Checks encryption from single texts up to the keys of a device. One set of 32 bytes serves as
 * the group key in Base64 and as the direct key in hexadecimal digits, which lets the tests read
 * with one form what the other has written. Reading a direct chat gives a placeholder text when it
 * fails, while group texts, key envelopes and writing with a bad key throw. The last test works on
 * stored secrets and damages one of them.
 */
import nacl from 'tweetnacl';

import { secrets } from '@/platform/security/secrets';
import { fromBase64, toBase64 } from '../bytes/base64';
import { toHex } from '../bytes/hex';
import { toUtf8 } from '../bytes/utf8';
import * as crypto from './';

const ann = '3b0b2f5e-1c7d-4a51-9a34-0c1f6f1d2a11';
const bob = 'a1b2c3d4-0000-4000-8000-000000000002';
/**
 * The bytes run from 0 to 217, so none wraps around at 256.
 */
const key = new Uint8Array(32).map((_, index) => index * 7);
const groupKey = toBase64(key);
const directKey = toHex(key);

describe('texts', () => {
  // The long text has 100,000 bytes: it takes the other cipher library, which starts at 1024, and
  // several rounds of the Base64 conversion. A decoder would drop the mark at the start unless
  // told to keep it.
  test.each([
    ['an empty one', ''],
    ['one of many alphabets', 'Ẹ káàárọ̀ 👋'],
    ['one with a mark at its start', '\uFEFFHello'],
    ['a long one', 'long '.repeat(20_000)],
  ])('come back as they were, and look different each time: %s', (_, text) => {
    const one = crypto.encryptGroupText(text, groupKey);
    expect(crypto.decryptGroupText(one, groupKey)).toBe(text);
    expect(crypto.encryptGroupText(text, groupKey)).not.toBe(one);

    // Another implementation of the same encryption can read them, whatever their length.
    const [tag, nonce = '', box = ''] = one.split('.');
    const content = nacl.secretbox.open(fromBase64(box), fromBase64(nonce), key);
    // If the box doesn't open, the key's own bytes are decoded instead, and the comparison fails.
    expect([tag, new TextDecoder('utf-8', { ignoreBOM: true }).decode(content ?? key)]).toEqual([
      'OV2',
      text,
    ]);
  });

  test('have one form for both kinds of keys', () => {
    const direct = crypto.encryptText('Hello', ` ${directKey.toUpperCase()} `);
    expect(crypto.decryptGroupText(direct, groupKey)).toBe('Hello');
    expect(crypto.decryptText(crypto.encryptGroupText('Hello', groupKey), directKey)).toBe('Hello');
    // The length is `OV2.` with 4 characters, the nonce of 24 bytes with 32, a dot, and the box,
    // which is 16 bytes longer than its content. Without content that makes 4 + 32 + 1 + 24 = 61.
    // For 240 bytes the box has 256, which take 344 characters, so the sum is 381.
    expect(crypto.encryptText('', directKey)).toHaveLength(61);
    expect(crypto.encryptText('a'.repeat(240), directKey)).toHaveLength(381);
  });

  // Sealed outside the tests, because the table below is built before any of them runs.
  const sealed = crypto.encryptText('Hello', directKey);
  const longSealed = crypto.encryptText('Hello '.repeat(1000), directKey);
  const otherKey = directKey.replace(/^../, 'ff');

  // The wrong key is tried with both lengths because the libraries fail differently: one returns
  // null, the other throws, and `openBox` turns that into null.
  test.each([
    ['nothing', '', directKey, ''],
    ['an old text', toBase64(toUtf8('Hdnok')), '0123456789abcdef', 'Hello'],
    ['an old text without its key', 'SGVsbG8=', '', '[Encrypted message]'],
    ['no cipher text at all', 'Hello there!', directKey, '[Encrypted message]'],
    ['a part too few', 'OV2.AAAA', directKey, '[Unable to decrypt message]'],
    ['a part too many', `${sealed}.AAAA`, directKey, '[Unable to decrypt message]'],
    ['another key', sealed, otherKey, '[Unable to decrypt message]'],
    ['another key for a long text', longSealed, otherKey, '[Unable to decrypt message]'],
    ['no usable key', sealed, directKey.slice(1), '[Unable to decrypt message]'],
  ])('of a direct chat never fail to read: %s', (_, cipherText, withKey, text) => {
    expect(crypto.decryptText(cipherText, withKey)).toBe(text);
  });

  test('fail with a reason where that matters', () => {
    const { encryptText, decryptGroupText } = crypto;
    expect(() => encryptText('Hello', directKey.slice(1))).toThrow(
      'Invalid Orvanta direct-message key',
    );
    expect(() => decryptGroupText('OV1|Hello', groupKey)).toThrow(
      'Unsupported Orvanta group cipher',
    );
    expect(() => decryptGroupText(sealed, crypto.generateGroupKey())).toThrow(
      'Group message authentication failed',
    );
  });
});

test('two people derive the same key, whoever asks', async () => {
  const derived = await crypto.deriveConvKey(ann, bob);
  expect(derived).toMatch(/^[\da-f]{64}$/);
  // The ids are sorted before they are hashed, so their order doesn't matter.
  expect(await crypto.deriveConvKey(bob, ann)).toBe(derived);
});

test('a conversation key reaches the device it is sealed for, and no other', () => {
  const [sender, recipient, stranger] = [1, 2, 3].map(() => {
    const { publicKey, secretKey } = nacl.box.keyPair();
    return { publicKey: toBase64(publicKey), privateKey: toBase64(secretKey) };
  }) as [Pair, Pair, Pair];
  const conversationKey = crypto.generateGroupKey();
  const envelope = crypto.sealGroupKey(
    conversationKey,
    recipient.publicKey,
    sender.publicKey,
    sender.privateKey,
  );
  // The recipient's private key and the sender's public key give the same shared key that sealed
  // the envelope. The stranger's private key gives another one, with which the box doesn't open.
  expect(crypto.openGroupKey(envelope, recipient.privateKey)).toBe(conversationKey);
  expect(() => crypto.openGroupKey(envelope, stranger.privateKey)).toThrow(
    'Group key envelope authentication failed',
  );

  // The blank before the key must be gone from the resulting envelope.
  const row = {
    encrypted_key: ` ${envelope.encryptedKey}`,
    nonce: envelope.nonce,
    sender_public_key: envelope.senderPublicKey,
  };
  expect(crypto.usableEnvelope(row)).toEqual(envelope);
  // The nonce is too short, `?` isn't Base64, and the last row lacks the sender's key. Each gives
  // null instead of an error.
  for (const damage of [{ nonce: 'AAAA' }, { encrypted_key: '?' }, { sender_public_key: null }]) {
    expect(crypto.usableEnvelope({ ...row, ...damage })).toBeNull();
  }
});

type Pair = { publicKey: string; privateKey: string };

test('callers that overlap on a new phone get one key pair, which a damaged entry replaces', async () => {
  const [one, other] = await Promise.all([
    crypto.ensureDeviceCryptoIdentity(),
    crypto.ensureDeviceCryptoIdentity(),
  ]);
  expect(other).toEqual(one);
  expect(await crypto.ensureDeviceCryptoIdentity()).toEqual(one);

  // Only the public half is damaged, yet the private key must change too, as the two belong
  // together. The new pair then has to last.
  await secrets.set('orvanta.device.crypto.public.v1', 'not a key');
  const replaced = await crypto.ensureDeviceCryptoIdentity();
  expect(replaced.privateKey).not.toBe(one.privateKey);
  expect(await crypto.ensureDeviceCryptoIdentity()).toEqual(replaced);
});
