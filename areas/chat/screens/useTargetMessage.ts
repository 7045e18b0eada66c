import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';

import { inbox } from '@/navigation/inbox';
import { useOnlineAccess } from '@/server/access';
import { type ChatSession, loadUntilMessage, messageMatchesReference } from '..';

/** Milliseconds to wait for the newest messages before searching the older ones. */
const maxWait = 800;

/** Jumps to the message that a link or notification names, as soon as it is loaded. */
export function useTargetMessage(chat: ChatSession, show: (reference: string) => void): void {
  const target = useSyncExternalStore(inbox.onChange, () => inbox.look('pendingChatTarget'));
  const reference = target?.conversationId === chat.conversationId ? target.messageId : '';
  const isRevealed = useStore(chat.store, (state) => state.listRevealed);
  const isLoaded = useStore(
    chat.store,
    ({ visibleMessages }) =>
      reference !== '' && visibleMessages.some((one) => messageMatchesReference(one, reference)),
  );

  const isOnline = useOnlineAccess();
  const isNewestHere = useStore(chat.store, (state) => state.newestChecked) || !isOnline;

  const arrive = useEffectEvent(() => {
    show(reference);
    inbox.take('pendingChatTarget');
  });
  useEffect(() => {
    if (!reference || !isRevealed) return undefined;
    if (isLoaded) {
      const frame = requestAnimationFrame(() => arrive());
      return () => cancelAnimationFrame(frame);
    }
    // A message from a fresh notification is among the newest, so wait for those first.
    const wait = isNewestHere ? 0 : maxWait;
    const timer = setTimeout(() => void loadUntilMessage(chat, reference), wait);
    return () => clearTimeout(timer);
  }, [chat, reference, isRevealed, isLoaded, isNewestHere]);
}
