import { countUserUnreadMessages } from '@/areas/messages/repositories/conversationsRepository';
import { repeatable } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { watchRows } from '@/server/watchRows';

const refreshInterval = 15_000;

/** Reports the number of unread messages now, at each change and at intervals. */
export function watchUnreadCount(userId: string, onCount: (count: number) => void): () => void {
  let isActive = true;
  const refresh = repeatable(async () => {
    const count = await countUserUnreadMessages(userId).catch(() => 0);
    if (isActive) onCount(Math.max(0, Number(count) || 0));
  });
  const ends = [
    watchRows({
      name: `chat-nav-rni-${userId}`,
      tables: { ov_conversation_members: `user_id=eq.${userId}` },
      onChange: refresh,
      onGap: refresh,
    }),
    repeatInForeground(refresh, refreshInterval),
  ];
  void refresh();
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
}
