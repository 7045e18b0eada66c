/*
 * Holds the three home counts in local state and lets countForHome feed them for the current user.
 * A change of user or of online access ends one feed and starts the next.
 */
import { useEffect, useState } from 'react';

import { countForHome, type HomeCounters } from '@/lib/home/counters';
import { useOnlineAccess } from '@/lib/session/access';
import { useAppStore } from '@/store/appStore';

export function useHomeCounters(): HomeCounters {
  const userId = useAppStore((state) => state.user?.ovUserId);
  const isOnline = useOnlineAccess();
  const [counters, setCounters] = useState<HomeCounters>({ contacts: 0, requests: 0, unread: 0 });

  useEffect(() => {
    if (!userId) return;
    // News may carry only some of the counts, so it is merged: { unread: 2 } leaves contacts and
    // requests as they were. The returned function is the effect's cleanup.
    return countForHome(userId, isOnline, (news) => setCounters((old) => ({ ...old, ...news })));
  }, [userId, isOnline]);

  return counters;
}
