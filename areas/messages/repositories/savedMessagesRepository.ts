/*
 * Keeps a person's saved copies of messages, one for each combination of owner, conversation and
 * message. Saving checks those three ids, then inserts or replaces the row in one statement, and
 * its fresh updated_at decides the order in which the list returns the copies.
 */
import type { Fields } from '@/base/fields';
import { supabase } from '@/server/client';

interface SavedMessageRow {
  owner_uid: string;
  conversation_id: string;
  message_id: string;
  /** The message as it was sent: its words only encrypted. */
  message: Fields;
  /** In milliseconds. */
  saved_at: number;
  updated_at: string;
}

/**
 * Callers may leave out saved_at, and updated_at is set on each save.
 */
type NewSavedMessage = Omit<SavedMessageRow, 'saved_at' | 'updated_at'> & { saved_at?: number };

/**
 * Serves both as the check for missing ids and as the conflict target, which needs a matching
 * unique constraint in the table.
 */
const required = ['owner_uid', 'conversation_id', 'message_id'] as const;

/** Saving a message again replaces its copy. */
export async function saveMessageForUser(row: NewSavedMessage): Promise<SavedMessageRow | null> {
  for (const name of required) {
    if (!row[name]) throw new Error(`Saved message ${name} is required`);
  }
  const { data, error } = await supabase
    .from('saved_messages')
    .upsert(
      { ...row, saved_at: row.saved_at || Date.now(), updated_at: new Date().toISOString() },
      { onConflict: required.join(',') },
    )
    .select('*')
    .maybeSingle();
  if (error) throw error;
  return data;
}

/** The most recently saved first. */
export async function listSavedMessagesForUser(owner: string): Promise<SavedMessageRow[]> {
  if (!owner) return [];
  // Saving again moves a message to the top, even when the caller passes an old saved_at.
  const { data, error } = await supabase
    .from('saved_messages')
    .select('*')
    .eq('owner_uid', owner)
    .order('updated_at', { ascending: false });
  if (error) throw error;
  return data;
}
