import {
  boxAlgorithm,
  type DeviceCryptoIdentity,
  ensureDeviceCryptoIdentity,
  ensureOrvantaDeviceId,
  type GroupKeyEnvelopeRow,
  isKey,
  sealGroupKey,
} from '@/base/crypto';
import { sessionToken } from '@/server/sessionToken';
import { registerDeviceCryptoKey } from './groupService';
import type { MemberDeviceKey } from './records';

/** By session. */
const registrations = new Map<string, Promise<string>>();

/**
 * Registers this phone's public key, so that others can encrypt conversation keys for it. Returns
 * the key's id. At the start of the app, several need it at the same moment, and share one request.
 */
export function registerThisPhone(): Promise<string> {
  const session = sessionToken();
  const registration =
    registrations.get(session) ?? register().finally(() => registrations.delete(session));
  registrations.set(session, registration);
  return registration;
}

async function register(): Promise<string> {
  const [identity, deviceId] = await Promise.all([
    ensureDeviceCryptoIdentity(),
    ensureOrvantaDeviceId(),
  ]);
  const { publicKey } = identity;
  return (await registerDeviceCryptoKey({ deviceId, platform: 'android', publicKey })).id;
}

export const isUsablePhone = ({
  public_encryption_key,
  algorithm,
  status,
}: MemberDeviceKey): boolean =>
  isKey(public_encryption_key) &&
  (algorithm ?? boxAlgorithm) === boxAlgorithm &&
  (status ?? 'active') === 'active';

type Recipient = Pick<MemberDeviceKey, 'id' | 'public_encryption_key'>;

/** The key, sealed for each of the phones. */
export async function sealFor(
  phones: readonly Recipient[],
  key: string,
): Promise<GroupKeyEnvelopeRow[]> {
  const own = await ensureDeviceCryptoIdentity();
  return phones.map((phone) => envelopeRow(key, phone, own));
}

function envelopeRow(key: string, phone: Recipient, own: DeviceCryptoIdentity) {
  const recipientKey = phone.public_encryption_key.trim();
  const sealed = sealGroupKey(key, recipientKey, own.publicKey, own.privateKey);
  return {
    recipient_device_key_id: phone.id,
    encrypted_key: sealed.encryptedKey,
    nonce: sealed.nonce,
    sender_public_key: sealed.senderPublicKey,
  };
}
