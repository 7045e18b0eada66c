import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';

import { type ChatSession, loadUntilMessage, messageMatchesReference } from '@/lib/chat';

interface TargetMessage {
  chat: ChatSession;
  /** "" while there is nothing to look for. */
  reference: string;
  show: (reference: string) => void;
  onShown?: () => void;
}

/** A message that was just announced is on its way; only an older one has to be fetched. */
const arrivalTime = 800;

/** Leads to the message that a link or a notification means, as soon as it is there. */
export function useTargetMessage({ chat, reference, show, onShown }: TargetMessage): void {
  const isRevealed = useStore(chat.store, (state) => state.listRevealed);
  const isLoaded = useStore(
    chat.store,
    ({ visibleMessages }) =>
      reference !== '' && visibleMessages.some((one) => messageMatchesReference(one, reference)),
  );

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
    const timer = setTimeout(() => void loadUntilMessage(chat, reference), arrivalTime);
    return () => clearTimeout(timer);
  }, [chat, reference, isRevealed, isLoaded]);
}
