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
import type { MemberDeviceKey } from '../records';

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
  // Never the key that was just created: another phone's may have been published first.
  const key = await openOwnEnvelope(sessionId, version);
  if (!key) throw new Error('This device has not received the Seclusion Discussion key.');
  return { key, version };
}

async function openOwnEnvelope(sessionId: string, version: number): Promise<string | null> {
  const deviceId = await ensureOrvantaDeviceId();
  const envelope = usableEnvelope(await getMySeclusionEnvelope(sessionId, version, deviceId));
  if (!envelope) return null;
  const { privateKey } = await ensureDeviceCryptoIdentity();
  return openGroupKey(envelope, privateKey);
}

/** Gives the key of a discussion to new phones of its people. False if it can't; never fails. */
export async function handOnSeclusionKey(
  sessionId: string,
  version: number,
  phones: readonly MemberDeviceKey[],
): Promise<boolean> {
  try {
    const key = await openOwnEnvelope(sessionId, version);
    if (key) await publishSeclusionKey(sessionId, version, await sealFor(phones, key));
    return key !== null;
  } catch (error) {
    console.warn('[GroupCrypto] the key of a discussion could not be handed on', error);
    return false;
  }
}

async function createKey(sessionId: string): Promise<number> {
  const phones = (await listSeclusionMemberCryptoKeys(sessionId)).filter(isUsablePhone);
  if (!phones.length) throw new Error('No authorized participant device keys are available yet.');
  const envelopes = await sealFor(phones, generateGroupKey());
  // Refused if another phone was faster; its key counts then.
  await publishSeclusionKey(sessionId, 1, envelopes).catch(() => {});
  return getActiveSeclusionKeyVersion(sessionId);
}
