import type { GroupMemberRow } from '@/areas/groups/records';
import { denormalizeMessage } from '@/areas/messages/fromRow';
import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { type Fields, fieldsOf, firstText } from '@/base/fields';
import type { ChatSession } from '../chat.types';

/** Another phone can't name files of this one, nor addresses that the app would open otherwise. */
const withoutStrangeAddresses = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, value]) => {
      if (!value || !/ur[il]$/i.test(name)) return true;
      return !/^(local_?)?uri$/i.test(name) && /^https?:\/\//i.test(String(value));
    }),
  );

/** The message of a row, before it is decrypted. */
export function messageOfRow(row: Fields): MessageInput {
  const { client_message_id, reply_to_message_id, reply_to_external_id } = row;
  const clientId = client_message_id ? { clientMessageId: String(client_message_id) } : {};
  return { ...denormalizeMessage(row), ...clientId, reply_to_message_id, reply_to_external_id };
}

export function cleanMessage(me: string, message: MessageInput): MessageInput {
  if (message.sender === me) return message;
  const metadata = withoutStrangeAddresses(fieldsOf(message.metadata));
  // What happened in a group is told by this phone: nobody else's words may look like it.
  const type = message.type === 'system' ? 'text' : message.type;
  return { ...withoutStrangeAddresses(message), type, metadata };
}

function memberName(members: readonly GroupMemberRow[], userId: string): string {
  return members.find(({ user_id }) => user_id === userId)?.display_name?.trim() ?? '';
}

/** Who has written a message, as the reader calls the person. */
export function senderNameOf(chat: ChatSession, message: ChatMessage): string {
  const senderId = firstText(message, 'senderOvUserId', 'sender');
  if (senderId === chat.me) return 'You';
  if (!chat.isGroup) return chat.conversation.name ?? '';
  const known = memberName(chat.store.getState().groupMembers, senderId);
  return known || message.senderName || 'Member';
}
