import type { ChatRef } from '@/areas/chat/chat.types';
import { findKeys, openKeyRing } from '@/areas/chat/keys/keyRing';
import { directPairOf } from '@/areas/messages/directConversationKey';
import type { NotifiedChat } from './notifiedChat.types';

/** The reference under which this phone stores the chat and its keys. */
export const chatRefOf = ({
  me,
  peer,
  reference,
  isGroup,
}: Omit<NotifiedChat, 'keyVersion'>): ChatRef => ({
  me,
  isGroup,
  conversationId: isGroup ? reference : (directPairOf(`${me}_${peer}`)?.join('_') ?? reference),
  contactUid: isGroup ? '' : peer,
});

/** The chat's key of this version, or null if this phone has none. */
export async function keyFor(chat: NotifiedChat): Promise<string | null> {
  const ref = chatRefOf(chat);
  const ring = await openKeyRing(ref);
  await findKeys(ref, ring, [chat.keyVersion]);
  return ring.keys.get(chat.keyVersion) ?? null;
}
