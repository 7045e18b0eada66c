/*
 * Marks chats as read or mutes them, choosing the group service or the direct chat repositories by
 * isGroup. Callers that don't know the kind of chat ask isGroupChat first.
 */
import {
  markGroupConversationRead,
  setGroupPersonalPreferences,
} from '@/areas/groups/groupService';
import { directPairOf } from '@/areas/messages/directConversationKey';
import {
  getChatSettings,
  getConversation,
  upsertChatSettings,
} from '@/areas/messages/repositories/conversationsRepository';
import { markConversationMessagesRead } from '@/areas/messages/repositories/messagesRepository';

/** For notifications and links that don't say whether the chat is a group. */
export async function isGroupChat(reference: string): Promise<boolean> {
  // A reference that splits into a pair of users is a direct chat, which saves the lookup.
  if (directPairOf(reference)) return false;
  return (await getConversation(reference))?.type === 'group';
}

interface Chat {
  me: string;
  peer: string;
  reference: string;
  isGroup: boolean;
}

/**
 * lastMessageId limits only groups; a direct chat ignores it here.
 */
export const markChatRead = ({ me, reference, isGroup }: Chat, lastMessageId?: string) =>
  isGroup
    ? markGroupConversationRead(reference, lastMessageId)
    : markConversationMessagesRead(reference, me);

/** Keeps the chat's other settings. */
export async function muteChat({ me, peer, reference, isGroup }: Chat): Promise<void> {
  if (isGroup) return setGroupPersonalPreferences(reference, { muted: true });
  // The stored settings are spread first so that the fields below override them.
  await upsertChatSettings({
    ...(await getChatSettings(me, peer)),
    owner_uid: me,
    contact_uid: peer,
    conversation_id: reference,
    muted: true,
  });
}
