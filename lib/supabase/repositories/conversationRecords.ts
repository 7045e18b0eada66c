import type { Fields } from './userRecords';

export type ConversationType = 'direct' | 'group';

/** A conversation as the app holds it, with every column of its row. */
export interface Conversation {
  /** The key of a direct conversation, the row id of a group. */
  id: string;
  conversationId: string;
  /** The id of its row. */
  supabaseId: string;
  conversation_key: string;
  type: ConversationType;
  title: string;
  groupName: string;
  groupType: string;
  groupAvatar: string;
  createdByUserId: string;
  lastMessage: string;
  lastMessageType: string | null;
  lastSenderUserId: string | null;
  /** The time of the last message in milliseconds; 0 without one. */
  lastTs: number;
  /** Unread messages by user id, for the person who asked. */
  unread: Record<string, number>;
  participants: string[];
  created_at?: string;
  updated_at?: string;
  metadata?: Fields;
  /** Only in a person's list of conversations. */
  isGroup?: true;
  activeMemberCount?: number;
  muted?: boolean;
  archived?: boolean;
  [field: string]: unknown;
}

/** A row of `ov_conversation_members`. */
export interface ConversationMemberRow {
  id: string;
  conversation_id: string;
  user_id: string;
  role: string;
  unread_count: number | null;
  last_read_message_id: string | null;
  last_read_at: string | null;
  /** Nothing means "active". */
  member_status: string | null;
}

/** A row of `ov_chat_settings`: how one person has set up the chat with another. */
export interface ChatSettings {
  owner_uid: string;
  contact_uid: string;
  conversation_id: string;
  muted: boolean;
  archived: boolean;
  blocked: boolean;
  /** "24h", or null when messages stay. */
  disappearing_messages: string | null;
  theme: string | null;
  updated_at: string;
}
