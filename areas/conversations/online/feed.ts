import { followMemberships } from '@/areas/messages/memberships';
import { watchRows } from '@/server/watchRows';

interface FeedHandlers {
  /** The person's membership has changed, as it does with each change that the list shows. */
  onConversations: () => void;
  onInvitations: () => void;
}

/** Returns the function that ends the subscription. */
export function followConversations(
  owner: string,
  { onConversations, onInvitations }: FeedHandlers,
): () => void {
  const ends = [
    followMemberships(owner, { onChange: onConversations, onGap: onConversations }),
    watchRows({
      name: `group_invitations_${owner}`,
      tables: { ov_group_invitations: `invited_user_id=eq.${owner}` },
      onChange: onInvitations,
      onGap: onInvitations,
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}
