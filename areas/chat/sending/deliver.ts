import { isSessionUnknown } from '@/areas/account/session/unknownSession';
import { localKeyOf, openLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { insertMessageAttachment } from '@/areas/messages/repositories/attachmentsRepository';
import { compactMessagePreview, firstRichImage } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keyedQueue } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { hasOnlineAccess } from '@/server/access';
import { serverNow } from '@/server/clock';
import {
  isRefused,
  isServerFault,
  isTransientNetworkError,
  reasonOf,
} from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import type { ChatRef } from '../chat.types';
import { keyForSending } from '../keys/sendingKey';
import { needsUpload } from '../media/attachment';
import { playSentMessageSound } from '../sounds/sounds';
import { announceMessage } from './announceMessage';
import { passInterval } from './nextPass';
import { alertRefusal, explainRefusal } from './refusals';
import { type SealedMessage, sealMessage, withCipher } from './sealMessage';
import { transmit } from './transmit';

/** Each conversation sends its messages in order. */
const enqueue = keyedQueue();
/** How often a message of each conversation had to wait. */
const waits = new Map<string, number>();
/**
 * Sent messages stay in here, so that a phone that can't save their status doesn't announce them
 * again and again.
 */
const deliveries = new Map<string, Promise<boolean>>();

/**
 * Sends a message and saves the outcome: "sent", "queued" to be tried again, or "failed" with the
 * reason. False when it stays queued. Never fails, and never sends a message twice.
 */
export function deliverMessage(chat: ChatRef, message: LocalMessage): Promise<boolean> {
  const name = deliveryName(chat.me, message.id);
  const conversation = localKeyOf(chat.me, chat.conversationId);
  const waitsBefore = waits.get(conversation);
  const running =
    deliveries.get(name) ??
    enqueue(conversation, async () => {
      if (await isDeleted(chat, message)) return true;
      // Those behind a message that has to wait do so too, at once: they keep their order.
      const mustWait = message.status !== 'sent' && waits.get(conversation) !== waitsBefore;
      const outcome = await (mustWait ? queueMessage(chat, message) : attempt(chat, message));
      if (outcome.status === 'queued') waits.set(conversation, (waits.get(conversation) ?? 0) + 1);
      if (outcome.status === 'sent') void announceMessage(chat, outcome);
      else deliveries.delete(name);
      return outcome.status !== 'queued';
    });
  deliveries.set(name, running);
  return running;
}

/** How often the server has failed at each message, and since when. */
const faults = new Map<string, { count: number; since: number }>();
const maxFaults = 10;
/** The outbox needs this long for them. Each new message is another try for those before it. */
const leastWait = (maxFaults - 1) * passInterval;

/** A message at which the server always fails mustn't keep back those behind it for ever. */
function isWorthAnotherTry(name: string, error: unknown): boolean {
  const { count, since } = faults.get(name) ?? { count: 0, since: Date.now() };
  const isEarly = count + 1 < maxFaults || Math.abs(Date.now() - since) < leastWait;
  const isWorthIt = isEarly && (isServerFault(error) || isKeyRetired(error));
  if (isWorthIt) faults.set(name, { count: count + 1, since });
  else faults.delete(name);
  return isWorthIt;
}

const deliveryName = (me: string, messageId: string) => `${me}:${messageId}`;

/** Ends with the running delivery of a message, if there is one. */
export const deliveryOf = async (me: string, messageId: string): Promise<void> => {
  await deliveries.get(deliveryName(me, messageId));
};

/** Somebody may delete a message while it waits for those before it. */
async function isDeleted({ me, conversationId }: ChatRef, { id }: LocalMessage): Promise<boolean> {
  const stored = await openLocalMessages(me, conversationId).catch(() => []);
  // From the end, where it almost always is.
  return stored.findLast((message) => message.id === id)?.deleted === true;
}

const canReachServer = ({ me }: ChatRef) =>
  hasOnlineAccess() && useAppStore.getState().user?.ovUserId === me;

