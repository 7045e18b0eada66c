import type { Fields } from '@/base/fields';
import { watchRows } from '@/server/watchRows';

interface Follower {
  /** The person's row of `ov_conversation_members`; null if one was deleted. */
  onChange: (row: Fields | null) => void;
  /** Changes may have been missed. */
  onGap: () => void;
}

const followers = new Map<string, { all: Set<Follower>; end: () => void }>();

/**
 * Reports changes of the person's own memberships, such as the unread count. All followers share one
 * channel, as such a row changes with every message.
 */
export function followMemberships(userId: string, follower: Follower): () => void {
  const followed = followers.get(userId) ?? watch(userId);
  followed.all.add(follower);
  return () => {
    followed.all.delete(follower);
    if (followed.all.size) return;
    followers.delete(userId);
    followed.end();
  };
}

function watch(userId: string) {
  const all = new Set<Follower>();
  const end = watchRows({
    name: `conversation_members_${userId}`,
    tables: { ov_conversation_members: `user_id=eq.${userId}` },
    onChange(event, row) {
      for (const { onChange } of all) onChange(event === 'DELETE' ? null : row);
    },
    onGap() {
      for (const { onGap } of all) onGap();
    },
  });
  const followed = { all, end };
  followers.set(userId, followed);
  return followed;
}
