import { findKeys, openKeyRing } from '../../chat/keys/keyRing';
import { directPairOf } from '../../messages/directConversationKey';
import { resolveMessageConversationId } from '../../supabase/repositories/messagesRepository';
import type { NotifiedChat } from './notifiedChat.types';

export const rowIdOf = ({ me, reference, isGroup }: NotifiedChat): Promise<string> =>
  isGroup ? Promise.resolve(reference) : resolveMessageConversationId(reference, me);

/** The reference under which this phone keeps the chat's keys. */
export const keyReferenceOf = ({ me, peer, reference, isGroup }: NotifiedChat): string =>
  isGroup ? reference : (directPairOf(`${me}_${peer}`)?.join('_') ?? reference);

/** Null where nobody has sealed the chat's key of this version for this phone. */
export async function keyFor(chat: NotifiedChat): Promise<string | null> {
  const { me, peer, isGroup, keyVersion } = chat;
  const place = {
    me,
    isGroup,
    conversationId: keyReferenceOf(chat),
    contactUid: isGroup ? '' : peer,
  };
  const ring = await openKeyRing(place);
  await findKeys(place, ring, [keyVersion]);
  return ring.keys.get(keyVersion) ?? null;
}
