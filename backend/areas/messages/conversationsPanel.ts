/*
 * Lists the 100 most recently updated conversations for the office, and lets the pending parts of
 * a group run out at once. It shows members and counts but doesn't select the text of messages.
 */
import type { Backend, DevPanel, DevRow } from '../area';

interface ConversationRow {
  id: string;
  type: string;
  title: string;
  members: string;
  messages: number;
}

async function listConversations({ database }: Backend): Promise<DevRow[]> {
  // Members are listed in the order they joined, with their status behind the name unless it is
  // active. Without members the aggregate is null, hence the fallback in the title below.
  const conversations = await database.query<ConversationRow>(
    `select conversation.id, type, title,
       (select count(*) from ov_messages where conversation_id = conversation.id)::int as messages,
       (select string_agg(
          concat_ws(' ', display_name, nullif(member_status, 'active')), ', ' order by joined_at
        ) from ov_conversation_members join ov_users person on person.id = user_id
        where conversation_id = conversation.id) as members
     from ov_conversations conversation order by updated_at desc limit 100`,
  );
  return conversations.map(({ id, type, title, members, messages }) => ({
    key: id,
    title: title || (members ?? 'Nobody'),
    details: `${type} · ${members} · ${messages} sealed messages · ${id}`,
    ...(type === 'group' && {
      actions: { expire: 'Let invitations and history transfers expire' },
    }),
  }));
}

export const conversationsPanel: DevPanel = {
  id: 'conversations',
  title: 'Conversations',
  hint: 'Who talks with whom. What they write is sealed, also for this page.',
  rows: listConversations,
  actions: {
    // Both updates run in one statement. PostgreSQL carries out the one in the with clause
    // although the main update never refers to it. Transfers are found through the request with
    // the same id, which knows the conversation.
    expire: ({ database }, conversationId) =>
      database.query(
        `with invitations as (
           update ov_group_invitations set expires_at = now()
           where conversation_id = $1 and status = 'pending'
         )
         update ov_group_history_transfers transfer set expires_at = now()
         from ov_group_history_requests request
         where request.id = transfer.id and conversation_id = $1`,
        [conversationId],
      ),
  },
};
