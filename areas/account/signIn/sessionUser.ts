import { type Fields, fieldsOf, firstSet, textOf } from '@/base/fields';
import { isCanonicalUserId } from '@/server/access';
import { watchRows } from '@/server/watchRows';
import { type SessionUser, useAppStore } from '@/store/appStore';
import { setPresenceStatus } from '../profiles/presenceRecords';
import type { StaffUser } from '../profiles/staffUserRecords';
import { getCommanderUser } from '../profiles/staffUserRepository';
import { getUserProfile } from '../profiles/usersRepository';
import { VerificationNeeded } from './authService';

interface SignedIn {
  id: string;
  token: string;
  expiresAt: string;
  user: Fields;
}

/** Missing fields are "". */
export function readSignedIn(reply: Fields): SignedIn {
  const session = fieldsOf(reply.session);
  const user = fieldsOf(reply.user);
  return {
    id: textOf(session.ovUserId) || textOf(user.ovUserId),
    token: reply.authenticated === true ? textOf(session.token).trim() : '',
    expiresAt: textOf(session.expiresAt),
    user,
  };
}

interface Sources {
  user: Fields;
  phone: string;
  profile?: Fields;
  staff?: StaffUser | null;
}

/** The account's fields. The staff record alone decides about roles. */
function describePerson({ user, phone, profile = user, staff }: Sources) {
  const commanderRoles = staff?.commander_roles ?? [];
  // The server goes by these, and promoted people have others in the second list.
  const adminRoles = staff?.admin_roles.length ? staff.admin_roles : commanderRoles;
  const status = staff?.commander_status ?? 'none';
  return {
    name: firstSet(profile.name, profile.display_name, user.name, ''),
    phone: firstSet(profile.phone, user.phone, phone),
    avatar: firstSet(profile.avatar, profile.photo_url, user.avatar, ''),
    referralCode: firstSet(profile.referral_code, profile.referralCode, user.referralCode, ''),
    referredBy: firstSet(profile.referred_by, profile.referredBy, user.referredBy, ''),
    verified: firstSet<boolean>(profile.verified, user.verified, false),
    adminRoles,
    commanderRoles,
    adminStatus: status,
    commanderStatus: status,
    commandCenterEnabled: staff?.command_center_enabled === true,
    commanderLevel: staff?.commander_level ?? 'none',
  } satisfies Partial<SessionUser>;
}

/**
 * Throws if the phone has another account. Registration, which has no id yet, needs a phone without
 * any. An account with an id that the server never gives can't come back, so any other replaces it.
 */
export function requireStoredAccount(id?: string): void {
  const { user } = useAppStore.getState();
  if (user && isCanonicalUserId(user.ovUserId) && user.ovUserId !== id) {
    // That one may have been deleted on another phone, or have a new number.
    const reason = id ? 'This number belongs to another one.' : 'No account has this number.';
    throw new VerificationNeeded(
      `Verification must restore your existing Orvanta account. ${reason} To use it here, sign out first: Settings → Profile.`,
    );
  }
}

/**
 * Signs in on this phone. The profile and the staff record follow, as only a signed-in person may
 * read them.
 */
export function storeSignedIn({ id, token, expiresAt, user }: SignedIn, phone: string): void {
  useAppStore.getState().setUser({
    uid: id,
    ovUserId: id,
    apiSessionToken: token,
    ...(expiresAt && { apiSessionExpiresAt: expiresAt }),
    status: 'online',
    ...describePerson({ user, phone }),
  });
  // The next heartbeat repeats it.
  setPresenceStatus(id, 'online').catch(() => {});
  void completeAccount(id, user, phone);
}

async function completeAccount(id: string, user: Fields, phone: string): Promise<void> {
  const [profile, staff] = await Promise.all([
    getUserProfile(id).catch(() => null),
    getCommanderUser(id).catch(() => null),
  ]);
  if (profile || staff) updateAccount(id, { user, phone, profile: profile ?? user, staff });
}

function updateAccount(id: string, sources: Sources): void {
  const store = useAppStore.getState();
  if (store.user?.ovUserId === id) store.updateUser(describePerson(sources));
}

/**
 * Reads the profile and the roles again, as somebody may have joined or left the staff. Changes
 * nothing unless both can be read.
 */
export async function refreshAccount(): Promise<void> {
  const { user } = useAppStore.getState();
  if (!user) return;
  const { ovUserId: id, phone = '' } = user;
  const [profile, staff] = await Promise.all([getUserProfile(id), getCommanderUser(id)]);
  updateAccount(id, { user, phone, profile: profile ?? user, staff });
}

/** Refreshes the account when the person's staff record changes. Returns the function that ends it. */
export const followStaffRecord = (id: string): (() => void) =>
  watchRows({
    name: 'staff_record',
    tables: { commander_users: `uid=eq.${id}` },
    onChange: () => void refreshAccount().catch(() => {}),
  });
