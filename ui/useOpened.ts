import { useState, useSyncExternalStore } from 'react';

/** Opens something with the component, and closes it when the component goes. */
export function useOpened<Opened extends { close: () => void }>(open: () => Opened): Opened | null {
  const [life] = useState(() => {
    let current: Opened | null = null;
    return {
      begin() {
        const opened = open();
        current = opened;
        return () => opened.close();
      },
      current: () => current,
    };
  });
  return useSyncExternalStore(life.begin, life.current);
}
