import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';

import { useOnlineAccess } from '@/server/access';
import { type ChatSession, loadUntilMessage, messageMatchesReference } from '..';

interface TargetMessage {
  chat: ChatSession;
  /** "" while there is nothing to look for. */
  reference: string;
  show: (reference: string) => void;
  onShown?: () => void;
}

/** The server may be slow, and the phone have the message. */
const maxWait = 800;

/** Leads to the message that a link or a notification means, as soon as it is there. */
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
    // A message that was just announced comes with the newest. Only an older one is looked for.
    const wait = isNewestHere ? 0 : maxWait;
    const timer = setTimeout(() => void loadUntilMessage(chat, reference), wait);
    return () => clearTimeout(timer);
  }, [chat, reference, isRevealed, isLoaded, isNewestHere]);
}
