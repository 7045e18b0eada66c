import { withSignal } from '@/base/async';
import { type Fields, fieldsOf, firstText, isoTime } from '@/base/fields';
import { markRead, updateStatus } from '@/contract/receipts';
import { supabase } from '@/server/client';
import { runProcedure } from '@/server/runProcedure';
import { denormalizeMessage } from '../fromRow';
import { patchedColumns } from '../patch';
import type { ChatMessage, MessageInput, MessageStatus } from '../records';
import { shortened } from '../repeatedFields';
import { normalizeMessage } from '../toRow';
import { resolveMessageConversationId } from './conversationIds';

export type { ChatMessage, MessageInput, MessageRow, MessageStatus } from '../records';
export { resolveMessageConversationId } from './conversationIds';

const sendDeadline = 15_000;

const messages = () => supabase.from('ov_messages');

/** The newest messages, oldest first. */
export async function listMessages(reference: string, limit = 40): Promise<ChatMessage[]> {
  return reference ? listPage(reference, limit) : [];
}

/** The newest messages before a time in milliseconds, oldest first. */
export async function listMessagesBefore(
  reference: string,
  before: number,
  limit = 40,
): Promise<ChatMessage[]> {
  return reference && before ? listPage(reference, limit, isoTime(before)) : [];
}

async function listPage(reference: string, limit: number, before?: string): Promise<ChatMessage[]> {
  const conversationId = await resolveMessageConversationId(reference);
  let request = messages().select('*').eq('conversation_id', conversationId);
  if (before) request = request.lt('sent_at', before);
  const { data, error } = await request.order('sent_at', { ascending: false }).limit(limit);
  if (error) throw error;
  return data.reverse().map(denormalizeMessage);
}

/** Stores a direct message. Sending the same id again returns the stored message. */
export async function insertMessage(message: MessageInput): Promise<ChatMessage | null> {
  const reference = String(message.conversation_id ?? '');
  if (!reference) throw new Error('Message conversation_id is required');
  const [senderId, receiverId] = ['sender', 'receiver'].map((side) =>
    firstText(message, `${side}_user_id`, `${side}UserId`, `${side}OvUserId`, `${side}_uid`, side),
  );
  if (!senderId) throw new Error('Canonical message sender_user_id is required');

  const store = async (signal: AbortSignal) => {
    const row = normalizeMessage({
      ...message,
      sender_user_id: senderId,
      receiver_user_id: receiverId || null,
      conversation_id: await resolveMessageConversationId(reference, senderId),
      metadata: { ...fieldsOf(message.metadata), conversation_key: reference },
    });
    const { sent, stored } = shortened(row);
    const { data, error } = await messages()
      .upsert(sent, { onConflict: 'id', ignoreDuplicates: true })
      // The phone has the rest of the row already.
      .select<string, Fields>(row.id ? 'sent_at, created_at' : 'id, sent_at, created_at')
      .abortSignal(signal)
      .maybeSingle();
    if (error) throw error;
    if (data) return denormalizeMessage({ ...stored, ...data });
    const [former] = row.id ? await findMessages([row.id]) : [];
    return former ?? null;
  };
  return withSignal(store, sendDeadline, 'Direct message send timed out');
}

/** As many as fit into one answer, however long they are. */
const maxIds = 40;

/** The messages with these ids that the person may read, in any order. */
export async function findMessages(ids: readonly string[]): Promise<ChatMessage[]> {
  const found: ChatMessage[] = [];
  for (let start = 0; start < ids.length; start += maxIds) {
    const some = ids.slice(start, start + maxIds);
    const { data, error } = await messages().select('*').in('id', some);
    if (error) throw error;
    found.push(...data.map(denormalizeMessage));
  }
  return found;
}

/** Sends a receipt. */
export async function updateMessageStatus(
  messageId: string,
  status: MessageStatus,
  times: { delivered_at?: unknown; read_at?: unknown } = {},
): Promise<void> {
  if (!messageId || !status) return;
  await runProcedure(updateStatus, {
    p_message_id: messageId,
    p_requested_status: status,
    p_delivered_at: times.delivered_at == null ? null : isoTime(times.delivered_at),
    p_read_at: times.read_at == null ? null : isoTime(times.read_at),
  });
}

