import { sendGroupMessage } from '@/areas/groups/groupService';
import { insertMessage } from '@/areas/messages/repositories/messagesRepository';
import { withDeadline } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import type { ChatRef } from '../chat.types';
import type { LocalChatMessage } from '../messages/shownMessages';
import { buildGroupMentionMetadata } from './mentions';
import type { SealedMessage } from './sealMessage';

const groupSendDeadline = 15_000;

/**
 * Milliseconds. The send time of a message that waited longer is moved up to this long ago: further
 * back the reader might not notice it.
 */
export const maxSendDelay = 60_000;

interface StoredMessage {
  id: string;
  ts: number;
}

/** The row's metadata about the encrypted content. */
const describe = (message: LocalChatMessage) => ({
  key_version: message.encryptionKeyVersion,
  content_type: message.contentType ?? null,
  content_version: message.contentVersion ?? null,
  schema_version: message.schemaVersion ?? null,
  feature_version: message.featureVersion ?? null,
});

/** Stores an encrypted message on the server. Repeating it stores nothing twice. */
export async function transmit(chat: ChatRef, message: SealedMessage): Promise<StoredMessage> {
  const { status, supabaseId, ts } = message;
  if (status === 'sent' && supabaseId) return { id: supabaseId, ts };
  return chat.isGroup ? toGroup(chat, message) : toPerson(chat, message);
}

async function toPerson(chat: ChatRef, message: SealedMessage): Promise<StoredMessage> {
  const { conversationId, contactUid } = chat;
  const stored = await insertMessage({
    ...message,
    conversation_id: conversationId,
    sender_user_id: chat.me,
    receiver_user_id: contactUid,
    metadata: { ...message.metadata, ...describe(message) },
    status: 'sent',
    sent_at: Math.max(message.ts, Date.now() - maxSendDelay),
  });
  if (!stored) throw new Error('Retry message was not saved');
  return { id: stored.id, ts: stored.ts ?? message.ts };
}

async function toGroup(chat: ChatRef, message: SealedMessage): Promise<StoredMessage> {
  const { conversationId } = chat;
  const replyId = message.replyTo?.id ?? null;
  const mentions = await buildGroupMentionMetadata(conversationId, message.mentionTokens ?? []);
  const sending = sendGroupMessage({
    conversationId,
    clientMessageId: message.id,
    encryptedText: message.encryptedText,
    messageType: message.type,
    keyVersion: message.encryptionKeyVersion,
    replyToMessageId: replyId,
    metadata: {
      ...message.metadata,
      ...describe(message),
      ...mentions,
      local_id: message.id,
      group_id: conversationId,
      type: message.type,
      reply_to: replyId,
    },
  });
  const row = await withDeadline(sending, groupSendDeadline, 'Group message send timed out');
  const { id, sent_at } = fieldsOf(row);
  if (!id) throw new Error('Retry message was not saved');
  return { id: String(id), ts: Date.parse(String(sent_at)) || message.ts };
}
