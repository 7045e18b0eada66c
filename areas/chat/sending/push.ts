import type { MessagePushRequest } from '@/areas/messages/records';
import { sealedPreview } from '@/areas/messages/secrecy';
import { askAsUser } from '@/server/askApi';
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
  encryptedPreview: MessagePushRequest['encryptedPreview'];
  keyVersion: number;
}

const deadline = 8000;

/** Waits before each attempt, in milliseconds. */
const attempts = [0, 1500, 5000, 15_000];

function requestOf(push: ChatPush): MessagePushRequest {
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
  const path = push.contactUid ? '/push/message' : '/push/group-message';
  try {
    const { status, fields } = await askAsUser(path, { body: requestOf(push), deadline });
    if (status >= 200 && status < 300 && fields.ok !== false) return true;
    const kind = push.contactUid ? 'Message' : 'Group';
    throw new Error(`${kind} notification dispatch failed (${status})`);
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
