import { localKeyOf } from '@/areas/messages/localMessages';
import {
  clearRichDraft,
  hasRenderableOrvantaRichContent,
  loadRichDraft,
  type RichDraft,
  saveRichDraft,
} from '@/areas/richText';
import { keyedQueue } from '@/base/async';
import type { ChatSession } from '../chat.types';
import { replyQuoteOf } from '../messages/quotes';

/** Whoever opens a chat again finds what was written there a moment ago. */
const enqueue = keyedQueue();

const inOrder = <Value>(chat: ChatSession, task: () => Promise<Value>) =>
  enqueue(localKeyOf(chat.me, chat.conversationId), task);

export const loadDraft = (chat: ChatSession): Promise<RichDraft | null> =>
  inOrder(chat, () => loadRichDraft(chat.me, chat.conversationId));

/**
 * Keeps what the composer holds. The draft of a message that is being stored stays until it is:
 * wherever the app is closed, one of the two is there.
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
