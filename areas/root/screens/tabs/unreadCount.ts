import { useEffect } from 'react';
import { create } from 'zustand';

import { watchUnreadCount } from '@/areas/conversations/unreadCount';
import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';

/** Changes with each message that arrives, so only what shows the number may be drawn again. */
const useCounted = create(() => ({ userId: '', count: 0 }));

const useUserId = () => useAppStore((state) => state.user?.ovUserId ?? '');

/** Keeps the last count while offline. */
export function useUnreadWatch(): void {
  const userId = useUserId();
  const isOnline = useOnlineAccess();
  useEffect(() => {
    if (!userId || !isOnline) return;
    return watchUnreadCount(userId, (count) => useCounted.setState({ userId, count }));
  }, [userId, isOnline]);
}

/** The number of unread messages. Undefined until it is known. */
export function useUnreadCount(): number | undefined {
  const userId = useUserId();
  return useCounted((counted) => (counted.userId === userId ? counted.count : undefined));
}
