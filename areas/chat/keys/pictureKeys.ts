import type { ChatMessage } from '@/areas/messages/records';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import type { MediaKey } from '@/areas/richText';
import type { ChatRef } from '../chat.types';
import { findKeys, openKeyRing } from './keyRing';

/** Converts a conversation's key to the form that pictures use. */
export const mediaKeyOf = ({ isGroup }: ChatRef, version: number, key: string): MediaKey => ({
  key,
  format: isGroup || version >= 2 ? 'base64' : 'hex',
});

/**
 * The keys to try for a message's or draft's pictures: the message's own first, then all others, as
 * a forwarded picture keeps its original key.
 */
export async function pictureKeysOf(chat: ChatRef, message?: ChatMessage): Promise<MediaKey[]> {
  const ring = await openKeyRing(chat);
  const version = message ? encryptionVersionForMessage(message) : ring.current;
  await findKeys(chat, ring, [version]);
  const newestFirst = [...ring.keys].sort(([one], [other]) => other - one);
  const own = newestFirst.filter(([each]) => each === version);
  const others = newestFirst.filter(([each]) => each !== version);
  return [...own, ...others].map(([each, key]) => mediaKeyOf(chat, each, key));
}
