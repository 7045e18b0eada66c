import { useEffect } from 'react';

import { isInForeground } from '@/platform/app/appState';

/** In milliseconds. */
const followInterval = 5000;

/** Asks again and again while the person waits for others. */
export function useFollowing(follow: () => Promise<unknown>, isWaiting: boolean): void {
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setInterval(() => {
      if (isInForeground()) void follow();
    }, followInterval);
    return () => clearInterval(timer);
  }, [follow, isWaiting]);
}
