import type { LocalMessage } from '@/areas/messages/records';
import {
  assertOrvantaRichDocumentSendable,
  createOrvantaRichEnvelope,
  firstRichImage,
  hasRenderableOrvantaRichContent,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { withDeadline } from '@/base/async';
import { hasOnlineAccess } from '@/server/access';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession, ChatState, ComposerSnapshot } from '../chat.types';
import { clearComposer } from '../composer/composer';
import { autosaveRichDraft } from '../composer/draft';
import { clearTyping } from '../composer/typing';
import { openKeyRing } from '../keys/keyRing';
import { replyQuoteOf } from '../messages/quotes';
import { refreshLists } from '../messages/refreshLists';
import { showAndSave } from '../messages/showAndSave';
import { mayParticipate, participationLockText } from '../status';
import { deliverMessage } from './deliver';
import { mentionTokensOf } from './mentions';
import { newMessage } from './newMessage';
import { noteUnsent } from './outbox';
import { alertRefusal, findRefusal } from './refusals';

const storeDeadline = 5000;
/** In milliseconds. */
const maxClockDifference = 600_000;

/**
 * Sends the composer's content, or a rich editor's snapshot. True once the message is saved on the
 * phone; false when nothing was sent, which the person has been told.
 */
export async function sendText(chat: ChatSession, snapshot?: ComposerSnapshot): Promise<boolean> {
  const composed = await takeFromComposer(chat, snapshot);
  if (!composed) return false;
  const storing = storeSafely(chat, composed);
  void autosaveRichDraft(chat, storing);
  const message = await storing;
  // Earlier queued messages go first.
  for (const earlier of chat.shown.loaded()) {
    if (earlier.status === 'queued' && earlier.ts < message.ts) void deliverMessage(chat, earlier);
  }
  void deliverMessage(chat, message).then(() => {
    // After the message, whose arrival ends the typing indicator anyway.
    if (!chat.store.getState().plainText) clearTyping(chat);
  });
  return true;
}

/**
 * Shows the message and clears the composer at the press of the button; anything slow comes later.
 * Null where nothing can be sent.
 */
async function takeFromComposer(
  chat: ChatSession,
  snapshot?: ComposerSnapshot,
): Promise<LocalMessage | null> {
  const { shown, store } = chat;
  const { sending, messageRefusal } = store.getState();
  if (sending || !isReady(chat)) return null;
  // Offline, messages are queued without asking.
  if (messageRefusal && hasOnlineAccess() && !(await ensureDirectMessageAllowed(chat))) return null;
  try {
    const composed = composeMessage(chat, snapshot ?? store.getState());
    if (!composed) return null;
    shown.add(composed);
    clearComposer(chat);
    refreshLists(chat);
    return composed;
  } catch (error) {
    brovikAlertAlert(
      'Message not sent',
      reasonOf(error) || 'Orvanta could not prepare this encrypted rich document.',
    );
    return null;
  }
}

/** Tells the person why nothing can be sent here. */
function isReady(chat: ChatSession): boolean {
  const state = chat.store.getState();
  const refuse = (title: string, text: string) => {
    brovikAlertAlert(title, text);
    return false;
  };
  if (!mayParticipate(chat, state)) {
    const text = participationLockText(chat, state);
    return refuse('Group unavailable', text || 'You are no longer a participant in this group.');
  }
  if (!chat.me || !(chat.isGroup || chat.contactUid)) {
    return refuse(
      'Chat unavailable',
      'Orvanta is restoring the canonical chat identity. Reopen this chat and try again.',
    );
  }
  if (chat.isGroup && !state.chatKeyReady) {
    return refuse(
      'Secure chat unavailable',
      state.keyError
        ? `Encryption setup failed: ${state.keyError}`
        : 'Secure chat is still preparing. Please try again in a moment.',
    );
  }
  return true;
}

/** The server refused when the chat opened, but that may have changed. */
async function ensureDirectMessageAllowed({ contactUid, store }: ChatSession): Promise<boolean> {
  store.setState({ sending: true });
  const messageRefusal = await findRefusal(contactUid);
  store.setState({ sending: false, messageRefusal });
  if (messageRefusal) alertRefusal(messageRefusal);
  return !messageRefusal;
}

/** Null for an empty document. Throws a sentence for people if it can't be sent. */
function composeMessage(
  chat: ChatSession,
  { document, plainText }: ComposerSnapshot,
): LocalMessage | null {
  assertOrvantaRichDocumentSendable(document);
  const content = createOrvantaRichEnvelope(document, plainText.trim());
  // Refuses what is too long, while the composer still has it.
  serializeOrvantaRichEnvelope(content);
  const words = content.plainText.trim();
  if (!words && !hasRenderableOrvantaRichContent(content.document)) return null;

  const { document: richDocument, ...versions } = content;
  const { replyTarget, groupMembers } = chat.store.getState();
  return newMessage(chat, {
    ...versions,
    ts: timeOfNext(chat.store.getState()),
    type: 'rich_text',
    text: words,
    plainText: words,
    richDocument,
    ...(chat.isGroup && { mentionTokens: mentionTokensOf(words, groupMembers) }),
    ...(replyTarget && { replyTo: replyQuoteOf(chat, replyTarget) }),
  });
}

/** At least the last message's time plus one: the other phone's clock may be a little ahead. */
function timeOfNext({ messages }: ChatState): number {
  const now = Date.now();
  const last = messages.at(-1)?.ts ?? 0;
  return last >= now && last - now < maxClockDifference ? last + 1 : now;
}

/** Pictures in the text are encrypted already: notes their key, as the text needs the same one. */
async function withKeyOfPictures(chat: ChatSession, message: LocalMessage): Promise<LocalMessage> {
  if (!firstRichImage(message)) return message;
  return { ...message, encryptionKeyVersion: (await openKeyRing(chat)).current };
}

/** Never fails: a message that can't be stored is still sent. */
async function storeSafely(chat: ChatSession, composed: LocalMessage): Promise<LocalMessage> {
  const message = await withKeyOfPictures(chat, composed);
  const storing = Promise.all([showAndSave(chat, [message]), noteUnsent(chat)]);
  try {
    await withDeadline(storing, storeDeadline, 'Local message storage timed out');
  } catch (error) {
    console.warn('[ChatView] outgoing message could not be stored', error);
  }
  return message;
}
