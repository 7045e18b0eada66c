/*
 * Reads and writes the rows that tell whether a person is online or in a call. Rows become records
 * that carry each value under both its column name and its camel-case name, with text in place of
 * missing values. Writing replaces the whole state and not single fields, and creates the person's
 * row if there is none.
 */
import { gathered } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { supabase } from '@/server/client';

/** What phones write. Rows that are read may hold any text. */
export type PresenceStatus =
  | 'online'
  | 'away'
  | 'offline'
  | 'ringing'
  | 'calling'
  | 'connecting'
  | 'busy'
  | 'in_audio_call'
  | 'in_video_call'
  | 'no_longer_on_orvanta';

export interface PresenceRecord {
  ovUserId: string;
  uid: string;
  user_id: string;
  status: string;
  call_status: string;
  callStatus: string;
  last_seen_at: string | null;
  lastSeenAt: string | null;
  updated_at: string | null;
}

/**
 * Fields left out are written as defaults and don't keep their stored value. Where a value has two
 * names, the one with underscores wins.
 */
interface PresenceInput {
  ovUserId: string;
  status?: PresenceStatus;
  call_status?: string;
  callStatus?: string;
  last_seen_at?: string;
  lastSeenAt?: string;
}

/**
 * PostgreSQL's code for a row that breaks a unique constraint.
 */
const duplicateKey = '23505';

const presence = () => supabase.from('ov_presence');

/**
 * The row's other columns stay in the record, and the fields below override those of the same
 * name. A row with user_id 'u1' and nothing else gives the status 'offline', an empty call status
 * and null for both times.
 */
export function denormalizePresence(row: Fields): PresenceRecord {
  const userId = String(row.user_id || '');
  const callStatus = String(row.call_status || '');
  const lastSeenAt = row.last_seen_at ? String(row.last_seen_at) : null;
  return {
    ...row,
    ovUserId: userId,
    uid: userId,
    user_id: userId,
    status: String(row.status || 'offline'),
    call_status: callStatus,
    callStatus,
    last_seen_at: lastSeenAt,
    lastSeenAt,
    updated_at: row.updated_at ? String(row.updated_at) : null,
  };
}

/**
 * One query answers for a list of ids. People without a visible row are simply missing from the
 * result, so rows can't be matched to ids by position.
 */
const fetchPresence = gathered(async (ids) => {
  const { data } = await presence().select('*').in('user_id', ids).throwOnError();
  return data.map((row) => denormalizePresence(fieldsOf(row)));
});

/** Null without a row, or without the right to see it. */
export async function getPresence(ovUserId: string): Promise<PresenceRecord | null> {
  if (!ovUserId) return null;
  const rows = await fetchPresence([ovUserId]);
  return rows.find(({ user_id }) => user_id === ovUserId) ?? null;
}

/** Each person has one row and may write only that. */
export async function writePresence(input: PresenceInput): Promise<PresenceRecord | null> {
  const userId = String(input.ovUserId ?? '').trim();
  if (!userId) throw new Error('Canonical Orvanta user_id is required for presence');
  const now = new Date().toISOString();
  // An empty text counts as missing. An input with just an id therefore says online, in no call
  // and last seen now.
  const row = {
    user_id: userId,
    status: input.status || 'online',
    call_status: input.call_status || input.callStatus || '',
    last_seen_at: input.last_seen_at || input.lastSeenAt || now,
    updated_at: now,
  };
  // A function because it may run twice. Without a matching row, maybeSingle gives neither data
  // nor an error, which is how the code below learns that it has to insert.
  const update = () => presence().update(row).eq('user_id', userId).select('*').maybeSingle();
  let written = await update();
  // Update, insert, update again: if two phones find no row, the first insert wins, the second
  // meets the duplicate key, and its second update then finds the row of the first.
  if (!written.error && !written.data) {
    written = await presence().insert(row).select('*').maybeSingle();
    // Another phone has just inserted the row.
    if (written.error?.code === duplicateKey) written = await update();
  }
  if (written.error) throw written.error;
  return written.data ? denormalizePresence(fieldsOf(written.data)) : null;
}

/**
 * Without a call status, the empty default is written and clears an earlier one.
 */
export const setPresenceStatus = (
  ovUserId: string,
  status: PresenceStatus = 'online',
  callStatus = '',
): Promise<PresenceRecord | null> => writePresence({ ovUserId, status, callStatus });
