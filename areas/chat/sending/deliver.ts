import { isSessionUnknown } from '@/areas/account/session/verifySession';
import { firstRichImage } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keyedQueue } from '@/base/async';
import { handOff } from '@/navigation/handOff';
import { hasOnlineAccess } from '@/server/access';
import { isRefused, isTransientNetworkError, reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import type { ChatPlace } from '../chat.types';
import { openKeyRing } from '../keys/keyRing';
import { resolveKey } from '../keys/resolveKey';
import type { KeptMessage } from '../messages/shownMessages';
import { storeMessages } from '../messages/storeMessages';
import { placeName } from '../placeName';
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
export function deliverMessage(place: ChatPlace, message: KeptMessage): Promise<boolean> {
  const name = `${place.me}:${message.id}`;
  const running =
    deliveries.get(name) ??
    enqueue(placeName(place), () => attempt(place, message)).then((outcome) => {
      if (outcome.status === 'sent') void announceMessage(place, outcome);
      else deliveries.delete(name);
      return outcome.status !== 'queued';
    });
  deliveries.set(name, running);
  return running;
}

const canReachServer = ({ me }: ChatPlace) =>
  hasOnlineAccess() && useAppStore.getState().user?.ovUserId === me;

/** Returns the message as it stands then. */
async function attempt(place: ChatPlace, message: KeptMessage): Promise<KeptMessage> {
  const sealed = canReachServer(place) && (await withCipherText(place, message));
  if (!sealed) return keepWaiting(place, message);
  try {
    const { id, ts } = await transmit(place, sealed);
    const sent: KeptMessage = {
      ...sealed,
      ts,
      serverId: id,
      supabaseId: id,
      status: 'sent',
      sentAt: Date.now(),
      failed: false,
    };
    await write(place, sent);
    if (sealed.status !== 'sent') void playSentMessageSound();
    return sent;
  } catch (error) {
    // Whose access ended meanwhile has been refused for that alone.
    const isForLater =
      isTransientNetworkError(error) || !canReachServer(place) || (await isSessionUnknown());
    if (isForLater) return keepWaiting(place, sealed);
    console.warn('[ChatView] message not sent', error);
    return markFailed(place, sealed, error);
  }
}

/**
 * Encrypts a message that was written before there was a key, and stores it so. Null without one.
 * What goes to a group gets the newest key: who joined since it was written has no other.
 */
async function withCipherText(
  place: ChatPlace,
  message: KeptMessage,
): Promise<SealedMessage | null> {
  // Pictures within a text are bound to its key.
  const keepsKey = !place.isGroup || message.status === 'sent' || firstRichImage(message);
  if (isSealed(message) && keepsKey) return message;
  try {
    const known = await openKeyRing(place);
    const ring = known.current && message.status !== 'queued' ? known : await resolveKey(place);
    if (isSealed(message) && message.encryptionKeyVersion === ring.current) return message;
    const sealed = sealMessage(place, message, ring);
    await write(place, sealed);
    return sealed;
  } catch (error) {
    console.warn('[ChatView] message waits for its key', error);
    return isSealed(message) ? message : null;
  }
}

/** What the phone can't store shows on screen nonetheless, and goes on. */
const write = (place: ChatPlace, message: KeptMessage, options?: { marksFailure: boolean }) =>
  storeMessages(place, [message], options).catch((error) => {
    console.warn('[ChatView] message state could not be stored', error);
  });

async function keepWaiting(place: ChatPlace, message: KeptMessage): Promise<KeptMessage> {
  if (message.status === 'queued') return message;
  const queued: KeptMessage = {
    ...message,
    status: 'queued',
    failed: false,
    queuedAt: Date.now(),
  };
  await write(place, queued);
  return queued;
}

const lostGroup =
  'Your Group membership is no longer active. This queued message was not transmitted.';

async function markFailed(
  place: ChatPlace,
  message: KeptMessage,
  error: unknown,
): Promise<KeptMessage> {
  let failedReason = reasonOf(error) || 'Send failed';
  if (isRefused(error)) {
    failedReason = place.isGroup ? lostGroup : await explainRefusal(place.contactUid);
    if (handOff.__ORVANTA_ACTIVE_CHAT__ === place.conversationId) {
      if (place.isGroup) brovikAlertAlert('Group unavailable', failedReason);
      else alertRefusal(failedReason);
    }
  }
  const failed: KeptMessage = {
    ...message,
    status: 'failed',
    failed: true,
    failedReason,
    failedAt: Date.now(),
  };
  await write(place, failed, { marksFailure: true });
  return failed;
}
