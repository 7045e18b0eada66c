import { type Fields, firstOf, firstText } from '@/base/fields';
import { directPairOf } from '../directConversationKey';

type ConversationType = 'direct' | 'group';

/** A conversation in the app, together with every column of its row. */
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

/** A row of `ov_conversations`. */
export interface ConversationRow {
  id: string;
  /** Both people's ids in a direct conversation, a group's own id. */
  conversation_key: string;
  type: ConversationType;
  title: string;
  created_by_user_id: string | null;
  last_message: string;
  last_message_at: string | null;
  last_message_type: string | null;
  last_sender_user_id: string | null;
  created_at: string;
  updated_at: string;
  metadata: Fields;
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
  /** Null means "active". */
  member_status: string | null;
  joined_at?: string;
  muted?: boolean;
  archived?: boolean;
}

/** A row of `ov_chat_settings`: one person's settings for a direct chat. */
export interface ChatSettings {
  owner_uid: string;
  contact_uid: string;
  conversation_id: string;
  muted: boolean;
  archived: boolean;
  blocked: boolean;
  /** "24h" or null. */
  disappearing_messages: string | null;
  theme: string | null;
  updated_at: string;
}

/**
 * With `member`, the result has that person's unread count, and doesn't speak of a group's messages from
 * before they joined: those can't be read.
 */
export function denormalizeConversation(
  row: Partial<ConversationRow> & Fields = {},
  member?: Pick<ConversationMemberRow, 'user_id' | 'unread_count' | 'joined_at'> | null,
): Conversation {
  const text = (...names: string[]) => firstText(row, ...names);
  const orNull = (name: string) => (firstOf(row, name) ?? null) as string | null;
  const type = text('type') === 'group' ? 'group' : 'direct';
  const key = text('conversation_key');
  const id = key || text('id');
  const createdBy = text('created_by_user_id');
  const lastMessageType = orNull('last_message_type');
  const lastSender = orNull('last_sender_user_id');
  const sentAt = Date.parse(text('last_message_at')) || 0;
  const joinedAt = Date.parse(member?.joined_at ?? '') || 0;
  const isFromBefore = type === 'group' && lastSender !== null && sentAt < joinedAt;
  const lastMessage = isFromBefore ? '' : text('last_message');
  const lastTs = isFromBefore ? joinedAt : sentAt;
  const unread = member?.user_id ? { [member.user_id]: unreadCountOf(member) } : {};
  const given = Array.isArray(row.participants) ? row.participants.map(String) : [];
  return {
    ...row,
    id,
    conversationId: id,
    supabaseId: text('id'),
    conversation_key: key,
    type,
    title: text('title', 'group_name', 'groupName'),
    groupName: text('groupName', 'group_name', ...(type === 'group' ? ['title'] : [])),
    groupType: text('groupType', 'group_type'),
    groupAvatar: text('groupAvatar', 'group_image_url'),
    createdByUid: createdBy,
    createdByUserId: createdBy,
    last_message: lastMessage,
    lastMessage,
    last_message_type: lastMessageType,
    lastMessageType,
    last_sender_user_id: lastSender,
    lastSenderUid: lastSender,
    lastSenderUserId: lastSender,
    last_ts: lastTs,
    lastTs,
    unread,
    unreadCount: unread,
    participants: given.length || type === 'group' ? given : (directPairOf(key) ?? []),
  };
}

/** Old rows may have no count, or a negative one. */
export const unreadCountOf = ({ unread_count }: { unread_count?: unknown }): number =>
  Math.max(0, Number(unread_count) || 0);
