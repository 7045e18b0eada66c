import { inbox } from '@/navigation/inbox';
import type { ChatSession, ChatState } from '../chat.types';
import { addToComposer } from '../composer/composer';
import { autosaveRichDraft, loadDraft } from '../composer/draft';
import { applySharedPayload } from '../composer/sharedContent';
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
      // A reply typed in a notification may be for this chat while it is open.
      stops.push(
        stopWatching,
        inbox.onChange(() => takePending(chat)),
      );
      // Typed before the subscription above.
      if (typed) save();
      takePending(chat);
    });
    return () => {
      for (const stop of stops) stop();
      if (timer === undefined) return;
      clearTimeout(timer);
      save();
    };
  },
};

/** Takes up a reply from a notification, or what another app shared, in its conversation. */
function takePending(chat: ChatSession): void {
  if (inbox.look('pendingChatReply')?.conversationId !== chat.conversationId) return;
  applySharedPayload(chat, inbox.take('pendingChatReply') ?? {});
}
