import { handOff } from '@/navigation/handOff';
import { onReturnToForeground } from '@/platform/app/appState';
import type { ChatSession, ChatState } from '../chat.types';
import { addToComposer } from '../composer/composer';
import { autosaveRichDraft, loadDraft } from '../composer/draft';
import type { ChatJob } from './runJobs';

const saveAfter = 350;

const draftFields = ['document', 'plainText', 'richMode', 'replyTarget'] as const;

const isSameDraft = (one: ChatState, other: ChatState) =>
  draftFields.every((name) => one[name] === other[name]);

/** Brings back what was written here before, and keeps what is written from then on. */
export const draft: ChatJob = {
  inputs: () => [],
  start(chat, isCurrent) {
    const { store } = chat;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stops: (() => void)[] = [];

    const save = () => {
      timer = undefined;
      void autosaveRichDraft(chat);
    };
    void loadDraft(chat).then((stored) => {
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
        if (typed) addToComposer(chat, typed);
      }
      // From here on only changes count: what was merely loaded is stored already.
      const stopWatching = store.subscribe((now, before) => {
        if (isSameDraft(now, before)) return;
        clearTimeout(timer);
        timer = setTimeout(save, saveAfter);
        if (now.draftSaved) store.setState({ draftSaved: false });
      });
      // Behind a notification the chat may still be open.
      stops.push(
        stopWatching,
        onReturnToForeground(() => takePendingReply(chat)),
      );
      // It came before anybody watched.
      if (typed) save();
      takePendingReply(chat);
    });
    return () => {
      for (const stop of stops) stop();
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
