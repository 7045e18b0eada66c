import { randomBytes } from 'node:crypto';

import type { Database } from '../../hosted/database';
import { fieldsOf, textOf } from '../fields';
import { openSession, type SignInMethod } from './session';
import type { Verification } from './verifications';

/** What signing in on one phone needs to know of an account. */
export interface Identity {
  id: string;
  hasKey: boolean;
  mustRecover: boolean;
  /** The account was used on this phone before, and the phone wasn't revoked since. */
  isKnownDevice: boolean;
  /** The last session on this phone expired; nobody signed out. */
  isStillSignedIn: boolean;
}

/** The account with a proven number. */
export async function findIdentity(
  database: Database,
  { userId, phone }: Verification,
  deviceId: string,
): Promise<Identity | undefined> {
  const [identity] = await database.query<Identity>(
    `select person.id, account_key.user_id is not null as "hasKey",
       coalesce(account_key.must_recover, false) as "mustRecover",
       device.device_id is not null as "isKnownDevice",
       device.device_id is not null and coalesce((
         select ended_at is null from ov_sessions session
         where session.user_id = person.id and session.device_id = device.device_id
         order by created_at desc limit 1
       ), false) as "isStillSignedIn"
     from ov_users person
     left join sign_in_keys account_key on account_key.user_id = person.id
     left join ov_devices device
       on device.user_id = person.id and device.device_id = $3 and device.revoked_at is null
     where person.id = $1 or $1::uuid is null and phone_key(person.phone) = phone_key($2)`,
    [userId, phone, deviceId],
  );
  return identity;
}

/** The next step from a proven number to its account. */
export function journeyOf(identity: Identity | undefined) {
  if (!identity) return 'new_registration';
  if (!identity.hasKey) return 'existing_user_mak_setup';
  if (identity.mustRecover) return 'identity_recovery';
  return identity.isKnownDevice ? 'welcome_back' : 'new_device';
}

/** A code that people can read out: some letters of the name, and random ones to make it unique. */
function createReferralCode(name: string): string {
  // Without its marks, "Ọlá" gives "OLA".
  const letters = name
    .normalize('NFD')
    .toUpperCase()
    .replace(/[^A-Z]/g, '');
  const suffix = randomBytes(3).toString('hex').toUpperCase();
  return `${letters.slice(0, 4).padEnd(4, 'X')}-${suffix}`;
}

/** Three names of this length fit into the account's `display_name`. */
const maxNameLength = 60;
const nameOf = (value: unknown) => [...textOf(value)].slice(0, maxNameLength).join('');

/** Creates the account with its key, unless the number has an account by now. */
export async function register(
  database: Database,
  phone: string,
  profileData: unknown,
  keyDigest: Uint8Array,
): Promise<void> {
  const profile = fieldsOf(profileData);
  const names = {
    firstName: nameOf(profile.firstName),
    middleName: nameOf(profile.middleName),
    lastName: nameOf(profile.lastName),
  };
  const name = Object.values(names).filter(Boolean).join(' ');
  await database.query(
    `with person as (
       insert into ov_users (phone, display_name, referral_code, referred_by, metadata)
       values ($1, $2, $3, nullif($4, ''), $5) on conflict do nothing returning id
     )
     insert into sign_in_keys (user_id, digest) select id, $6 from person`,
    [
      phone,
      name,
      createReferralCode(name),
      textOf(profile.referredBy).toUpperCase(),
      { ...names, name, verified: false },
      keyDigest,
    ],
  );
}

interface PersonRow {
  ovUserId: string;
  name: string;
  phone: string;
  avatar: string;
  referralCode: string;
  referredBy: string;
  verified: boolean;
}

/** Signs the person in on the phone, and answers with their profile. */
export async function signInReply(
  database: Database,
  userId: string,
  device: { deviceId: string; context: object },
  method: SignInMethod,
) {
  const session = await openSession(database, userId, device, method);
  const [user] = await database.query<PersonRow>(
    `select id as "ovUserId", display_name as name, phone, coalesce(photo_url, '') as avatar,
       coalesce(referral_code, '') as "referralCode", coalesce(referred_by, '') as "referredBy",
       coalesce(metadata -> 'verified' = 'true', false) as verified
     from ov_users where id = $1`,
    [userId],
  );
  return {
    ok: true,
    authenticated: true,
    session: { token: session.token, ovUserId: userId, expiresAt: session.expiresAt },
    user,
  };
}
