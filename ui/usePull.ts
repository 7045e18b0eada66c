import { useState } from 'react';

/** For lists that load anew when they are pulled down: `<FlashList {...usePull(list.refresh)} />`. */
export function usePull(refresh: () => Promise<unknown>) {
  const [refreshing, setRefreshing] = useState(false);

  async function pull() {
    setRefreshing(true);
    try {
      await refresh();
    } finally {
      setRefreshing(false);
    }
  }

  return { refreshing, onRefresh: () => void pull() };
}
