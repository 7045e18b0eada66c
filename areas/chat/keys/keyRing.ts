import { localKeyOf } from '@/areas/messages/localMessages';
import { deriveConvKey, isKey } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import { openOwnEnvelope } from './envelopes';
import { readCurrentVersion, readKey, storeKey } from './keyStorage';

/** The keys of one conversation that are in memory. */
export interface KeyRing {
  /** The version for new messages; 0 while it is unknown. */
  current: number;
  /** By version. In a direct chat the first one is hexadecimal; all others are Base64. */
  readonly keys: Map<number, string>;
  /** When the server was last asked in vain, by version. */
  readonly misses: Map<number, number>;
}

const askAgainAfter = 3000;

const rings = new Map<string, Promise<KeyRing>>();

/** One ring for all callers, read from the phone's storage. */
export function openKeyRing(chat: ChatRef): Promise<KeyRing> {
  const name = localKeyOf(chat.me, chat.conversationId);
  const ring = rings.get(name) ?? readKeyRing(chat);
  rings.set(name, ring);
  return ring;
}

async function readKeyRing(chat: ChatRef): Promise<KeyRing> {
  const ring: KeyRing = { current: 0, keys: new Map(), misses: new Map() };
  if (!chat.isGroup) ring.keys.set(1, await deriveConvKey(chat.me, chat.contactUid));
  const version = await readCurrentVersion(chat);
  const key = version > 0 ? await readKey(chat, version) : null;
  // Ignore a damaged key: it would block all new messages, and the server has it too.
  if (isKey(key)) addKey(ring, version, key);
  return ring;
}

export function addKey(ring: KeyRing, version: number, key: string): void {
  ring.keys.set(version, key);
  ring.misses.delete(version);
  ring.current = Math.max(ring.current, version);
}

/** Looks for missing versions on the phone, then on the server. True when it found any. */
export async function findKeys(
  chat: ChatRef,
  ring: KeyRing,
  versions: Iterable<number>,
): Promise<boolean> {
  const wanted = [...new Set(versions)].filter(
    (version) =>
      Number.isInteger(version) &&
      !ring.keys.has(version) &&
      Date.now() - (ring.misses.get(version) ?? 0) > askAgainAfter,
  );
  const found = await Promise.all(
    wanted.map(async (version) => {
      const stored = await readKey(chat, version);
      const key = stored ?? (await openOwnEnvelope(chat, version).catch(() => null));
      if (key) addKey(ring, version, key);
      else ring.misses.set(version, Date.now());
      if (key && !stored) await storeKey(chat, version, key);
      return key !== null;
    }),
  );
  return found.includes(true);
}
