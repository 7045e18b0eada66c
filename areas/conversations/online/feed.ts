import { supabase } from '@/server/client';
import { leaveChannel } from '@/server/leaveChannel';

interface FeedHandlers {
  /** A conversation or the person's membership may have changed. */
  onConversations: () => void;
  onInvitations: () => void;
}

/** Returns the function that ends the subscription. */
export function followConversations(owner: string, handlers: FeedHandlers): () => void {
  const { onConversations, onInvitations } = handlers;
  const rowsOf = (table: string) => ({ event: '*', schema: 'public', table }) as const;
  const ownMemberships = { ...rowsOf('ov_conversation_members'), filter: `user_id=eq.${owner}` };
  const ownInvitations = {
    ...rowsOf('ov_group_invitations'),
    filter: `invited_user_id=eq.${owner}`,
  };
  const channel = supabase
    .channel(`conversations_${owner}_${Date.now()}_${Math.random().toString(36).slice(2)}`)
    .on('postgres_changes', rowsOf('ov_conversations'), onConversations)
    .on('postgres_changes', ownMemberships, onConversations)
    .on('postgres_changes', ownInvitations, onInvitations)
    .subscribe((status) => {
      // Changes while the phone was disconnected are never reported.
      if (status !== 'SUBSCRIBED') return;
      onConversations();
      onInvitations();
    });
  return () => leaveChannel(channel);
}
