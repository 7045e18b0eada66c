import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';

import { useOnlineAccess } from '@/server/access';
import { type ChatSession, loadUntilMessage, messageMatchesReference } from '..';

interface TargetMessage {
  chat: ChatSession;
  /** "" without a target. */
  reference: string;
  show: (reference: string) => void;
  onShown?: () => void;
}

/** Milliseconds to wait for the newest messages before searching the older ones. */
const maxWait = 800;

/** Jumps to the message that a link or notification names, as soon as it is loaded. */
export function useTargetMessage({ chat, reference, show, onShown }: TargetMessage): void {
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
    onShown?.();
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
