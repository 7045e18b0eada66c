import { countUserUnreadMessages } from '@/areas/messages/repositories/conversationsRepository';
import { supabase } from '@/server/client';
import { leaveChannel } from '@/server/leaveChannel';

const refreshEvery = 15_000;

/** Reports the number of unread messages now, at each change and at intervals. */
export function watchUnreadCount(userId: string, onCount: (count: number) => void): () => void {
  let isActive = true;
  const refresh = async () => {
    const count = await countUserUnreadMessages(userId).catch(() => 0);
    if (isActive) onCount(Math.max(0, Number(count) || 0));
  };
  const filter = {
    event: '*',
    schema: 'public',
    table: 'ov_conversation_members',
    filter: `user_id=eq.${userId}`,
  } as const;
  const channel = supabase
    .channel(`chat-nav-rni-${userId}-${Date.now()}`)
    .on('postgres_changes', filter, refresh)
    .subscribe();
  const timer = setInterval(refresh, refreshEvery);
  void refresh();
  return () => {
    isActive = false;
    clearInterval(timer);
    leaveChannel(channel);
  };
}
