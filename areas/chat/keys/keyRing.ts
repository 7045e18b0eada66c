import { deriveConvKey, isKey } from '@/base/crypto';
import type { ChatPlace } from '../chat.types';
import { placeName } from '../placeName';
import { openOwnEnvelope } from './envelopes';
import { readCurrentVersion, readKey, storeKey } from './keyStorage';

/** The keys of one conversation that this phone has at hand. */
export interface KeyRing {
  /** The version to write with; 0 while that isn't known. */
  current: number;
  /** By version. In a direct chat the first one is hexadecimal; all others are Base64. */
  readonly keys: Map<number, string>;
  /** When the server last had no key of a version for this phone. */
  readonly misses: Map<number, number>;
}

const askAgainAfter = 3000;

const rings = new Map<string, Promise<KeyRing>>();

/** The same for everyone who asks. What the phone has stored is enough to open it. */
export function openKeyRing(place: ChatPlace): Promise<KeyRing> {
  const name = placeName(place);
  const ring = rings.get(name) ?? readKeyRing(place);
  rings.set(name, ring);
  return ring;
}

async function readKeyRing(place: ChatPlace): Promise<KeyRing> {
  const ring: KeyRing = { current: 0, keys: new Map(), misses: new Map() };
  if (!place.isGroup) ring.keys.set(1, await deriveConvKey(place.me, place.contactUid));
  const version = await readCurrentVersion(place);
  const key = version > 0 ? await readKey(place, version) : null;
  // A damaged one would keep every message from being written. The server has it, too.
  if (isKey(key)) holdKey(ring, version, key);
  return ring;
}

export function holdKey(ring: KeyRing, version: number, key: string): void {
  ring.keys.set(version, key);
  ring.misses.delete(version);
  ring.current = Math.max(ring.current, version);
}

/**
 * Fetches the keys of messages that the ring can't open yet, from this phone and then from the
 * server. True when it found any.
 */
export async function findKeys(
  place: ChatPlace,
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
      const stored = await readKey(place, version);
      const key = stored ?? (await openOwnEnvelope(place, version).catch(() => null));
      if (key) holdKey(ring, version, key);
      else ring.misses.set(version, Date.now());
      if (key && !stored) await storeKey(place, version, key);
      return key !== null;
    }),
  );
  return found.includes(true);
}
