import { followMemberships } from '@/areas/messages/memberships';
import { watchRows } from '@/server/watchRows';

interface FeedHandlers {
  /** The person's membership has changed, as it does with each change that the list shows. */
  onConversations: () => void;
  onInvitations: () => void;
  onPrivateNews: () => void;
}

/** Returns the function that ends the subscription. */
export function followConversations(
  owner: string,
  { onConversations, onInvitations, onPrivateNews }: FeedHandlers,
): () => void {
  const ends = [
    followMemberships(owner, { onChange: onConversations, onGap: onConversations }),
    watchRows({
      name: `group_invitations_${owner}`,
      tables: { ov_group_invitations: `invited_user_id=eq.${owner}` },
      onChange: onInvitations,
      onGap: onInvitations,
    }),
    watchRows({
      name: `private_news_${owner}`,
      tables: { ov_seclusion_participants: `user_id=eq.${owner}` },
      onChange: onPrivateNews,
      onGap: onPrivateNews,
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}
