/*
 * Carries a chat's unsent text, with its rich form and reply target, over from one opening to the
 * next. The stored draft is loaded first, and only then does the job watch the store, so that
 * loading causes no write. Each change of the draft restarts a short wait, and the save takes the
 * state as it is when the wait ends. Ending the job during a wait saves at once.
 */
import { handOff } from '../../navigation/handOff';
import {
  clearRichDraft,
  hasRenderableOrvantaRichContent,
  loadRichDraft,
  saveRichDraft,
} from '../../richText';
import type { ChatSession, ChatState } from '../chat.types';
import { addToComposer } from '../composer/composer';
import { replyQuoteOf } from '../messages/quotes';
import type { ChatJob } from './runJobs';

const saveAfter = 350;

const draftFields = ['document', 'plainText', 'richMode', 'replyTarget'] as const;

const isSameDraft = (one: ChatState, other: ChatState) =>
  draftFields.every((name) => one[name] === other[name]);

/** Brings back what was written here before, and keeps what is written from then on. */
export const draft: ChatJob = {
  // An empty list is the same at every comparison, so the job starts once for each opening of the
  // chat.
  inputs: () => [],
  start(chat, isCurrent) {
    const { me, conversationId, store } = chat;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let stopWatching = () => {};

    const save = () => {
      // Marks that no save is waiting, which the end of the job relies on to tell whether it must
      // still write.
      timer = undefined;
      void saveDraft(chat);
    };
    void loadRichDraft(me, conversationId).then((stored) => {
      if (!isCurrent()) return;
      const { plainText: typed, composerKey } = store.getState();
      if (stored) {
        const { document, plainText, richMode, replyPreview } = stored;
        store.setState({
          document,
          plainText,
          richMode,
          replyTarget: replyPreview?.id ? replyPreview : null,
          composerKey: composerKey + 1,
        });
        // Text typed during the load goes below the stored draft, which has just replaced it.
        if (typed) addToComposer(chat, typed);
      }
      // From here on only changes count: what was merely loaded is stored already.
      stopWatching = store.subscribe((now, before) => {
        if (isSameDraft(now, before)) return;
        clearTimeout(timer);
        timer = setTimeout(save, saveAfter);
        // This calls the watcher again, which stops at once because `draftSaved` is no draft
        // field.
        if (now.draftSaved) store.setState({ draftSaved: false });
      });
      // Comes after the watcher is in place, so that an added reply counts as a change and is
      // saved.
      takePendingReply(chat);
    });
    return () => {
      stopWatching();
      if (timer === undefined) return;
      clearTimeout(timer);
      save();
    };
  },
};

/** A reply that was typed in a notification waits below the draft of its own conversation. */
function takePendingReply(chat: ChatSession): void {
  const { pendingChatReply, pendingMessageConvId } = handOff;
  if (!pendingChatReply || pendingMessageConvId !== chat.conversationId) return;
  handOff.pendingChatReply = null;
  handOff.pendingMessageConvId = null;
  addToComposer(chat, pendingChatReply);
}

async function saveDraft(chat: ChatSession): Promise<void> {
  const { me, conversationId, store } = chat;
  const { document, plainText, richMode, replyTarget } = store.getState();
  const replyPreview = replyTarget && replyQuoteOf(chat, replyTarget);
  // A reply target alone is worth keeping, even without text.
  const isEmpty = !replyPreview && !hasRenderableOrvantaRichContent(document);
  try {
    if (isEmpty) await clearRichDraft(me, conversationId);
    else await saveRichDraft(me, conversationId, { document, plainText, richMode, replyPreview });
    store.setState({ draftSaved: true });
  } catch (error) {
    console.warn('[ChatView] rich draft save failed safely', error);
  }
}