/** Returns the message with its new status. */
async function attempt(chat: ChatRef, message: LocalMessage): Promise<LocalMessage> {
  // The server has it, but its push hasn't gone out.
  if (message.status === 'sent') return message;
  // The app was closed during the upload.
  if (needsUpload(message)) return markFailed(chat, message, new Error('Upload failed'));
  const sealed = canReachServer(chat) && (await sealForAll(chat, message));
  if (!sealed) return queueMessage(chat, message);
  try {
    const sent = await transmit(chat, message, sealed).catch(async (error) => {
      if (!isKeyRetired(error)) throw error;
      const anew = await sealForAll(chat, message, true);
      if (!anew) throw new Error('The connection ended before the new key was there');
      return transmit(chat, message, anew);
    });
    await write(chat, sent);
    void playSentMessageSound();
    void describeFile(sent);
    return sent;
  } catch (error) {
    // A refusal doesn't count if the session has ended: the message is sent after the next sign-in.
    const isForLater =
      isTransientNetworkError(error) ||
      !canReachServer(chat) ||
      (await isSessionUnknown()) ||
      isWorthAnotherTry(deliveryName(chat.me, message.id), error);
    // The server may have it though the answer got lost. With its preview, others are still told.
    if (isForLater) return queueMessage(chat, message, sealed);
    console.warn('[ChatView] message not sent', error);
    return markFailed(chat, message, error);
  }
}

/** The server has the message, so whatever goes wrong now doesn't count. */
async function describeFile(message: LocalMessage): Promise<void> {
  const { supabaseId = '', storagePath, mediaSize } = message;
  if (!storagePath) return;
  await insertMessageAttachment({
    messageId: supabaseId,
    storagePath,
    sizeBytes: mediaSize,
  }).catch((error) => console.warn('[ChatView] file could not be described', error));
}

/** Somebody has left the group, or joined it, since this phone asked for the key. */
const isKeyRetired = (error: unknown): boolean => fieldsOf(error).code === '55000';

/** Encrypts a message with the newest key that this phone can get. Null while there is none. */
async function sealForAll(
  chat: ChatRef,
  message: LocalMessage,
  isRetired = false,
): Promise<SealedMessage | null> {
  try {
    const key = await keyForSending(chat, {
      // Pictures in the text are encrypted already, and their readers try the message's key first.
      version: firstRichImage(message) && !isRetired ? message.encryptionKeyVersion : undefined,
      // Members who have joined a group since the message was written have only its newest key.
      isNewest: isRetired || (chat.isGroup && message.status === 'queued'),
    });
    return sealMessage(chat, message, key);
  } catch (error) {
    console.warn('[ChatView] message waits for its key', error);
    return null;
  }
}

/** A status that can't be stored still shows, and sending goes on. */
const write = (chat: ChatRef, message: LocalMessage, options?: { marksFailure: boolean }) =>
  upsertLocalMessages(chat.me, chat.conversationId, [message], options).catch((error) => {
    console.warn('[ChatView] message state could not be stored', error);
  });

async function queueMessage(
  chat: ChatRef,
  message: LocalMessage,
  tried?: SealedMessage,
): Promise<LocalMessage> {
  const isNews = tried !== undefined && !message.encryptedPreview;
  if (message.status === 'queued' && !isNews) return message;
  const queued: LocalMessage = {
    ...(isNews ? withCipher(message, tried) : message),
    status: 'queued',
    failed: false,
    queuedAt: Date.now(),
  };
  await write(chat, queued);
  return queued;
}

const lostGroup =
  'Your Group membership is no longer active. This queued message was not transmitted.';

/** When people who were elsewhere in the app last heard of a refusal, by conversation. */
const toldElsewhere = new Map<string, number>();
/** In milliseconds. Several messages may have waited, and one reason is enough for all. */
const tellingInterval = 60_000;

function tellRefusal(chat: ChatRef, message: LocalMessage, reason: string): void {
  const { conversationId, isGroup } = chat;
  if (chatOnScreen.__ORVANTA_ACTIVE_CHAT__ === conversationId) {
    if (isGroup) brovikAlertAlert('Group unavailable', reason);
    else alertRefusal(reason);
    return;
  }
  if (Date.now() - (toldElsewhere.get(conversationId) ?? 0) < tellingInterval) return;
  toldElsewhere.set(conversationId, Date.now());
  brovikAlertAlert(`“${compactMessagePreview(message, 40)}” was not sent`, reason);
}

/** Stores that a message couldn't be sent, and explains a refusal. */
export async function markFailed(
  chat: ChatRef,
  message: LocalMessage,
  error: unknown,
): Promise<LocalMessage> {
  let failedReason = reasonOf(error) || 'Send failed';
  if (isRefused(error)) {
    failedReason = chat.isGroup ? lostGroup : await explainRefusal(chat);
    tellRefusal(chat, message, failedReason);
  }
  const failed: LocalMessage = {
    ...message,
    // Much may have come while it waited. It stays where it is seen.
    ts: Math.max(message.ts, serverNow()),
    status: 'failed',
    failed: true,
    failedReason,
    failedAt: Date.now(),
  };
  await write(chat, failed, { marksFailure: true });
  return failed;
}
