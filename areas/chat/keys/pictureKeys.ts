import type { ChatMessage } from '@/areas/messages/records';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import type { MediaKey } from '@/areas/richText';
import type { ChatRef } from '../chat.types';
import { findKeys, openKeyRing } from './keyRing';

/** A key of the ring, in the form in which pictures take it. */
export const mediaKeyOf = ({ isGroup }: ChatRef, version: number, key: string): MediaKey => ({
  key,
  format: isGroup || version >= 2 ? 'base64' : 'hex',
});

/**
 * What may open the pictures of a message, or of a draft: the key of the message itself first, then
 * all others, since a forwarded picture keeps the key that it was stored with.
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
