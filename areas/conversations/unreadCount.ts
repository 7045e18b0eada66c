import { loadMemberships } from '@/areas/messages/memberships';
import { unreadCountOf } from '@/areas/messages/repositories/conversationRecords';
import { listUnreadCounts } from '@/areas/messages/repositories/conversationsRepository';
import { repeatable } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';

/** Only for what the feed might lose: it reports each change, and its own gaps. */
const refreshInterval = 60_000;

/** Reports the number of unread messages now, at each change and at intervals. */
export function watchUnreadCount(userId: string, onCount: (count: number) => void): () => void {
  let isActive = true;
  /** By the id of the person's membership. */
  let counts = new Map<string, number>();
  const report = () => onCount([...counts.values()].reduce((sum, count) => sum + count, 0));
  const refresh = repeatable(async () => {
    const unread = await listUnreadCounts(userId).catch(() => null);
    if (!isActive || !unread) return;
    counts = unread;
    report();
  });
  const ends = [
    loadMemberships(userId, {
      onChange(row) {
        if (!row) return void refresh();
        counts.set(String(row.id), row.archived ? 0 : unreadCountOf(row));
        report();
      },
      onGap: refresh,
    }),
    repeatInForeground(refresh, refreshInterval),
  ];
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
}
