import { secrets } from '@/platform/security/secrets';
import type { ChatRef } from '../chat.types';

/** Names of secrets allow only these characters. */
const safe = (text: string) => text.replace(/[^\w.-]/g, '_');

const wholeVersion = (version: unknown) => Math.max(1, Math.trunc(Number(version)) || 1);

export const secureGroupKeyStorageKey = (userId: string, chatId: string, version?: number) =>
  `orvanta.group.key.v1.${safe(userId)}.${safe(chatId)}.${wholeVersion(version)}`;

export const secureGroupActiveVersionStorageKey = (userId: string, chatId: string) =>
  `orvanta.group.active-version.v1.${safe(userId)}.${safe(chatId)}`;

export const secureDirectKeyStorageKey = (userId: string, chatId: string) =>
  `orvanta.direct.key.v2.${safe(userId)}.${safe(chatId)}`;

/** Version 2, the first random key of a direct chat, has an entry of its own. */
const entryOf = ({ me, conversationId, isGroup }: ChatRef, version: number) =>
  !isGroup && version === 2
    ? secureDirectKeyStorageKey(me, conversationId)
    : secureGroupKeyStorageKey(me, conversationId, version);

/** An unreadable entry counts as missing: the server has the key too. */
const read = (entry: string) => secrets.get(entry).catch(() => null);

export const readKey = (chat: ChatRef, version: number): Promise<string | null> =>
  read(entryOf(chat, version));

/** The version of this phone's last message; 0 where there is none. */
export async function readCurrentVersion(chat: ChatRef): Promise<number> {
  const stored = await read(secureGroupActiveVersionStorageKey(chat.me, chat.conversationId));
  const version = Math.max(0, Math.trunc(Number(stored)) || 0);
  if (version || chat.isGroup) return version;
  return (await readKey(chat, 2)) ? 2 : 0;
}

/** Never fails: a key that couldn't be stored is fetched again. */
export async function storeKey(chat: ChatRef, version: number, key: string): Promise<void> {
  await secrets.set(entryOf(chat, version), key).catch(() => {});
}

export async function storeCurrentVersion(chat: ChatRef, version: number): Promise<void> {
  const entry = secureGroupActiveVersionStorageKey(chat.me, chat.conversationId);
  await secrets.set(entry, String(version)).catch(() => {});
}
