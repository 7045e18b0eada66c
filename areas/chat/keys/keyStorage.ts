import { secrets } from '@/platform/security/secrets';
import type { ChatPlace } from '../chat.types';

/** Names of secrets allow only these characters. */
const safe = (text: string) => text.replace(/[^\w.-]/g, '_');

const wholeVersion = (version: unknown) => Math.max(1, Math.trunc(Number(version)) || 1);

export const secureGroupKeyStorageKey = (userId: string, chatId: string, version?: number) =>
  `orvanta.group.key.v1.${safe(userId)}.${safe(chatId)}.${wholeVersion(version)}`;

export const secureGroupActiveVersionStorageKey = (userId: string, chatId: string) =>
  `orvanta.group.active-version.v1.${safe(userId)}.${safe(chatId)}`;

export const secureDirectKeyStorageKey = (userId: string, chatId: string) =>
  `orvanta.direct.key.v2.${safe(userId)}.${safe(chatId)}`;

/** The first key of a direct chat that phones draw has an entry of its own; later ones are rare. */
const entryOf = ({ me, conversationId, isGroup }: ChatPlace, version: number) =>
  !isGroup && version === 2
    ? secureDirectKeyStorageKey(me, conversationId)
    : secureGroupKeyStorageKey(me, conversationId, version);

/** An entry that can't be read counts as missing: the server has the key, too. */
const read = (entry: string) => secrets.get(entry).catch(() => null);

export const readKey = (place: ChatPlace, version: number): Promise<string | null> =>
  read(entryOf(place, version));

/** The version with which this phone wrote last; 0 where it has none. */
export async function readCurrentVersion(place: ChatPlace): Promise<number> {
  const stored = await read(secureGroupActiveVersionStorageKey(place.me, place.conversationId));
  const version = Math.max(0, Math.trunc(Number(stored)) || 0);
  if (version || place.isGroup) return version;
  return (await readKey(place, 2)) ? 2 : 0;
}

/** A phone that can't store keys fetches them again. */
export async function storeKey(place: ChatPlace, version: number, key: string): Promise<void> {
  await secrets.set(entryOf(place, version), key).catch(() => {});
}

export async function storeCurrentVersion(place: ChatPlace, version: number): Promise<void> {
  const entry = secureGroupActiveVersionStorageKey(place.me, place.conversationId);
  await secrets.set(entry, String(version)).catch(() => {});
}
