import { sendGroupMessage } from '@/areas/groups/groupService';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { insertMessage } from '@/areas/messages/repositories/messagesRepository';
import { withDeadline } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import type { ChatRef } from '../chat.types';
import { mediaTypeOf } from '../media/attachment';
import { messageOfRow, withOwnContent } from '../messages/messageRows';
import { buildGroupMentionMetadata } from './mentions';
import { type SealedMessage, withCipher } from './sealMessage';

const groupSendDeadline = 15_000;

/**
 * Milliseconds. The send time of a message that waited longer is moved up to this long ago: further
 * back the reader might not notice it.
 */
export const maxSendDelay = 60_000;

/** The row's metadata about the encrypted content and the file. */
const describe = (message: SealedMessage) => ({
  ...(mediaTypeOf({ type: message.type }) && {
    media_url: message.mediaUrl,
    media_type: message.type,
    media_size: message.mediaSize,
    duration: message.duration,
    note_kind: message.noteKind,
    storage_path: message.storagePath,
    sealed_file: message.sealedFile,
    caption: '',
  }),
  key_version: message.encryptionKeyVersion,
  content_type: message.contentType ?? null,
  content_version: message.contentVersion ?? null,
  schema_version: message.schemaVersion ?? null,
  feature_version: message.featureVersion ?? null,
});

/**
 * Stores an encrypted message on the server, and returns the message as sent. Repeating it stores
 * nothing twice.
 */
export async function transmit(
  chat: ChatRef,
  message: LocalMessage,
  sealed: SealedMessage,
): Promise<LocalMessage> {
  const row = await (chat.isGroup ? toGroup(chat, sealed) : toPerson(chat, sealed));
  if (!row?.id) throw new Error('Retry message was not saved');
  // As the row will come back through the change feed, so that nothing changes then.
  const { id, conversationId } = message;
  const own = withOwnContent(row, message);
  const sent = { ...withCipher(message, sealed), ...own, id, conversationId };
  return { ...sent, ts: row.ts ?? message.ts, status: 'sent', failed: false };
}

const toPerson = (chat: ChatRef, sealed: SealedMessage): Promise<MessageInput | null> =>
  insertMessage({
    ...sealed,
    localId: sealed.id,
    conversation_id: chat.conversationId,
    sender_user_id: chat.me,
    receiver_user_id: chat.contactUid,
    replyTo: sealed.answeredId ? { id: sealed.answeredId, type: sealed.answeredType } : null,
    metadata: { ...sealed.metadata, ...describe(sealed) },
    status: 'sent',
    sent_at: Math.max(sealed.ts, serverNow() - maxSendDelay),
  });

async function toGroup(chat: ChatRef, sealed: SealedMessage): Promise<MessageInput> {
  const { conversationId } = chat;
  const { id, type, answeredId } = sealed;
  const mentions = await buildGroupMentionMetadata(conversationId, sealed.mentionTokens ?? []);
  const sending = sendGroupMessage({
    conversationId,
    clientMessageId: id,
    encryptedText: sealed.encryptedText,
    messageType: type,
    keyVersion: sealed.encryptionKeyVersion,
    replyToMessageId: answeredId,
    metadata: {
      ...sealed.metadata,
      ...describe(sealed),
      ...mentions,
      local_id: id,
      group_id: conversationId,
      type,
      reply_to: answeredId,
    },
  });
  const row = await withDeadline(sending, groupSendDeadline, 'Group message send timed out');
  return messageOfRow(fieldsOf(row));
}
