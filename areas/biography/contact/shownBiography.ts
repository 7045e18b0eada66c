import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import type { MirelContactBiography } from '@/contract/biography/records';

interface ShownBiographyState {
  reply?: MirelContactBiography;
  isLoading: boolean;
  /** The full biography shows, not only its introduction. */
  isFull: boolean;
}

const closed = { reply: undefined, isLoading: false, isFull: false };

/** Somebody's approved biography in a panel. `message` is shown when it can't be loaded. */
export function createShownBiography(read: () => Promise<MirelContactBiography>, message: string) {
  const store = createStore<ShownBiographyState>(() => closed);
  const beginLoad = latestOnly();

  return {
    store,

    async load(): Promise<void> {
      const isCurrent = beginLoad();
      store.setState({ ...closed, isLoading: true });
      const reply = await read().catch(() => ({ mode: 'unavailable', message }));
      if (isCurrent()) store.setState({ reply, isLoading: false });
    },

    /** Opens or closes the full biography, if it may still be read. */
    async refreshStage9OnRead(): Promise<void> {
      const isCurrent = beginLoad();
      store.setState({ isLoading: true });
      const reply = await read().catch(() => undefined);
      if (!isCurrent()) return;
      store.setState(({ isFull }) => ({
        reply,
        isLoading: false,
        isFull: reply?.mode === 'biography' && !isFull,
      }));
    },

    toggleFull: () => store.setState(({ isFull }) => ({ isFull: !isFull })),

    close(): void {
      beginLoad();
      store.setState(closed);
    },
  };
}

export type ShownBiography = ReturnType<typeof createShownBiography>;
