import type { ChatRef } from '@/areas/chat/chat.types';
import { findKeys, openKeyRing } from '@/areas/chat/keys/keyRing';
import { directPairOf } from '@/areas/messages/directConversationKey';
import { resolveMessageConversationId } from '@/areas/messages/repositories/messagesRepository';
import type { NotifiedChat } from './notifiedChat.types';

export const rowIdOf = ({ me, reference, isGroup }: NotifiedChat): Promise<string> =>
  isGroup ? Promise.resolve(reference) : resolveMessageConversationId(reference, me);

/** The chat as this phone names it, and keeps its keys. */
export const chatRefOf = ({ me, peer, reference, isGroup }: NotifiedChat): ChatRef => ({
  me,
  isGroup,
  conversationId: isGroup ? reference : (directPairOf(`${me}_${peer}`)?.join('_') ?? reference),
  contactUid: isGroup ? '' : peer,
});

/** Null where nobody has sealed the chat's key of this version for this phone. */
export async function keyFor(chat: NotifiedChat): Promise<string | null> {
  const ref = chatRefOf(chat);
  const ring = await openKeyRing(ref);
  await findKeys(ref, ring, [chat.keyVersion]);
  return ring.keys.get(chat.keyVersion) ?? null;
}
