import { openLocalMessages, removeLocalMessage } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import {
  firstRichImage,
  hasRenderableOrvantaRichContent,
  type OrvantaRichDocument,
} from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession, ComposerSnapshot } from '../chat.types';
import { clearComposer, showInComposer } from '../composer/composer';
import { autosaveRichDraft } from '../composer/draft';
import { endTypingWithMessage } from '../composer/typing';
import { openKeyRing } from '../keys/keyRing';
import { replyQuoteOf } from '../messages/quotes';
import { refreshLists } from '../messages/refreshLists';
import { contentToSend } from './contentToSend';
import { deliverInOrder } from './deliverInOrder';
import { mayWrite } from './mayWrite';
import { mentionTokensOf } from './mentions';
import { newMessage, timeOfNext } from './newMessage';
import { noteUnsent } from './outbox';
import { saveUnsent } from './saveUnsent';

/**
 * Sends the composer's content, or a rich editor's snapshot. True once the message is saved on the
 * phone; false when nothing was sent, which the person has been told.
 */
export async function sendText(chat: ChatSession, snapshot?: ComposerSnapshot): Promise<boolean> {
  const composed = await takeFromComposer(chat, snapshot);
  if (!composed) return false;
  const storing = store(chat, composed);
  const outcome = storing.then((message) => message !== null || sendUnstored(chat, composed));
  void autosaveRichDraft(chat, outcome);
  const message = await storing;
  if (!message) return outcome;
  void deliverInOrder(chat, message).then(() => {
    if (!chat.store.getState().plainText) endTypingWithMessage(chat);
  });
  return true;
}

/** Sends a message that the phone can't keep. If it can't go out now, its words return. */
async function sendUnstored(chat: ChatSession, composed: LocalMessage): Promise<boolean> {
  const { me, conversationId, shown, store } = chat;
  if (await deliverInOrder(chat, await withKeyOfPictures(chat, composed))) return true;
  // Storing it may only have taken long.
  const storing = Promise.all([openLocalMessages(me, conversationId), noteUnsent(chat)]);
  if (await storing.then(() => true).catch(() => false)) return true;
  await removeLocalMessage(me, conversationId, composed.id).catch(() => {
    // It is gone from memory, and was never stored.
  });
  shown.drop(composed.id);
  const { text = '', plainText = text, richDocument, replyTo = null } = composed;
  const written = { plainText, document: richDocument as OrvantaRichDocument };
  const { document: typed, plainText: typedText, replyTarget } = store.getState();
  const isEmpty = !hasRenderableOrvantaRichContent(typed);
  showInComposer(chat, {
    plainText: isEmpty ? plainText : `${plainText}\n${typedText}`,
    document: isEmpty
      ? written.document
      : { type: 'doc', content: [...written.document.content, ...typed.content] },
  });
  store.setState({ replyTarget: replyTarget ?? replyTo });
  refreshLists(chat);
  brovikAlertAlert(
    'Message not sent',
    'There is no connection, and no space left on this phone to keep the message until there is. Your words are still here.',
  );
  return false;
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
  if (store.getState().sending || !(await mayWrite(chat))) return null;
  try {
    const composed = composeMessage(chat, snapshot ?? store.getState());
    if (!composed) return null;
    shown.addNew(composed);
    clearComposer(chat);
    // Formatting was only on because of a picture.
    if (!composed.text) store.setState({ richMode: false });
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

/** Null for an empty document. Throws a sentence for people if it can't be sent. */
function composeMessage(chat: ChatSession, snapshot: ComposerSnapshot): LocalMessage | null {
  const content = contentToSend(snapshot);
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

/** Pictures in the text are encrypted already: notes their key, as the text needs the same one. */
async function withKeyOfPictures(chat: ChatSession, message: LocalMessage): Promise<LocalMessage> {
  if (!firstRichImage(message)) return message;
  return { ...message, encryptionKeyVersion: (await openKeyRing(chat)).current };
}

/** Null if the phone can't store it. */
async function store(chat: ChatSession, composed: LocalMessage): Promise<LocalMessage | null> {
  const message = await withKeyOfPictures(chat, composed);
  return (await saveUnsent(chat, message)) ? message : null;
}
