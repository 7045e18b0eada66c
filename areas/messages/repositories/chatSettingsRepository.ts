/*
 * Reads and writes the settings that one person has for one contact, in a row of
 * `ov_chat_settings` found by that pair of ids. Failed requests throw, so null from a read means a
 * missing id or no row.
 */
import { type Fields, firstOf, firstText } from '@/base/fields';
import { supabase } from '@/server/client';
import type { ChatSettings } from './conversationRecords';

const settings = () => supabase.from('ov_chat_settings');

/** Null until a setting was changed. */
export async function getChatSettings(
  ownerId: string,
  contactId: string,
): Promise<ChatSettings | null> {
  if (!ownerId || !contactId) return null;
  const { data, error } = await settings()
    .select('*')
    .eq('owner_uid', ownerId)
    .eq('contact_uid', contactId)
    .maybeSingle();
  if (error) throw error;
  return data;
}

/** Writes all settings: to change one, pass the current ones too. */
export async function upsertChatSettings(record: Fields): Promise<ChatSettings | null> {
  // Only a real `true` switches a flag on: 1, 'true' or a missing field is written as false, so `{
  // muted: true }` with just the ids also unarchives and unblocks.
  const row: ChatSettings = {
    owner_uid: firstText(record, 'owner_uid', 'ownerUid'),
    contact_uid: firstText(record, 'contact_uid', 'contactUid'),
    conversation_id: firstText(record, 'conversation_id', 'conversationId'),
    muted: record.muted === true,
    archived: record.archived === true,
    blocked: record.blocked === true,
    disappearing_messages:
      firstText(record, 'disappearing_messages', 'disappearingMessages') || null,
    theme: (firstOf(record, 'theme') ?? null) as string | null,
    updated_at: new Date().toISOString(),
  };
  if (!row.owner_uid || !row.contact_uid) {
    throw new Error('Chat settings owner_uid and contact_uid are required');
  }
  // A second save for the same pair updates its row, which needs a unique constraint over both
  // columns.
  const { data, error } = await settings()
    .upsert(row, { onConflict: 'owner_uid,contact_uid' })
    .select('*')
    .maybeSingle();
  if (error) throw error;
  return data;
}
