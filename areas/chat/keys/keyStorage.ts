import type { StoredEntry } from '@/base/storage/storedKey';
import type { ChatRef } from '../chat.types';
import {
  secureDirectKeyStorageKey,
  secureGroupActiveVersionStorageKey,
  secureGroupKeyStorageKey,
} from '../storedKeys';

const wholeVersion = (version: unknown) => Math.max(1, Math.trunc(Number(version)) || 1);

/** Version 2, the first random key of a direct chat, has an entry of its own. */
const entryOf = ({ me, conversationId, isGroup }: ChatRef, version: number) =>
  !isGroup && version === 2
    ? secureDirectKeyStorageKey.of(me, conversationId)
    : secureGroupKeyStorageKey.of(me, conversationId, String(wholeVersion(version)));

/** An unreadable entry counts as missing: the server has the key too. */
const read = (entry: StoredEntry<string>) => entry.get().catch(() => null);

export const readKey = (chat: ChatRef, version: number): Promise<string | null> =>
  read(entryOf(chat, version));

const currentVersionOf = ({ me, conversationId }: ChatRef) =>
  secureGroupActiveVersionStorageKey.of(me, conversationId);

/** The version of this phone's last message; 0 where there is none. */
export async function readCurrentVersion(chat: ChatRef): Promise<number> {
  const stored = await read(currentVersionOf(chat));
  const version = Math.max(0, Math.trunc(Number(stored)) || 0);
  if (version || chat.isGroup) return version;
  return (await readKey(chat, 2)) ? 2 : 0;
}

/** Never fails: a key that couldn't be stored is fetched again. */
export async function storeKey(chat: ChatRef, version: number, key: string): Promise<void> {
  await entryOf(chat, version)
    .set(key)
    .catch(() => {});
}

export async function storeCurrentVersion(chat: ChatRef, version: number): Promise<void> {
  await currentVersionOf(chat)
    .set(String(version))
    .catch(() => {});
}
