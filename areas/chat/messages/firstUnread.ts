import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { supabase } from '@/server/client';
import type { ChatSession } from '../chat.types';
import { rowIdOf } from '../keys/envelopes';

export const isFromOther = (me: string, message: ChatMessage) =>
  message.type !== 'system' && message.senderOvUserId !== me;

/**
 * The loaded messages that were unread when the chat opened. Also marks the first of all, which may
 * be older than the list.
 */
export async function findUnread(chat: ChatSession): Promise<LocalMessage[]> {
  const { conversation, isGroup, me, shown, store } = chat;
  const incoming = shown.loaded().filter((message) => isFromOther(me, message));
  // A group's rows have no status per reader, so the conversation's count decides.
  const count = conversation.unreadCount ?? 0;
  const unread = isGroup
    ? incoming.slice(Math.max(0, incoming.length - count))
    : incoming.filter(({ status }) => status !== 'read');
  const isCut = isGroup ? count > incoming.length : unread.length === incoming.length;
  const first = isCut && !shown.isComplete() ? fetchFirstUnread(chat, count) : unread[0]?.id;
  const firstUnreadId = await Promise.resolve(first).catch((error) => {
    console.warn('[ChatView] the first unread message could not be found', error);
  });
  if (firstUnreadId) store.setState({ firstUnreadId });
  // The count may be older than the group's newest message.
  return isGroup && !unread.length ? incoming.slice(-1) : unread;
}

async function fetchFirstUnread(chat: ChatSession, count: number): Promise<string | undefined> {
  const incoming = supabase
    .from('ov_messages')
    .select('id, client_message_id')
    .eq('conversation_id', await rowIdOf(chat))
    .neq('sender_user_id', chat.me);
  const { data, error } = await (chat.isGroup
    ? incoming.order('sent_at', { ascending: false }).range(count - 1, count - 1)
    : incoming.neq('status', 'read').order('sent_at').limit(1));
  if (error) throw error;
  return data[0]?.client_message_id || data[0]?.id;
}
