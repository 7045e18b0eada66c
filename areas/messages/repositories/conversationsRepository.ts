/*
 * Keeps conversation records and answers how much a person has left unread. Conversation writes
 * take loosely named fields, reduce them to the filled columns and send a single statement; the
 * row that comes back goes through denormalizeConversation, as the rows found by getConversation
 * do. Unread counts and read times come from the membership table instead, and the total is summed
 * from the same map that lists them. Errors in the database's answers are thrown, while null or an
 * empty result means that nothing matched.
 */
import { type Fields, firstOf, firstText, isoTime, isUuid, timeOf } from '@/base/fields';
import { supabase } from '@/server/client';
import { convId, directPairOf } from '../directConversationKey';
import { sealedPreview } from '../secrecy';
import {
  type Conversation,
  type ConversationMemberRow,
  denormalizeConversation,
  unreadCountOf,
} from './conversationRecords';

export { getChatSettings, upsertChatSettings } from './chatSettingsRepository';
export type { ChatSettings, Conversation, ConversationMemberRow } from './conversationRecords';
export { listUserConversations } from './listConversations';

const conversations = () => supabase.from('ov_conversations');

/**
 * Handed to firstText in this order, with the names for a sender after those for a creator.
 */
const creatorNames = [
  'created_by_user_id',
  'createdByUserId',
  'created_by_uid',
  'createdByUid',
  'createdBy',
  'sender_user_id',
  'sender_uid',
];

const lastSenderNames = [
  'last_sender_user_id',
  'lastSenderUserId',
  'last_sender_uid',
  'lastSenderUid',
];

/** Updates a conversation; empty fields stay as they are. Only direct conversations are created. */
export async function upsertConversation(record: Fields): Promise<Conversation | null> {
  const key = firstText(record, 'conversation_key', 'conversationId', 'id');
  if (!key) throw new Error('Conversation id is required');
  const participants = Array.isArray(record.participants) ? record.participants.map(String) : [];
  // A record without a type counts as direct, so callers must name the type of a group or its key
  // fails the participant check.
  const isDirect = (firstText(record, 'type') || 'direct').toLowerCase() === 'direct';
  if (isDirect) requireParticipants(key, participants);

  // Words of the last message are only tested for presence: sealedPreview is stored in their
  // place. Without a usable time, the current one becomes last_message_at.
  const changes = {
    title: firstText(record, 'title', 'groupName'),
    created_by_user_id: firstText(record, ...creatorNames),
    last_message: firstText(record, 'last_message', 'lastMessage') && sealedPreview,
    last_message_type: firstText(record, 'last_message_type', 'lastMessageType'),
    last_sender_user_id: firstText(record, ...lastSenderNames),
    last_message_at: isoTime(
      timeOf(firstOf(record, 'last_message_at', 'last_ts', 'lastTs')) || Date.now(),
    ),
    updated_at: new Date().toISOString(),
  };
  // Empty values are left out so that a partial record can't erase a stored title or sender. It
  // also means that no field can be cleared this way.
  const filled = Object.fromEntries(Object.entries(changes).filter(([, value]) => value));
  // The upsert creates or updates a direct chat in one statement, so two phones can write the same
  // key at once. A group's update that matches no row gives null.
  const request = isDirect
    ? conversations().upsert(
        { ...filled, conversation_key: key, type: 'direct' },
        { onConflict: 'conversation_key' },
      )
    : conversations().update(filled).eq('conversation_key', key);
  const { data, error } = await request.select('*').maybeSingle();
  if (error) throw error;
  return data && denormalizeConversation({ ...data, participants });
}

/**
 * The key must be in canonical form and name exactly the given people. Participants [b, a, b]
 * become a_b after removing duplicates and sorting, which fits the key a_b but not b_a.
 */
function requireParticipants(key: string, participants: string[]): void {
  const pair = directPairOf(key);
  const isExact = pair && convId(...pair) === key;
  if (isExact && [...new Set(participants)].sort().join('_') === key) return;
  throw new Error(
    'Cannot create direct conversation without two distinct canonical Orvanta UUID participants',
  );
}

export async function getConversation(reference: string): Promise<Conversation | null> {
  if (!reference) return null;
  // A UUID is tried as row id first, then as key. Each reference is passed as a plain value to eq,
  // so commas and dots in it can't act as filter syntax.
  for (const column of isUuid(reference) ? ['id', 'conversation_key'] : ['conversation_key']) {
    const { data, error } = await conversations().select('*').eq(column, reference).maybeSingle();
    if (error) throw error;
    if (data) return denormalizeConversation(data);
  }
  return null;
}

/**
 * Unread messages by the id of the person's membership, where there are any. Archived conversations
 * don't count: their rows don't show.
 */
export async function listUnreadCounts(userId: string): Promise<Map<string, number>> {
  if (!userId) return new Map();
  // Memberships with nothing unread are left out, so a missing id in the map means zero.
  const { data, error } = await supabase
    .from('ov_conversation_members')
    .select('id, unread_count')
    .eq('user_id', userId)
    .eq('archived', false)
    .gt('unread_count', 0);
  if (error) throw error;
  return new Map(data.map((member) => [member.id, unreadCountOf(member)]));
}

/** Of conversations that were read since then, and have nothing unread. */
export async function listReadMemberships(
  userId: string,
  since: string,
): Promise<Pick<ConversationMemberRow, 'conversation_id' | 'last_read_at'>[]> {
  // The comparison is strict, and a membership without a read time doesn't match.
  const { data, error } = await supabase
    .from('ov_conversation_members')
    .select('conversation_id, last_read_at')
    .eq('user_id', userId)
    .eq('unread_count', 0)
    .gt('last_read_at', since);
  if (error) throw error;
  return data;
}

export async function countUserUnreadMessages(userId: string): Promise<number> {
  const counts = await listUnreadCounts(userId);
  return [...counts.values()].reduce((sum, count) => sum + count, 0);
}
