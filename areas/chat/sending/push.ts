import { sealedPreview } from '@/areas/messages/secrecy';
import type { RequestOf } from '@/contract/api';
import { announceGroupMessage, announceMessage } from '@/contract/pushes';
import { ask } from '@/server/ask';
import { useAppStore } from '@/store/appStore';

interface ChatPush {
  /** A group's id, or both people's ids joined. */
  conversationId: string;
  /** The other person's id; "" in a group. */
  contactUid: string;
  messageId: string;
  messageType: string;
  /** In milliseconds. */
  timestamp: number;
  encryptedPreview: string;
  keyVersion: number;
}

/** Waits before each attempt, in milliseconds. */
const attempts = [0, 1500, 5000, 15_000];

function requestOf(push: ChatPush): RequestOf<typeof announceMessage> {
  const { conversationId, contactUid, keyVersion, ...message } = push;
  const user = useAppStore.getState().user;
  const receiver = contactUid
    ? ({
        convId: conversationId,
        recipientOvUserId: contactUid,
        receiverOvUserId: contactUid,
        type: 'chat_message',
      } as const)
    : { groupId: conversationId };
  return {
    ...message,
    ...receiver,
    conversationId,
    keyVersion: String(keyVersion),
    senderUid: user?.ovUserId ?? '',
    senderName: user?.name || 'Orvanta',
    preview: sealedPreview,
    body: sealedPreview,
  };
}

/** Asks the server to send the push for a stored message. False when that failed; never throws. */
export async function sendChatPushNotification(push: ChatPush): Promise<boolean> {
  try {
    await ask(push.contactUid ? announceMessage : announceGroupMessage, requestOf(push));
    return true;
  } catch (error) {
    console.warn('[ChatView] message push failed', error);
    return false;
  }
}

/** Retries for a while, also after the chat was closed. */
export async function pushWithRetries(push: ChatPush): Promise<void> {
  for (const wait of attempts) {
    if (wait) await new Promise((resolve) => setTimeout(resolve, wait));
    if (await sendChatPushNotification(push)) return;
  }
  console.warn('[ChatView] notification dispatch retry window exhausted', push.messageId);
}
