import {
  ensureDeviceCryptoIdentity,
  ensureOrvantaDeviceId,
  generateGroupKey,
  openGroupKey,
  usableEnvelope,
} from '@/base/crypto';
import { isUsablePhone, registerThisPhone, sealFor } from '../envelopes';
import {
  getActiveSeclusionKeyVersion,
  getMySeclusionEnvelope,
  listSeclusionMemberCryptoKeys,
  publishSeclusionKey,
} from '../groupService';

export interface SeclusionKey {
  key: string;
  version: number;
}

/** The discussion's key for this phone. The first phone that opens the discussion creates it. */
export async function resolveSeclusionKey(sessionId: string): Promise<SeclusionKey> {
  await registerThisPhone();
  const found = await getActiveSeclusionKeyVersion(sessionId);
  const version = found || (await createKey(sessionId));
  if (!version) throw new Error('Seclusion encryption is not ready.');
  const deviceId = await ensureOrvantaDeviceId();
  // Never the key that was just created: another phone's may have been published first.
  const envelope = usableEnvelope(await getMySeclusionEnvelope(sessionId, version, deviceId));
  if (!envelope) throw new Error('This device has not received the Seclusion Discussion key.');
  const { privateKey } = await ensureDeviceCryptoIdentity();
  return { key: openGroupKey(envelope, privateKey), version };
}

async function createKey(sessionId: string): Promise<number> {
  const phones = (await listSeclusionMemberCryptoKeys(sessionId)).filter(isUsablePhone);
  if (!phones.length) throw new Error('No authorized participant device keys are available yet.');
  const envelopes = await sealFor(phones, generateGroupKey());
  // Refused if another phone was faster; its key counts then.
  await publishSeclusionKey(sessionId, 1, envelopes).catch(() => {});
  return getActiveSeclusionKeyVersion(sessionId);
}
