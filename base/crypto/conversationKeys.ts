import { fromBase64, toBase64 } from '../bytes/base64';
import { sha256Hex } from '../bytes/digest';
import { fromUtf8, toUtf8 } from '../bytes/utf8';
import { fieldsOf, firstText } from '../fields';
import {
  boxOverhead,
  drawKey,
  drawNonce,
  keyLength,
  nonceLength,
  openBox,
  sealBox,
  sharedKeyOf,
} from './boxes';
import { boxAlgorithm, isKey } from './deviceKeys';

/** A conversation's key, sealed for one device. All texts are Base64. */
export interface GroupKeyEnvelope {
  encryptedKey: string;
  nonce: string;
  senderPublicKey: string;
  algorithm: typeof boxAlgorithm;
}

/** An envelope as stored on the server. */
export interface GroupKeyEnvelopeRow {
  recipient_device_key_id: string;
  encrypted_key: string;
  nonce: string;
  sender_public_key: string;
  algorithm?: string;
}

/** A new key for a conversation: 32 random bytes as Base64. */
export const generateGroupKey = (): string => toBase64(drawKey());

export function sealGroupKey(
  key: string,
  recipientPublicKey: string,
  senderPublicKey: string,
  senderPrivateKey: string,
): GroupKeyEnvelope {
  const nonce = drawNonce();
  // The key's text is what all versions of the app seal, not its bytes.
  const box = sealBox(toUtf8(key), nonce, sharedKeyOf(recipientPublicKey, senderPrivateKey));
  return {
    encryptedKey: toBase64(box),
    nonce: toBase64(nonce),
    senderPublicKey,
    algorithm: boxAlgorithm,
  };
}

export function openGroupKey(
  envelope: Pick<GroupKeyEnvelope, 'encryptedKey' | 'nonce' | 'senderPublicKey'>,
  privateKey: string,
): string {
  const sharedKey = sharedKeyOf(envelope.senderPublicKey, privateKey);
  const content = openBox(fromBase64(envelope.encryptedKey), fromBase64(envelope.nonce), sharedKey);
  if (!content) throw new Error('Group key envelope authentication failed');
  const key = fromUtf8(content);
  // Any member can seal something else, with which nobody could encrypt.
  if (!isKey(key)) throw new Error('Group key envelope holds no key');
  return key;
}

/** The envelope of a row, or null where it could not be opened by anyone. */
export function usableEnvelope(row: unknown): GroupKeyEnvelope | null {
  const fields = fieldsOf(row);
  const encryptedKey = firstText(fields, 'encrypted_key');
  const nonce = firstText(fields, 'nonce');
  const senderPublicKey = firstText(fields, 'sender_public_key');
  try {
    const isUsable =
      fromBase64(senderPublicKey).length === keyLength &&
      fromBase64(nonce).length === nonceLength &&
      fromBase64(encryptedKey).length >= boxOverhead;
    return isUsable ? { encryptedKey, nonce, senderPublicKey, algorithm: boxAlgorithm } : null;
  } catch {
    return null;
  }
}

/** Never changes: every message of key version 1 depends on it. */
const directKeyLabel = ':orvanta-direct-v1';

/**
 * The key of version 1 between two people, as 64 hexadecimal digits. Whoever knows both ids can
 * compute it, so it only serves to read old messages and to reach someone without a device key.
 */
export async function deriveConvKey(userId: string, otherUserId: string): Promise<string> {
  return sha256Hex([userId, otherUserId].sort().join('|') + directKeyLabel);
}
