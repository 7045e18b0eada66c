import { supabase } from '@/server/client';
import { leaveChannel } from '@/server/leaveChannel';

interface FeedHandlers {
  /** Something may have changed in a conversation, or in what the person is to it. */
  onConversations: () => void;
  onInvitations: () => void;
}

/** Reports what changes in the person's conversations. Returns the function that ends this. */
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
      // Whatever changed while the phone wasn't connected was never reported.
      if (status !== 'SUBSCRIBED') return;
      onConversations();
      onInvitations();
    });
  return () => leaveChannel(channel);
}
