import { isSessionUnknown } from '@/areas/account/session/verifySession';
import { localKeyOf } from '@/areas/messages/localMessages';
import { firstRichImage } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keyedQueue } from '@/base/async';
import { handOff } from '@/navigation/handOff';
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

/** A conversation's messages go out one after another, whoever sends them. */
const enqueue = keyedQueue();
/** What was sent stays here: a phone that can't write that down must not announce it each time. */
const deliveries = new Map<string, Promise<boolean>>();

/**
 * Brings a message that the phone keeps to the server, and writes down how that went: "sent",
 * "queued" to be tried again, or "failed" with the reason. False when it waits. Never fails. A
 * message that is on its way, or was sent, doesn't go twice.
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

/** Returns the message as it stands then. */
async function attempt(chat: ChatRef, message: LocalChatMessage): Promise<LocalChatMessage> {
  const sealed = canReachServer(chat) && (await withCipherText(chat, message));
  if (!sealed) return keepWaiting(chat, message);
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
    // Whose access ended meanwhile has been refused for that alone.
    const isForLater =
      isTransientNetworkError(error) || !canReachServer(chat) || (await isSessionUnknown());
    if (isForLater) return keepWaiting(chat, sealed);
    console.warn('[ChatView] message not sent', error);
    return markFailed(chat, sealed, error);
  }
}

/**
 * Encrypts a message that was written before there was a key, and stores it so. Null without one.
 * What goes to a group gets the newest key: who joined since it was written has no other.
 */
async function withCipherText(
  chat: ChatRef,
  message: LocalChatMessage,
): Promise<SealedMessage | null> {
  // Pictures within a text are bound to its key.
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

/** What the phone can't store shows on screen nonetheless, and goes on. */
const write = (chat: ChatRef, message: LocalChatMessage, options?: { marksFailure: boolean }) =>
  saveMessages(chat, [message], options).catch((error) => {
    console.warn('[ChatView] message state could not be stored', error);
  });

async function keepWaiting(chat: ChatRef, message: LocalChatMessage): Promise<LocalChatMessage> {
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
    if (handOff.__ORVANTA_ACTIVE_CHAT__ === chat.conversationId) {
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
