import { sha256Hex } from '@/base/bytes/digest';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { isUuid } from '@/base/fields';
import { iamCredentialKey } from '../storedKeys';

/** Part of the names of stored credentials and keys: never change it. */
const scopeLabel = 'orvanta-development-device-scope-v1:';

/** The account and the install. The hash also names the device's key. */
interface IamScope {
  owner: string;
  device: string;
  hash: string;
}

/** Renews the session of a development build. */
export interface IamCredential {
  owner: string;
  device: string;
  credentialId: string;
  /** Valid once: each renewal returns the next one. */
  renewalToken: string;
  /** The hash of the session that this credential renews. */
  astHash: string;
  /** A renewal without an answer so far. */
  pending?: { requestId: string; startedAt: number };
  /** The result of the last renewal, until the account uses it. */
  handoff?: { previousAstHash: string; ast: string; expiresAt: string };
}

export const isHex64 = (value: unknown): value is string =>
  typeof value === 'string' && /^[\da-f]{64}$/.test(value);

export async function openIamScope(ownerId: string): Promise<IamScope> {
  const owner = ownerId.trim();
  if (!owner) throw new Error('Account identity unavailable');
  const device = await ensureOrvantaDeviceId();
  return { owner, device, hash: sha256Hex(`${scopeLabel}${owner}:${device}`) };
}

export async function loadIamCredential(scope: IamScope): Promise<IamCredential | null> {
  const text = await iamCredentialKey.of(scope.hash).get();
  if (!text) return null;
  const credential = parseCredential(text);
  const isSound =
    credential?.owner === scope.owner &&
    credential.device === scope.device &&
    isUuid(credential.credentialId) &&
    isHex64(credential.renewalToken) &&
    isHex64(credential.astHash);
  if (!isSound) throw new Error('Device renewal credentials require secure recovery.');
  return credential;
}

function parseCredential(text: string): IamCredential | null {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

export const saveIamCredential = (scope: IamScope, credential: IamCredential): Promise<void> =>
  iamCredentialKey.of(scope.hash).set(JSON.stringify(credential));
