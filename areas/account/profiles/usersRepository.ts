/*
 * Reads and writes the profile records of people, partly through the ov_users table and partly
 * through server procedures. Ids are cleaned first, rows pass through normalizeUser on the way in
 * and denormalizeUser on the way out, and database errors are thrown to the caller. Writes that
 * touch a picture also announce it on the avatar channel without waiting for that to finish.
 * Subscribers take such an announcement as a reason to read the identity again, so the stored
 * profile decides which picture they get.
 */
import { gathered } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { profileIdentities, searchPeople, updateOwnProfile } from '@/contract/profiles';
import { supabase } from '@/server/client';
import { runProcedure } from '@/server/runProcedure';
import { broadcastProfileAvatarChanged, watchAvatar } from './avatarChannel';
import {
  denormalizeUser,
  identityOf,
  normalizeUser,
  type ProfileIdentity,
  type UserProfile,
} from './userRecords';

export type { ProfileIdentity, UserProfile } from './userRecords';

const users = () => supabase.from('ov_users');

/**
 * Anything but an array counts as an empty list. Null entries and blanks drop out and duplicates
 * collapse after trimming: [' a', 'a', null] gives ['a'].
 */
function distinctIds(ids: unknown): string[] {
  if (!Array.isArray(ids)) return [];
  return [...new Set(ids.map((id) => String(id ?? '').trim()).filter(Boolean))];
}

/**
 * "a,b" becomes "ab", and null becomes "". In getUserProfiles this runs before distinctIds, so ids
 * that differ by commas alone end up as one.
 */
const withoutCommas = (id: unknown) => String(id ?? '').replaceAll(',', '');

const fetchIdentities = gathered(async (p_user_ids) => {
  const data = await runProcedure(profileIdentities, { p_user_ids });
  // A result that is no array counts as nobody found, and records that identityOf turns into null
  // are dropped.
  return Array.isArray(data) ? data.map(identityOf).filter((identity) => identity !== null) : [];
});

/** Unknown people are left out. */
export async function getProfileIdentityMetadata(userIds: unknown): Promise<ProfileIdentity[]> {
  const ids = new Set(distinctIds(userIds));
  if (!ids.size) return [];
  // Whatever the fetch brings back beyond the ids of this caller is filtered out here.
  return (await fetchIdentities([...ids])).filter(({ ovUserId }) => ids.has(ovUserId));
}

/** Fields that are left out stay as they are; "" empties a field. */
export async function updateOwnProfileIdentity(change: {
  displayName?: string;
  photoUrl?: string;
}): Promise<ProfileIdentity> {
  // The ?? operator replaces undefined and null but lets "" through, which keeps emptying a field
  // distinct from leaving it out.
  const data = await runProcedure(updateOwnProfile, {
    p_display_name: change.displayName ?? null,
    p_photo_url: change.photoUrl ?? null,
  });
  const identity = identityOf(Array.isArray(data) ? data[0] : data);
  if (!identity) throw new Error('Canonical Orvanta profile update returned no user');
  // The presence of the key counts, not its value, so emptying the picture is announced too.
  if ('photoUrl' in change) void broadcastProfileAvatarChanged(identity.id, identity.photo_url);
  return identity;
}

/**
 * Calls back for each new picture of these people. The broadcast is only a hint: the picture is
 * read from the profile. Returns the function that ends the subscription.
 */
export function subscribeToUserAvatarUpdates(
  userIds: unknown,
  onChange: (userId: string, avatar: string, updatedAt?: number) => void,
): () => void {
  // A read may still be running when the subscription ends. This flag keeps its late answer from
  // reaching onChange.
  let isActive = true;
  const look = async (userId: string, updatedAt?: number) => {
    const [identity] = await getProfileIdentityMetadata([userId]);
    if (isActive && identity) onChange(userId, identity.photo_url, updatedAt);
  };
  const ends = distinctIds(userIds).map((userId) =>
    watchAvatar(userId, ({ updatedAt }) => {
      // A failed read is logged and skipped, and the subscription goes on with the next broadcast.
      look(userId, updatedAt).catch((error) => {
        console.warn('[UserProfile] changed avatar could not be read', error);
      });
    }),
  );
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
}

/**
 * Rows come in the order the database gives them and unknown ids are missing, so match results by
 * id and not by position.
 */
export async function getUserProfiles(userIds: unknown): Promise<UserProfile[]> {
  const ids = distinctIds(Array.isArray(userIds) ? userIds.map(withoutCommas) : []);
  if (!ids.length) return [];
  const { data, error } = await users().select('*').in('id', ids);
  if (error) throw error;
  return (data ?? []).map(denormalizeUser);
}

export async function getUserProfile(userId: unknown): Promise<UserProfile | null> {
  const id = withoutCommas(userId).trim();
  if (!id) return null;
  const { data, error } = await users().select('*').eq('id', id).maybeSingle();
  if (error) throw error;
  return data ? denormalizeUser(data) : null;
}

/**
 * Takes the first picture that isn't empty, avatar before photo_url within a profile and earlier
 * profiles before later ones. With none at all the result is "".
 */
const firstPicture = (...profiles: (Partial<UserProfile> | null)[]): string =>
  profiles.flatMap((profile) => [profile?.avatar, profile?.photo_url]).find(Boolean) ?? '';

export async function upsertUserProfile(
  profile: Partial<UserProfile>,
): Promise<UserProfile | null> {
  const row = normalizeUser(profile);
  const { data, error } = await users().upsert(row, { onConflict: 'id' }).select('*').maybeSingle();
  if (error) throw error;
  const stored = data ? denormalizeUser(data) : null;
  // An empty string passes this test while null and undefined don't, so an emptied avatar is
  // announced as well.
  if ((profile.avatar ?? profile.photo_url ?? null) !== null) {
    void broadcastProfileAvatarChanged(String(row.id), firstPicture(stored, profile));
  }
  return stored;
}

/** Id and referral can't be changed. Metadata is merged key by key. */
export async function updateUserProfile(
  userId: string,
  patch: Partial<UserProfile>,
): Promise<UserProfile | null> {
  if (!userId) throw new Error('User uid is required');
  const current = await getUserProfile(userId);
  // Order matters: the patch overrides the current values, and the fields below it override the
  // patch. Metadata {a: 1, b: 2} patched with {b: 3} gives {a: 1, b: 3}, so leaving a key out
  // doesn't remove it.
  const row = normalizeUser({
    ...current,
    ...patch,
    metadata: { ...current?.metadata, ...fieldsOf(patch.metadata) } satisfies Fields,
    uid: userId,
    ovUserId: userId,
    referral_code: current?.referral_code,
    referred_by: current?.referred_by,
  });
  const { data, error } = await users().update(row).eq('id', userId).select('*').maybeSingle();
  if (error) throw error;
  const stored = data ? denormalizeUser(data) : null;
  if ('avatar' in patch || 'photo_url' in patch) {
    void broadcastProfileAvatarChanged(userId, firstPicture(stored, patch));
  }
  return stored;
}

export async function searchUserProfiles(text: string): Promise<UserProfile[]> {
  if (!text.trim()) return [];
  const rows = await runProcedure(searchPeople, { p_query: text });
  return Array.isArray(rows) ? rows.map(denormalizeUser) : [];
}

export async function deleteUserProfile(userId: string): Promise<true> {
  if (!userId) throw new Error('User uid is required');
  // Deleting an id that has no row is no error, so true doesn't prove that a profile existed.
  const { error } = await users().delete().eq('id', userId);
  if (error) throw error;
  return true;
}
