/*
 * Counts while Home is in focus. The function that countForHome returns is the effect's cleanup,
 * so losing focus or a new user or connection ends the old count.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';

import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { countForHome, type HomeCounters } from '../counters';

/** Counts again whenever Home comes into view. */
export function useHomeCounters() {
  const userId = useAppStore((state) => state.user?.ovUserId);
  const isOnline = useOnlineAccess();
  const [counters, setCounters] = useState<Partial<HomeCounters>>({});

  useFocusEffect(
    useCallback(() => {
      if (!userId) return;
      // Merged, because a report holds just one of the numbers and replacing the state would drop
      // the other.
      return countForHome(userId, isOnline, (news) => setCounters((old) => ({ ...old, ...news })));
    }, [userId, isOnline]),
  );

  return counters;
}
