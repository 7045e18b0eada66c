import { procedure } from './procedures';

/** A row of `ov_conversations` with what the caller has for it. */
interface ChangedConversation {
  id: string;
  conversation_key: string;
  type: 'direct' | 'group';
  /** When any of this changed last. */
  changed_at: string;
  unread_count: number;
  joined_at: string;
  muted: boolean;
  archived: boolean;
  /** The row of the last message, if it is unread and short. */
  last_unread: Record<string, unknown> | null;
  [column: string]: unknown;
}

export const listConversationChanges = procedure('ov_list_conversation_changes', {
  p_since: 'timestamp with time zone',
}).returns<{
  /** Of all conversations, changed or not. */
  count: number;
  conversations: ChangedConversation[];
}>();

/** Messages that somebody has emptied in a direct chat because they were older than a day. */
export interface EmptiedMessages {
  conversation: string;
  by: string;
  /** By that person's clock, in milliseconds. */
  at: number;
  ids: string[];
}

/**
 * What was deleted for everyone and what was edited since the phone last asked, by conversation.
 * Without a time: all that ever was.
 */
export const listChangedMessages = procedure('ov_list_changed_messages', {
  p_session_token: 'text',
  p_since: 'timestamp with time zone',
}).returns<{
  asked_at: string;
  deleted: Record<string, string[]>;
  emptied: EmptiedMessages[];
  /** When each was edited, by its author's clock in milliseconds. */
  edited: Record<string, Record<string, number>>;
}>();
