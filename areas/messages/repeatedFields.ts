import { type Fields, timeOf } from '@/base/fields';
import { convId } from './directConversationKey';
import type { NewMessageRow } from './records';

/**
 * What a direct message's metadata repeats of its row, for clients that read it there. The server writes the
 * same (`repeated_fields`), so phones needn't send it.
 */
function repeatedFieldsOf(row: NewMessageRow): Fields {
  const { id, conversation_id, sender_user_id: sender, receiver_user_id: receiver } = row;
  const type = row.message_type;
  const time = timeOf(row.sent_at);
  return {
    ...{ id, local_id: id, conversation_id, type, message_type: type },
    ...{ sender, sender_user_id: sender, senderOvUserId: sender },
    ...{ receiver_user_id: receiver, receiverOvUserId: receiver },
    ...{ text: '', plain_text: '', caption: '', status: 'sent', failed: false },
    ...{ ts: time, sent_at: time },
    ...(receiver && { conversation_key: convId(sender, receiver) }),
  };
}

/** The row as it is sent, and as the server stores it. */
export function shortened(row: NewMessageRow): { sent: Fields; stored: Fields } {
  const repeated = repeatedFieldsOf(row);
  const own = Object.entries(row.metadata).filter(([name, value]) => value !== repeated[name]);
  const { created_at, receiver_user_id, group_id, rich_text, ...sent } = row;
  return {
    sent: { ...sent, ...(rich_text && { rich_text }), metadata: Object.fromEntries(own) },
    stored: { ...row, metadata: { ...repeated, ...row.metadata } },
  };
}