/** Marks the messages that arrived up to the given one, or all. */
export async function markConversationMessagesRead(
  reference: string,
  readerId: string,
  lastId?: string,
): Promise<void> {
  if (!reference || !readerId) return;
  await runProcedure(markRead, {
    p_conversation_id: await resolveMessageConversationId(reference),
    p_reader_user_id: readerId,
    p_read_at: new Date().toISOString(),
    p_last_message_id: lastId || null,
  });
}

export async function markConversationMessagesDelivered(
  reference: string,
  ownId: string,
): Promise<void> {
  if (!reference || !ownId) return;
  const { data, error } = await messages()
    .select('id')
    .eq('conversation_id', await resolveMessageConversationId(reference))
    .eq('receiver_user_id', ownId)
    .eq('status', 'sent')
    .limit(500);
  if (error) throw error;
  for (const { id } of data) {
    await updateMessageStatus(id, 'delivered', { delivered_at: Date.now() });
  }
}

/** Marks the message's file as saved on the receiver's phone. */
export async function markMessageMediaSaved(
  messageId: string,
  savedAt: number | string = Date.now(),
): Promise<void> {
  if (!messageId) return;
  const time = new Date(savedAt);
  if (Number.isNaN(time.getTime())) throw new Error('Invalid media saved timestamp');
  const { error } = await messages()
    .update({ media_saved_at: time.toISOString() })
    .eq('id', messageId);
  if (error) throw error;
}

/** Reactions and stars are keys of the message's metadata. */
export const updateMessagePatch = (messageId: string, patch: Fields = {}): Promise<void> =>
  bulkUpdateMessages([messageId], patch);

export async function bulkUpdateMessages(
  messageIds: string[] = [],
  patch: Fields = {},
): Promise<void> {
  const ids = [...new Set(messageIds.filter(Boolean))];
  if (!ids.length) return;
  const { error } = await messages().update(patchedColumns(patch)).in('id', ids);
  if (error) throw error;
}

/** The content of a message that was deleted for everyone. */
export const deletedContent = {
  deleted: true,
  text: '',
  plainText: '',
  plain_text: '',
  richText: '',
  rich_text: '',
  encryptedText: null,
  encrypted_text: null,
  imageUrl: null,
  image_url: null,
  videoUrl: null,
  video_url: null,
  audioUrl: null,
  audio_url: null,
  mediaUrl: null,
  media_url: null,
  fileUrl: null,
  file_url: null,
  mediaName: null,
  media_name: null,
  mediaMime: null,
  media_mime: null,
  storagePath: null,
  storage_path: null,
  sealed_file: null,
  fileKey: null,
};

export const softDeleteMessage = (messageId: string, extra: Fields = {}): Promise<void> =>
  updateMessagePatch(messageId, { ...deletedContent, ...extra });

/** The content of a message that was emptied because it was old. */
export const expiredContent = { ...deletedContent, expired: true, caption: '', richDocument: null };

/**
 * Empties up to `limit` of the oldest messages before a time in milliseconds. Returns their ids: as
 * long as there are so many, others may be left. `now` is the same for all that go together.
 */
export async function markExpiredMessages(
  reference: string,
  cutoff: number,
  limit = 30,
  now = Date.now(),
): Promise<string[]> {
  if (!reference || !cutoff) return [];
  const before = isoTime(cutoff);
  const { data, error } = await messages()
    .select('id')
    .eq('conversation_id', await resolveMessageConversationId(reference))
    .lt('sent_at', before)
    .is('metadata->>expired', null)
    .order('sent_at')
    .limit(limit);
  if (error) throw error;
  const ids: string[] = data.map(({ id }) => id);
  const marks = { expired: true, expiredAt: now, expired_at: now, caption: '' };
  await bulkUpdateMessages(ids, { ...deletedContent, ...marks });
  return ids;
}
