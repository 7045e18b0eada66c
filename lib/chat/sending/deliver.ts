/*
 * Delivers stored messages one at a time for each person and conversation, and records the outcome
 * with the message. An attempt checks access, makes sure that the message is sealed, transmits it
 * and stores it as sent; then the push and the conversation preview go out. Without access, a key
 * or a network the message stays queued, and the boolean tells a caller such as the outbox pass
 * whether to go on. The queue keeps the order within a conversation, and the map of attempts keeps
 * a message from being sent twice at once.
 */
import { useAppStore } from '@/store/appStore';
import { brovikAlertAlert } from '../../alerts/alertBus';
import { keyedQueue } from '../../async';
import { playSentMessageSound } from '../../chatMedia/sounds';
import { handOff } from '../../navigation/handOff';
import { hasOnlineAccess } from '../../session/access';
import { upsertConversation } from '../../supabase/repositories/conversationsRepository';
import type { ChatPlace } from '../chat.types';
import { isRefused, isTransientNetworkError, textOf } from '../errors';
import { openKeyRing } from '../keys/keyRing';
import { resolveKey } from '../keys/resolveKey';
import type { KeptMessage } from '../messages/shownMessages';
import { storeMessages } from '../messages/storeMessages';
import { announceMessage } from './push';
import { alertRefusal, explainRefusal } from './refusals';
import { isSealed, type SealedMessage, sealMessage } from './sealMessage';
import { transmit } from './transmit';

/** A conversation's messages go out one after another, whoever sends them. */
const enqueue = keyedQueue();
/**
 * Holds an attempt from the moment it is queued until it settles, so a second call in that time
 * gets the same promise.
 */
const underWay = new Map<string, Promise<boolean>>();

/**
 * Brings a message that the phone keeps to the services, and writes down how that went: "sent",
 * "queued" to be tried again, or "failed" with the reason. False when it waits. Never fails. A
 * message that is on its way doesn't go twice.
 */
export function deliverMessage(place: ChatPlace, message: KeptMessage): Promise<boolean> {
  const name = `${place.me}:${message.id}`;
  const running =
    underWay.get(name) ??
    enqueue(`${place.me}:${place.conversationId}`, () => attempt(place, message)).finally(() =>
      underWay.delete(name),
    );
  // The removal in finally can't run before this line, because promise callbacks wait for the
  // current code to end. So no settled attempt is left in the map.
  underWay.set(name, running);
  return running;
}

/**
 * An attempt can wait in the queue while someone else signs in, so the current user has to be the
 * place's own person.
 */
const canReachServices = ({ me }: ChatPlace) =>
  hasOnlineAccess() && useAppStore.getState().user?.ovUserId === me;

/**
 * True means settled, whether sent or refused, and the outbox goes on to the next message. False
 * ends its pass.
 */
async function attempt(place: ChatPlace, message: KeptMessage): Promise<boolean> {
  const sealed = canReachServices(place) && (await withCipherText(place, message));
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
      encryptedPreview: null,
    };
    // A storage error is caught inside write. Otherwise it would reach the catch below and mark a
    // transmitted message as failed.
    await write(place, sent);
    if (sealed.status !== 'sent') void playSentMessageSound();
    // The stored copy has dropped the preview, but the push still needs it, so it comes from the
    // sealed message.
    announce(place, { ...sent, encryptedPreview: sealed.encryptedPreview });
    return true;
  } catch (error) {
    if (isTransientNetworkError(error)) return keepWaiting(place, sealed);
    console.warn('[ChatView] message not sent', error);
    await markFailed(place, sealed, error);
    return true;
  }
}

/** Encrypts a message that was written before there was a key, and stores it so. Null without one. */
async function withCipherText(
  place: ChatPlace,
  message: KeptMessage,
): Promise<SealedMessage | null> {
  if (isSealed(message)) return message;
  try {
    const ring = await openKeyRing(place);
    const sealed = sealMessage(place, message, ring.current ? ring : await resolveKey(place));
    // Stored before transmission, so that a later attempt with the stored copy finds it sealed and
    // skips the key.
    await write(place, sealed);
    return sealed;
  } catch (error) {
    console.warn('[ChatView] message waits for its key', error);
    return null;
  }
}

/** What the phone can't store shows on screen nonetheless, and goes on. */
const write = (place: ChatPlace, message: KeptMessage, options?: { marksFailure: boolean }) =>
  storeMessages(place, [message], options).catch((error) => {
    console.warn('[ChatView] message state could not be stored', error);
  });

async function keepWaiting(place: ChatPlace, message: KeptMessage): Promise<boolean> {
  // A message that is queued already keeps its first queuedAt and isn't written again on every
  // pass.
  if (message.status !== 'queued') {
    await write(place, { ...message, status: 'queued', failed: false, queuedAt: Date.now() });
  }
  return false;
}

const lostGroup =
  'Your Group membership is no longer active. This queued message was not transmitted.';

async function markFailed(place: ChatPlace, message: KeptMessage, error: unknown): Promise<void> {
  let failedReason = textOf(error) || 'Send failed';
  if (isRefused(error)) {
    failedReason = place.isGroup ? lostGroup : await explainRefusal(place.contactUid);
    // The reason is stored in any case, but the alert appears only while this conversation is on
    // screen.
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
}

/** Nobody waits for any of this. */
function announce(place: ChatPlace, message: KeptMessage): void {
  const { conversationId, contactUid } = place;
  void announceMessage({
    conversationId,
    contactUid,
    messageId: message.supabaseId ?? '',
    messageType: message.type ?? 'text',
    timestamp: message.ts,
    encryptedPreview: message.encryptedPreview ?? '',
    keyVersion: message.encryptionKeyVersion ?? 1,
  });
  // A group gets the push only. For a direct chat the preview row says "New message" and never
  // holds the text.
  if (place.isGroup) return;
  upsertConversation({
    conversation_key: conversationId,
    type: 'direct',
    participants: [place.me, contactUid],
    last_message: 'New message',
    last_message_type: message.type,
    last_sender_user_id: place.me,
    last_ts: message.ts,
  }).catch((error) => console.warn('[ChatView] conversation preview update failed', error));
}
