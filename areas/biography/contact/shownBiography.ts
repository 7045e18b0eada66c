import { createStore } from 'zustand/vanilla';

import type { MirelContactBiography } from '@/contract/biography/records';
import { createTasks } from '@/store/tasks';

interface ShownBiographyState {
  reply?: MirelContactBiography;
  /** The full biography shows, not only its introduction. */
  isFull: boolean;
}

const closed = { reply: undefined, isFull: false };

/** Somebody's approved biography in a panel. `message` is shown when it can't be loaded. */
export function createShownBiography(read: () => Promise<MirelContactBiography>, message: string) {
  const store = createStore<ShownBiographyState>(() => closed);
  const tasks = createTasks();

  return {
    store,
    tasks,

    load: () =>
      tasks.run(
        {
          failure: message,
          onFailure: () => store.setState({ reply: { mode: 'unavailable', message } }),
        },
        async (isCurrent) => {
          store.setState(closed);
          const reply = await read();
          if (isCurrent()) store.setState({ reply });
        },
      ),

    /** Opens or closes the full biography, if it may still be read. */
    refreshStage9OnRead: () =>
      tasks.run(
        { failure: message, onFailure: () => store.setState(closed) },
        async (isCurrent) => {
          const reply = await read();
          if (!isCurrent()) return;
          store.setState(({ isFull }) => ({
            reply,
            isFull: reply.mode === 'biography' && !isFull,
          }));
        },
      ),

    toggleFull: () => store.setState(({ isFull }) => ({ isFull: !isFull })),

    close(): void {
      tasks.close();
      store.setState(closed);
    },
  };
}

export type ShownBiography = ReturnType<typeof createShownBiography>;
