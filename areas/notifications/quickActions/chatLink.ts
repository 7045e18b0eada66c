/*
 * Runs the action that a chat link names: marking as read, muting or replying. The link is read
 * once into a LinkedChat, which is passed to the matching entry of chatActions. A link without a
 * chat or with an unknown action does nothing, and a failing action is only logged.
 */
import { inbox } from '@/navigation/inbox';
import { readActionLink } from '@/navigation/linkScheme';
import { useAppStore } from '@/store/appStore';
import { handleNotificationNavigation } from '../openNotification';
import { isGroupChat, markChatRead, muteChat } from './chatActions';

interface LinkedChat {
  reference: string;
  peer: string;
  reply: string;
}

const chatActions: Record<string, (chat: LinkedChat) => Promise<void> | void> = {
  async chat_acknowledge({ reference, peer }) {
    const me = useAppStore.getState().user?.ovUserId;
    // Signed out, this skips the group lookup as well.
    if (me) await markChatRead({ me, peer, reference, isGroup: await isGroupChat(reference) });
  },
  async chat_mute({ reference, peer }) {
    const me = useAppStore.getState().user?.ovUserId;
    const isGroup = await isGroupChat(reference);
    if (me && (isGroup || peer)) await muteChat({ me, peer, reference, isGroup });
  },
  chat_reply({ reference, peer, reply }) {
    // Left before navigating, so the chat finds its reply when it opens. The text is not sent
    // here.
    inbox.leave({ pendingChatReply: { conversationId: reference, text: reply } });
    handleNotificationNavigation({
      type: 'chat_message',
      conversationId: reference,
      senderUid: peer,
    });
  },
};

/** Runs the action in a chat notification's link. */
export async function handleChatActionLink(link: string): Promise<void> {
  const read = readActionLink(link, 'chat-action');
  const reference = read?.('conversationId');
  if (!read || !reference) return;
  const action = read('action');
  // Only the table's own keys count, not inherited names such as "toString".
  if (!Object.hasOwn(chatActions, action)) return;
  const chat = { reference, peer: read('senderUid'), reply: read('reply') };
  try {
    await chatActions[action]?.(chat);
  } catch (error) {
    // The person can still do it in the chat.
    console.warn('[Notifications] chat link failed:', error);
  }
}
