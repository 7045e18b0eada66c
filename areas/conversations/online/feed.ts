import { followMemberships } from '@/areas/messages/memberships';
import { watchRows } from '@/server/watchRows';

interface FeedHandlers {
  /** A conversation or the person's membership may have changed. */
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
      name: `conversations_${owner}`,
      tables: { ov_conversations: '', ov_group_invitations: `invited_user_id=eq.${owner}` },
      onChange: (_event, _row, table) =>
        table === 'ov_group_invitations' ? onInvitations() : onConversations(),
      onGap() {
        onConversations();
        onInvitations();
      },
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}
