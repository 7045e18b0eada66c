import { markGroupConversationRead, markGroupMessageDelivered } from '@/areas/groups/groupService';
import {
  markConversationMessagesRead,
  updateMessageStatus,
} from '@/areas/messages/repositories/messagesRepository';
import { repeatable } from '@/base/async';
import type { Fields } from '@/base/fields';
import { isInForeground, onReturnToForeground } from '@/platform/app/appState';
import { watchRows } from '@/server/watchRows';
import type { ChatSession } from '../chat.types';
import { rowIdOf } from '../keys/envelopes';
import { resyncRecentMessages } from '../messages/history';
import { messageOfRow } from '../messages/messageRows';
import { filterTerminatedDirectMessageRows, receiveRows } from '../messages/receiveRows';
import type { LocalChatMessage } from '../messages/shownMessages';
import { playInChatReceiveSound } from '../sounds/sounds';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

/** Follows the conversation's messages, and tells their senders that they have arrived. */
export const watchConversationMessages: ChatJob = {
  inputs: (chat, now, online) =>
    online && now.localLoaded && now.chatKeyReady && mayParticipate(chat, now) && [],
  start(chat, isCurrent) {
    const receipts = createReceipts(chat);
    let stopWatching = () => {};

    const sync = repeatable(async () => {
      try {
        const added = await resyncRecentMessages(chat, isCurrent);
        if (!isCurrent()) return;
        const unread = chat.shown.isSynced ? [] : findUnread(chat);
        chat.shown.isSynced = true;
        receipts.acknowledge([...unread, ...added]);
      } catch (error) {
        console.warn('[ChatView] recent messages could not be loaded', error);
      }
      if (isCurrent()) chat.store.setState({ newestChecked: true });
    });

    async function onRowChange(event: string, row: Fields): Promise<void> {
      if (event === 'DELETE' || !row.id) return;
      try {
        const rows = await filterTerminatedDirectMessageRows(chat, [messageOfRow(row)]);
        const added = await receiveRows(chat, rows, isCurrent);
        if (!isCurrent() || event !== 'INSERT') return;
        const isHeard = isInForeground() && added.some((one) => isFromOther(chat.me, one));
        if (isHeard) void playInChatReceiveSound();
        receipts.acknowledge(added);
      } catch (error) {
        console.warn('[ChatView] realtime delta handling failed', error);
      }
    }

    void sync();
    // The connection may have ended behind another app, and notices that only later.
    const stopListening = onReturnToForeground(() => void sync());
    rowIdOf(chat)
      .then((conversationId) => {
        if (!isCurrent()) return;
        stopWatching = watchRows({
          name: `chatview_messages_${conversationId}`,
          tables: ['ov_messages'],
          conversationId,
          onChange: onRowChange,
          onGap: sync,
        });
      })
      .catch((error) => console.warn('[ChatView] message realtime setup failed', error));
    return () => {
      stopWatching();
      stopListening();
      receipts.stop();
    };
  },
};

const isFromOther = (me: string, message: LocalChatMessage) =>
  message.type !== 'system' && message.senderOvUserId !== me;

/** Only what somebody may have looked at counts as read; the rest has been delivered. */
function createReceipts(chat: ChatSession) {
  const { me, isGroup, conversationId, shown } = chat;
  let isOwing = false;

  const markRead = repeatable(async () => {
    isOwing = false;
    const newest = shown.loaded().findLast(({ supabaseId }) => supabaseId);
    if (isGroup) await markGroupConversationRead(conversationId, newest?.supabaseId);
    else await markConversationMessagesRead(conversationId, me);
  });
  const markDelivered = ({ supabaseId = '' }: LocalChatMessage) =>
    isGroup
      ? markGroupMessageDelivered(supabaseId)
      : updateMessageStatus(supabaseId, 'delivered', { delivered_at: Date.now() });
  const warn = (error: unknown) => {
    isOwing = true;
    console.warn('[ChatView] foreground delivery receipt failed', error);
  };
  const stopListening = onReturnToForeground(() => {
    if (isOwing) markRead().catch(warn);
  });

  return {
    acknowledge(messages: readonly LocalChatMessage[]) {
      const incoming = messages.filter((message) => isFromOther(me, message));
      if (!incoming.length) return;
      if (isInForeground()) return void markRead().catch(warn);
      isOwing = true;
      for (const message of incoming) void markDelivered(message).catch(warn);
    },
    stop: stopListening,
  };
}

/** What waited to be read when the chat opened. The list marks where it begins. */
function findUnread({ conversation, isGroup, me, shown, store }: ChatSession): LocalChatMessage[] {
  const incoming = shown.loaded().filter((message) => isFromOther(me, message));
  // Rows of a group don't say who has read them.
  const count = Math.min(conversation.unreadCount ?? 0, incoming.length);
  const unread = isGroup
    ? incoming.slice(incoming.length - count)
    : incoming.filter(({ status }) => status !== 'read');
  if (unread[0]) store.setState({ firstUnreadId: unread[0].id });
  // The list's count may be older than a group's newest message.
  return isGroup && !unread.length ? incoming.slice(-1) : unread;
}
