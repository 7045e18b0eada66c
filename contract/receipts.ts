/*
 * Declares the two procedures that record receipts: one for a single message's status, the other
 * for a reader's progress through a whole conversation.
 */
import { procedure } from './procedures';

/** Only ever raises the status. */
export const updateStatus = procedure('orvanta_update_message_status', {
  p_message_id: 'uuid',
  p_requested_status: 'text',
  p_delivered_at: 'timestamp with time zone',
  p_read_at: 'timestamp with time zone',
}).returns<void>();

export const markRead = procedure('orvanta_mark_conversation_messages_read', {
  p_conversation_id: 'uuid',
  p_reader_user_id: 'uuid',
  p_read_at: 'timestamp with time zone',
  p_last_message_id: 'uuid',
}).returns<void>();
