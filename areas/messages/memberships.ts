import type { Fields } from '@/base/fields';
import { watchRows } from '@/server/watchRows';

interface Follower {
  /** The person's row of `ov_conversation_members`; null if one was deleted. */
  onChange: (row: Fields | null) => void;
  /** Changes may have been missed. */
  onGap: () => void;
}

interface Followed {
  all: Set<Follower>;
  /** The channel has reported at least once. */
  hasBegun: boolean;
  end: () => void;
}

const followers = new Map<string, Followed>();

/** In milliseconds, for a new channel. */
const patience = 1000;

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

/**
 * The same for who has loaded nothing yet: `onGap` runs at the beginning, too. It waits for a new channel, which
 * makes it run anyway.
 */
export function loadMemberships(userId: string, { onChange, onGap }: Follower): () => void {
  const wait = followers.get(userId)?.hasBegun ? 0 : patience;
  const beginning = setTimeout(onGap, wait);
  const stopFollowing = followMemberships(userId, {
    onChange,
    onGap() {
      clearTimeout(beginning);
      onGap();
    },
  });
  return () => {
    clearTimeout(beginning);
    stopFollowing();
  };
}

function watch(userId: string): Followed {
  const all = new Set<Follower>();
  const end = watchRows({
    name: `conversation_members_${userId}`,
    tables: { ov_conversation_members: `user_id=eq.${userId}` },
    onChange(event, row) {
      for (const { onChange } of all) onChange(event === 'DELETE' ? null : row);
    },
    onGap() {
      followed.hasBegun = true;
      for (const { onGap } of all) onGap();
    },
  });
  const followed = { all, hasBegun: false, end };
  followers.set(userId, followed);
  return followed;
}
