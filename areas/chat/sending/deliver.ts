import { isSessionUnknown } from '@/areas/account/session/verifySession';
import { localKeyOf } from '@/areas/messages/localMessages';
import { firstRichImage } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keyedQueue } from '@/base/async';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { hasOnlineAccess } from '@/server/access';
import { isRefused, isTransientNetworkError, reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import type { ChatRef } from '../chat.types';
import { openKeyRing } from '../keys/keyRing';
import { resolveKey } from '../keys/resolveKey';
import { saveMessages } from '../messages/saveMessages';
import type { LocalChatMessage } from '../messages/shownMessages';
import { playSentMessageSound } from '../sounds/sounds';
import { announceMessage } from './announceMessage';
import { alertRefusal, explainRefusal } from './refusals';
import { isSealed, type SealedMessage, sealMessage } from './sealMessage';
import { transmit } from './transmit';

/** Each conversation sends its messages in order. */
const enqueue = keyedQueue();
/**
 * Sent messages stay in here, so that a phone that can't save their status doesn't announce them
 * again and again.
 */
const deliveries = new Map<string, Promise<boolean>>();

/**
 * Sends a message and saves the outcome: "sent", "queued" to be tried again, or "failed" with the
 * reason. False when it stays queued. Never fails, and never sends a message twice.
 */
export function deliverMessage(chat: ChatRef, message: LocalChatMessage): Promise<boolean> {
  const name = `${chat.me}:${message.id}`;
  const running =
    deliveries.get(name) ??
    enqueue(localKeyOf(chat.me, chat.conversationId), () => attempt(chat, message)).then(
      (outcome) => {
        if (outcome.status === 'sent') void announceMessage(chat, outcome);
        else deliveries.delete(name);
        return outcome.status !== 'queued';
      },
    );
  deliveries.set(name, running);
  return running;
}

const canReachServer = ({ me }: ChatRef) =>
  hasOnlineAccess() && useAppStore.getState().user?.ovUserId === me;

/** Returns the message with its new status. */
async function attempt(chat: ChatRef, message: LocalChatMessage): Promise<LocalChatMessage> {
  const sealed = canReachServer(chat) && (await withCipherText(chat, message));
  if (!sealed) return queueMessage(chat, message);
  try {
    const { id, ts } = await transmit(chat, sealed);
    const sent: LocalChatMessage = {
      ...sealed,
      ts,
      serverId: id,
      supabaseId: id,
      status: 'sent',
      sentAt: Date.now(),
      failed: false,
    };
    await write(chat, sent);
    if (sealed.status !== 'sent') void playSentMessageSound();
    return sent;
  } catch (error) {
    // A refusal doesn't count if the session has ended: the message is sent after the next sign-in.
    const isForLater =
      isTransientNetworkError(error) || !canReachServer(chat) || (await isSessionUnknown());
    if (isForLater) return queueMessage(chat, sealed);
    console.warn('[ChatView] message not sent', error);
    return markFailed(chat, sealed, error);
  }
}

/**
 * Encrypts a message that was written before its key was known. Null while there is no key. Group
 * messages get the newest key, because members who joined since have no other.
 */
async function withCipherText(
  chat: ChatRef,
  message: LocalChatMessage,
): Promise<SealedMessage | null> {
  // Pictures in the text were encrypted with the same key, so it can't change.
  const keepsKey = !chat.isGroup || message.status === 'sent' || firstRichImage(message);
  if (isSealed(message) && keepsKey) return message;
  try {
    const known = await openKeyRing(chat);
    const ring = known.current && message.status !== 'queued' ? known : await resolveKey(chat);
    if (isSealed(message) && message.encryptionKeyVersion === ring.current) return message;
    const sealed = sealMessage(chat, message, ring);
    await write(chat, sealed);
    return sealed;
  } catch (error) {
    console.warn('[ChatView] message waits for its key', error);
    return isSealed(message) ? message : null;
  }
}

/** A status that can't be saved still shows, and sending goes on. */
const write = (chat: ChatRef, message: LocalChatMessage, options?: { marksFailure: boolean }) =>
  saveMessages(chat, [message], options).catch((error) => {
    console.warn('[ChatView] message state could not be stored', error);
  });

async function queueMessage(chat: ChatRef, message: LocalChatMessage): Promise<LocalChatMessage> {
  if (message.status === 'queued') return message;
  const queued: LocalChatMessage = {
    ...message,
    status: 'queued',
    failed: false,
    queuedAt: Date.now(),
  };
  await write(chat, queued);
  return queued;
}

const lostGroup =
  'Your Group membership is no longer active. This queued message was not transmitted.';

async function markFailed(
  chat: ChatRef,
  message: LocalChatMessage,
  error: unknown,
): Promise<LocalChatMessage> {
  let failedReason = reasonOf(error) || 'Send failed';
  if (isRefused(error)) {
    failedReason = chat.isGroup ? lostGroup : await explainRefusal(chat.contactUid);
    if (chatOnScreen.__ORVANTA_ACTIVE_CHAT__ === chat.conversationId) {
      if (chat.isGroup) brovikAlertAlert('Group unavailable', failedReason);
      else alertRefusal(failedReason);
    }
  }
  const failed: LocalChatMessage = {
    ...message,
    status: 'failed',
    failed: true,
    failedReason,
    failedAt: Date.now(),
  };
  await write(chat, failed, { marksFailure: true });
  return failed;
}
