import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';

import { inbox } from '@/navigation/inbox';
import { useOnlineAccess } from '@/server/access';
import { type ChatSession, loadUntilMessage, messageMatchesReference, searchMessages } from '..';

/** Milliseconds to wait for the newest messages before searching the older ones. */
const maxWait = 800;

interface TargetCallbacks {
  show: (reference: string) => void;
  /** The message isn't among the matches of the search. */
  endSearch: () => void;
}

/** Jumps to the message that a link, list or notification names, as soon as it is loaded. */
export function useTargetMessage(chat: ChatSession, { show, endSearch }: TargetCallbacks): void {
  const target = useSyncExternalStore(inbox.onChange, () => inbox.look('pendingChatTarget'));
  const reference = target?.conversationId === chat.conversationId ? target.messageId : '';
  const isRevealed = useStore(chat.store, (state) => state.listRevealed);
  const isLoaded = useStore(
    chat.store,
    ({ visibleMessages }) =>
      reference !== '' && visibleMessages.some((one) => messageMatchesReference(one, reference)),
  );

  const isOnline = useOnlineAccess();
  const isNewestHere = useStore(chat.store, (state) => state.newestChecked);

  const arrive = useEffectEvent(() => {
    show(reference);
    inbox.take('pendingChatTarget');
  });
  const find = useEffectEvent(async (isCurrent: () => boolean) => {
    if (chat.store.getState().searchQuery) {
      searchMessages(chat, '');
      endSearch();
    }
    const isFound = await loadUntilMessage(chat, reference);
    // It is gone. Otherwise each visit to the chat would look for it in the whole conversation.
    if (!isFound && isNewestHere && isCurrent()) inbox.take('pendingChatTarget');
  });
  useEffect(() => {
    if (!reference || !isRevealed) return undefined;
    if (isLoaded) {
      const frame = requestAnimationFrame(() => arrive());
      return () => cancelAnimationFrame(frame);
    }
    // A message from a fresh notification is among the newest, so wait for those first.
    const wait = isNewestHere || !isOnline ? 0 : maxWait;
    let isCurrent = true;
    const timer = setTimeout(() => void find(() => isCurrent), wait);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [reference, isRevealed, isLoaded, isNewestHere, isOnline]);
}
