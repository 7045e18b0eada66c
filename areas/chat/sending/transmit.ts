import { sendGroupMessage } from '@/areas/groups/groupService';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { insertMessage } from '@/areas/messages/repositories/messagesRepository';
import { withDeadline } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import type { ChatRef } from '../chat.types';
import { mediaTypeOf } from '../media/attachment';
import { messageOfRow, withOwnContent } from '../messages/messageRows';
import { buildGroupMentionMetadata } from './mentions';
import type { SealedMessage } from './sealMessage';

const groupSendDeadline = 15_000;

/**
 * Milliseconds. The send time of a message that waited longer is moved up to this long ago: further
 * back the reader might not notice it.
 */
export const maxSendDelay = 60_000;

/** The row's metadata about the encrypted content and the file. */
const describe = (message: LocalMessage) => ({
  ...(mediaTypeOf(message) && {
    media_url: message.mediaUrl,
    media_type: message.type,
    media_name: message.mediaName,
    media_mime: message.mediaMime,
    media_size: message.mediaSize,
    duration: message.duration,
    note_kind: message.noteKind,
    storage_path: message.storagePath,
    caption: '',
  }),
  key_version: message.encryptionKeyVersion,
  content_type: message.contentType ?? null,
  content_version: message.contentVersion ?? null,
  schema_version: message.schemaVersion ?? null,
  feature_version: message.featureVersion ?? null,
});

/**
 * Stores an encrypted message on the server, and returns it as sent. Repeating it stores nothing
 * twice.
 */
export async function transmit(chat: ChatRef, message: SealedMessage): Promise<LocalMessage> {
  const row = await (chat.isGroup ? toGroup(chat, message) : toPerson(chat, message));
  if (!row?.id) throw new Error('Retry message was not saved');
  // As the row will come back through the change feed, so that nothing changes then.
  const { id, conversationId } = message;
  const sent = { ...message, ...withOwnContent(row, message), id, conversationId };
  return { ...sent, ts: row.ts ?? message.ts, status: 'sent', failed: false };
}

const toPerson = (chat: ChatRef, message: SealedMessage): Promise<MessageInput | null> =>
  insertMessage({
    ...message,
    conversation_id: chat.conversationId,
    sender_user_id: chat.me,
    receiver_user_id: chat.contactUid,
    metadata: { ...message.metadata, ...describe(message) },
    status: 'sent',
    sent_at: Math.max(message.ts, Date.now() - maxSendDelay),
  });

async function toGroup(chat: ChatRef, message: SealedMessage): Promise<MessageInput> {
  const { conversationId } = chat;
  const { encryptedText } = message;
  if (!encryptedText) throw new Error('Group encryption is not ready');
  const replyId = message.replyTo?.id ?? null;
  const mentions = await buildGroupMentionMetadata(conversationId, message.mentionTokens ?? []);
  const sending = sendGroupMessage({
    conversationId,
    clientMessageId: message.id,
    encryptedText,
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
  return messageOfRow(fieldsOf(row));
}
