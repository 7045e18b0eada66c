import { localKeyOf } from '@/areas/messages/localMessages';
import {
  clearRichDraft,
  hasRenderableOrvantaRichContent,
  loadRichDraft,
  type RichDraft,
  saveRichDraft,
} from '@/areas/richText';
import { keyedQueue } from '@/base/async';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { inbox } from '@/navigation/inbox';
import type { ChatRef, ChatSession } from '../chat.types';
import { replyQuoteOf } from '../messages/quotes';
import { type Written, withAdded } from './composer';

/** In order, so that reopening a chat reads the draft that closing it has just written. */
const enqueue = keyedQueue();

const inOrder = <Value>(chat: ChatRef, task: () => Promise<Value>) =>
  enqueue(localKeyOf(chat.me, chat.conversationId), task);

export const loadDraft = (chat: ChatSession): Promise<RichDraft | null> =>
  inOrder(chat, () => loadRichDraft(chat.me, chat.conversationId));

/** Adds to the draft of a chat. For a text the chat may be open. */
export async function addToDraft(chat: ChatRef, added: Written | string): Promise<void> {
  const { me, conversationId } = chat;
  if (chatOnScreen.__ORVANTA_ACTIVE_CHAT__ === conversationId && typeof added === 'string') {
    return inbox.leave({ pendingChatReply: { conversationId, text: added } });
  }
  await inOrder(chat, async () => {
    const stored = await loadRichDraft(me, conversationId);
    await saveRichDraft(me, conversationId, { ...stored, ...withAdded(stored, added) });
  });
}

/**
 * Saves the composer's content. While a sent message is being stored, its draft stays: if the app
 * is closed in between, the text is still there.
 */
export const autosaveRichDraft = (chat: ChatSession, storing?: Promise<unknown>): Promise<void> =>
  inOrder(chat, async () => {
    await storing;
    const { me, conversationId, store } = chat;
    const { document, plainText, richMode, replyTarget } = store.getState();
    const replyPreview = replyTarget && replyQuoteOf(chat, replyTarget);
    const isEmpty = !replyPreview && !hasRenderableOrvantaRichContent(document);
    try {
      if (isEmpty) await clearRichDraft(me, conversationId);
      else await saveRichDraft(me, conversationId, { document, plainText, richMode, replyPreview });
      store.setState({ draftSaved: true });
    } catch (error) {
      console.warn(`[ChatView] rich draft ${isEmpty ? 'clear' : 'save'} failed safely`, error);
    }
  });
