/*
 * Reads, saves and counts staff members in the commander_users table. Rows pass through the
 * conversions of staffUserRecords in both directions, and errors of the database are thrown to the
 * caller, so null means that no row came back.
 */
import { supabase } from '@/server/client';
import {
  denormalizeStaffUser,
  normalizeStaffUser,
  type StaffUser,
  type StaffUserInput,
} from './staffUserRecords';

const staff = () => supabase.from('commander_users');

export async function getCommanderUser(uid: string): Promise<StaffUser | null> {
  if (!uid) return null;
  // maybeSingle gives null for an unknown uid, where single would report an error.
  const { data, error } = await staff().select('*').eq('uid', uid).maybeSingle();
  if (error) throw error;
  return data ? denormalizeStaffUser(data) : null;
}

export async function upsertCommanderUser(record: StaffUserInput): Promise<StaffUser | null> {
  if (!record.uid) throw new Error('Commander uid is required');
  // An existing row with this uid is overwritten, otherwise a new one is made. The saved row is
  // read back, so the caller gets what the table now holds.
  const { data, error } = await staff()
    .upsert(normalizeStaffUser(record), { onConflict: 'uid' })
    .select('*')
    .maybeSingle();
  if (error) throw error;
  return data ? denormalizeStaffUser(data) : null;
}

export async function countSuperCommanders(): Promise<number> {
  // Compares the columns alone: a level or status that stands just in the metadata isn't counted.
  const { data, error } = await staff()
    .select('uid')
    .eq('commander_level', 'super_commander')
    .eq('commander_status', 'approved');
  if (error) throw error;
  return data.length;
}
