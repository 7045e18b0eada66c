import { markGroupConversationRead, markGroupMessageDelivered } from '@/areas/groups/groupService';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { LocalMessage } from '@/areas/messages/records';
import {
  markConversationMessagesRead,
  updateMessageStatus,
} from '@/areas/messages/repositories/messagesRepository';
import { persistent } from '@/base/async';
import { type Fields, fieldsOf, timeOf } from '@/base/fields';
import { isPageInSight, onPageInSight } from '@/navigation/pageInSight';
import { onReturnToForeground } from '@/platform/app/appState';
import { push } from '@/platform/notifications/push';
import { pushText } from '@/server/pushFields';
import type { ChatSession } from '../chat.types';
import { keepReceivedMedia } from '../media/keepReceivedMedia';
import { findUnread, isFromOther } from '../messages/firstUnread';
import { resyncRecentMessages } from '../messages/history';
import { messageOfRow } from '../messages/messageRows';
import { filterTerminatedDirectMessageRows, receiveRows } from '../messages/receiveRows';
import { playInChatReceiveSound } from '../sounds/sounds';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';
import { watchMessages } from './watchMessages';

/**
 * In ms, from a push until the message itself is here. After that, its connection is dead, which the client
 * library may notice only after half a minute.
 */
const longestWay = 2000;

/** Receives new and changed messages, and sends their receipts. */
export const watchConversationMessages: ChatJob = {
  inputs: (chat, now, online) =>
    online && now.localLoaded && now.chatKeyReady && mayParticipate(chat, now) && [],
  start(chat, isCurrent) {
    const receipts = createReceipts(chat);

    const { run: sync, stop: stopSync } = persistent(async () => {
      try {
        const added = await resyncRecentMessages(chat, isCurrent);
        if (!isCurrent()) return;
        const unread = chat.shown.isSynced ? [] : await findUnread(chat);
        chat.shown.isSynced = true;
        receipts.acknowledge([...unread, ...added]);
        // Of all that show: an earlier download may have broken off.
        void keepReceivedMedia(chat, chat.shown.loaded());
      } finally {
        if (isCurrent()) chat.store.setState({ newestChecked: true });
      }
    }, '[ChatView] recent messages could not be loaded');

    async function onRowChange(event: string, row: Fields): Promise<void> {
      if (event === 'DELETE' || !row.id) return;
      try {
        const message = messageOfRow(row);
        const knownFrom = event === 'INSERT' ? chat.shown.followTo(Number(message.ts)) : undefined;
        const rows = await filterTerminatedDirectMessageRows(chat, [message]);
        const added = await receiveRows(chat, rows, isCurrent, knownFrom);
        if (!isCurrent() || event !== 'INSERT') return;
        // The key of a new phone arrives a little later than its first message.
        if (added.some(({ text = '' }) => isUnavailableLocalText(text))) {
          chat.store.setState(({ keyResolveTick }) => ({ keyResolveTick: keyResolveTick + 1 }));
        }
        const playsSound = isPageInSight() && added.some((one) => isFromOther(chat.me, one));
        if (playsSound) void playInChatReceiveSound();
        receipts.acknowledge(added);
        void keepReceivedMedia(chat, added);
      } catch (error) {
        console.warn('[ChatView] realtime delta handling failed', error);
        void sync();
      }
    }

    void sync();
    // The connection may have ended in the background, unnoticed.
    const stopListening = onReturnToForeground(() => void sync());
    const stopWatching = watchMessages(chat, { onChange: onRowChange, onGap: sync });
    const stopHearing = push.onMessage(({ data }) => {
      if (pushText(data, 'conversationToOpen') !== chat.conversationId) return;
      setTimeout(() => {
        const isKnown = chat.shown.find(pushText(data, 'deliveredMessage')) !== undefined;
        if (isCurrent() && !isKnown) void sync();
      }, longestWay);
    });
    return () => {
      stopSync();
      stopWatching();
      stopListening();
      stopHearing();
      receipts.stop();
    };
  },
};

/** Marks messages as read while the chat can be seen, otherwise as delivered. */
function createReceipts(chat: ChatSession) {
  const { me, isGroup, conversationId, shown } = chat;
  let isReadPending = false;

  const reading = persistent(async () => {
    // The person has put the phone away or is in a call: they see the rest when they come back.
    if (!isPageInSight()) return;
    isReadPending = false;
    const lastId = lastReceived(shown.loaded())?.supabaseId;
    if (isGroup) await markGroupConversationRead(conversationId, lastId);
    else await markConversationMessagesRead(conversationId, me, lastId);
  }, '[ChatView] messages could not be marked as read');
  const markDelivered = ({ supabaseId = '' }: LocalMessage) =>
    (isGroup
      ? markGroupMessageDelivered(supabaseId)
      : updateMessageStatus(supabaseId, 'delivered', { delivered_at: Date.now() })
    ).catch((error) => console.warn('[ChatView] foreground delivery receipt failed', error));
  const stopListening = onPageInSight(() => {
    if (isReadPending) void reading.run();
  });

  return {
    acknowledge(messages: readonly LocalMessage[]) {
      const incoming = messages.filter((message) => isFromOther(me, message));
      if (!incoming.length) return;
      isReadPending = true;
      if (isPageInSight()) void reading.run();
      else for (const message of incoming) void markDelivered(message);
    },
    stop() {
      stopListening();
      reading.stop();
    },
  };
}

/** The message that the server took last. One that had waited may stand further up. */
function lastReceived(messages: readonly LocalMessage[]): LocalMessage | undefined {
  const timeOfArrival = (message: LocalMessage) =>
    timeOf(fieldsOf(message).created_at) || message.ts;
  return messages
    .filter(({ supabaseId }) => supabaseId)
    .reduce<LocalMessage | undefined>(
      (last, one) => (last && timeOfArrival(last) > timeOfArrival(one) ? last : one),
      undefined,
    );
}
