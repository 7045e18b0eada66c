import { handOff } from '@/navigation/handOff';
import { onReturnToForeground } from '@/platform/app/appState';
import type { ChatSession, ChatState } from '../chat.types';
import { addToComposer } from '../composer/composer';
import { autosaveRichDraft, loadDraft } from '../composer/draft';
import type { ChatJob } from './runJobs';

const saveDelay = 350;

const draftFields = ['document', 'plainText', 'richMode', 'replyTarget'] as const;

const isSameDraft = (one: ChatState, other: ChatState) =>
  draftFields.every((name) => one[name] === other[name]);

/** Restores the draft, and saves it after each change. */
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
      // Subscribed only now: what was just loaded needs no saving.
      const stopWatching = store.subscribe((now, before) => {
        if (isSameDraft(now, before)) return;
        clearTimeout(timer);
        timer = setTimeout(save, saveDelay);
        if (now.draftSaved) store.setState({ draftSaved: false });
      });
      // A reply typed in a notification may be for this chat while it is open in the background.
      stops.push(
        stopWatching,
        onReturnToForeground(() => takePendingReply(chat)),
      );
      // Typed before the subscription above.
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

/** Adds a reply that was typed in a notification to the draft of its conversation. */
function takePendingReply(chat: ChatSession): void {
  const { pendingChatReply, pendingMessageConvId } = handOff;
  if (!pendingChatReply || pendingMessageConvId !== chat.conversationId) return;
  handOff.pendingChatReply = null;
  handOff.pendingMessageConvId = null;
  addToComposer(chat, pendingChatReply);
}
