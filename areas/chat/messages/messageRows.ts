import type { GroupMemberRow } from '@/areas/groups/records';
import { denormalizeMessage } from '@/areas/messages/fromRow';
import type { ChatMessage, LocalMessage, MessageInput, ReplyQuote } from '@/areas/messages/records';
import { withoutQuotedText } from '@/areas/messages/secrecy';
import { type Fields, fieldsOf, firstText } from '@/base/fields';
import type { ChatSession } from '../chat.types';

/** Drops local file paths and non-web addresses that another phone sent. */
const withoutStrangeAddresses = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, value]) => {
      if (!value || !/ur[il]$/i.test(name)) return true;
      return !/^(local_?)?uri$/i.test(name) && /^https?:\/\//i.test(String(value));
    }),
  );

/** The still encrypted message of a row. */
export function messageOfRow(row: Fields): MessageInput {
  const { client_message_id, reply_to_message_id, reply_to_external_id } = row;
  const clientId = client_message_id ? { clientMessageId: String(client_message_id) } : {};
  return { ...denormalizeMessage(row), ...clientId, reply_to_message_id, reply_to_external_id };
}

/** A row with the quote that this phone has. Others could fake the text in a row's own. */
export const withOwnQuote = (row: MessageInput, copy?: LocalMessage): MessageInput => ({
  ...row,
  replyTo: copy?.replyTo?.text ? copy.replyTo : (withoutQuotedText(row.replyTo) as ReplyQuote),
});

/** A row with everything that this phone's copy has in clear. */
export function withOwnContent(row: MessageInput, copy: LocalMessage): MessageInput {
  const { text, plainText, richDocument, senderName, fileKey } = copy;
  const { mediaName = row.mediaName, mediaMime = row.mediaMime } = copy;
  const content = { text, plainText, richDocument, mediaName, mediaMime, fileKey };
  return { ...withOwnQuote(row, copy), ...content, senderName };
}

export function cleanMessage(me: string, message: MessageInput): MessageInput {
  if (message.sender === me) return message;
  const metadata = withoutStrangeAddresses(fieldsOf(message.metadata));
  // Only this phone creates system messages: nobody may fake one.
  const type = message.type === 'system' ? 'text' : message.type;
  return { ...withoutStrangeAddresses(message), type, metadata };
}

function memberName(members: readonly GroupMemberRow[], userId: string): string {
  return members.find(({ user_id }) => user_id === userId)?.display_name?.trim() ?? '';
}

/** The sender's name as the reader knows it; "" until the phone has learned a member's. */
export function knownSenderName(chat: ChatSession, message: ChatMessage): string {
  const senderId = firstText(message, 'senderOvUserId', 'sender');
  if (senderId === chat.me) return 'You';
  if (!chat.isGroup) return chat.conversation.name ?? '';
  const known = memberName(chat.store.getState().groupMembers, senderId);
  return known || message.senderName || '';
}

export const senderNameOf = (chat: ChatSession, message: ChatMessage): string =>
  knownSenderName(chat, message) || (chat.isGroup ? 'Member' : '');
