import { useEffect } from 'react';

import { useDesk } from './useDesk';

/** Reads again whenever others may have changed something, while the person waits for them. */
export function useFollowing(follow: () => Promise<unknown>, isWaiting: boolean): void {
  const { onNews } = useDesk();
  useEffect(() => (isWaiting ? onNews(follow) : undefined), [onNews, follow, isWaiting]);
}
