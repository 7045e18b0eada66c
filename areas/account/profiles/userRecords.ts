/*
 * Translates profiles between table rows and records, and cuts the public identity out of a row.
 * Some values live in columns, some in the metadata and some in both, and the order in which the
 * places are asked differs from field to field. Records repeat the id, the picture and the
 * referral fields under several names, because callers may use any of them. The writing side fills
 * in defaults for whatever the profile lacks.
 */
import { type Fields, fieldsOf, firstSet } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';

/** A profile, together with every key of the row's metadata. */
export interface UserProfile {
  id: string;
  uid: string;
  ovUserId: string;
  name: string;
  display_name: string;
  phone: string;
  email: string;
  avatar: string;
  photo_url: string;
  referral_code: string;
  referralCode: string;
  referred_by: string;
  referredBy: string;
  status: string;
  role: string;
  verified: boolean;
  admin_roles: string[];
  commander_roles: string[];
  admin_status: string;
  commander_status: string;
  commander_level: string;
  command_center_enabled: boolean;
  created_at: string;
  updated_at: string;
  /**
   * The row's metadata as it was read. normalizeUser spreads it into the new metadata, so keys
   * that this code doesn't know survive a save if the caller passes it along.
   */
  metadata: Fields;
  /**
   * Admits the metadata keys that denormalizeUser spreads into the profile; their types are
   * unknown until checked.
   */
  [field: string]: unknown;
}

/** The public part of a profile. */
export interface ProfileIdentity {
  ovUserId: string;
  uid: string;
  id: string;
  name: string;
  display_name: string;
  avatar: string;
  photo_url: string;
  /** Only of contacts. */
  phone?: string;
}

/**
 * For a row with display_name 'Ada O.' and the metadata name 'Ada', name is 'Ada' and display_name
 * is 'Ada O.'; if one is missing, both take the other.
 */
export function denormalizeUser(row: Fields): UserProfile {
  const metadata = fieldsOf(row.metadata);
  const id = firstSet(row.id, metadata.id, '');
  // The picture and the referral fields come from their columns alone. An avatar in the metadata
  // has no effect, as the fields below override it.
  const photo = firstSet(row.photo_url, '');
  const referralCode = firstSet(row.referral_code, '');
  const referredBy = firstSet(row.referred_by, '');
  // The metadata is spread first, so that it can't override the fields after it. Roles, statuses
  // and the verified mark are read from the metadata alone, and verified has to be the boolean
  // true: the text 'true' gives false.
  return {
    ...metadata,
    id,
    uid: id,
    ovUserId: id,
    name: firstSet(metadata.name, row.display_name, ''),
    display_name: firstSet(row.display_name, metadata.name, ''),
    phone: firstSet(row.phone, metadata.phone, ''),
    email: firstSet(row.email, metadata.email, ''),
    avatar: photo,
    photo_url: photo,
    referral_code: referralCode,
    referralCode,
    referred_by: referredBy,
    referredBy,
    status: firstSet(row.status, metadata.status, 'active'),
    role: firstSet(row.role, metadata.role, 'user'),
    verified: metadata.verified === true,
    admin_roles: firstSet<string[]>(metadata.admin_roles, metadata.adminRoles, []),
    commander_roles: firstSet<string[]>(metadata.commander_roles, metadata.commanderRoles, []),
    admin_status: firstSet(metadata.admin_status, metadata.adminStatus, 'none'),
    commander_status: firstSet(metadata.commander_status, metadata.commanderStatus, 'none'),
    commander_level: firstSet(metadata.commander_level, metadata.commanderLevel, 'none'),
    command_center_enabled:
      metadata.command_center_enabled === true || metadata.commandCenterEnabled === true,
    created_at: firstSet(row.created_at, metadata.created_at, ''),
    updated_at: firstSet(row.updated_at, metadata.updated_at, ''),
    metadata,
  };
}

/**
 * For the columns, long field names such as `display_name` win; for the metadata, short ones such
 * as `name`.
 */
export function normalizeUser(profile: Partial<UserProfile>): Fields {
  // Just ovUserId counts here. A profile with only id or uid is refused, and so is one whose
  // ovUserId consists of spaces.
  const id = profile.ovUserId?.trim();
  if (!id) throw new Error('Canonical Orvanta ovUserId is required');
  const updatedAt = new Date().toISOString();
  // All of these keys are set on each call, so a partial profile resets what it leaves out:
  // without admin_roles an empty list is written, without verified false. With name 'Ada' and
  // display_name 'Ada O.', the column gets 'Ada O.' and the metadata 'Ada', which denormalizeUser
  // reads back the same way. The referral fields are taken from the names with underscores.
  return {
    id,
    phone: firstSet(profile.phone, ''),
    email: profile.email || null,
    display_name: firstSet(profile.display_name, profile.name, ''),
    photo_url: profile.photo_url || profile.avatar || null,
    role: firstSet(profile.role, 'user'),
    status: firstSet(profile.status, 'active'),
    updated_at: updatedAt,
    referral_code: profile.referral_code || null,
    referred_by: profile.referred_by || null,
    metadata: {
      ...profile.metadata,
      uid: id,
      id,
      name: firstSet(profile.name, profile.display_name, ''),
      avatar: firstSet(profile.avatar, profile.photo_url, ''),
      verified: profile.verified === true,
      admin_roles: firstSet(profile.admin_roles, []),
      commander_roles: firstSet(profile.commander_roles, []),
      admin_status: firstSet(profile.admin_status, 'none'),
      commander_status: firstSet(profile.commander_status, 'none'),
      commander_level: firstSet(profile.commander_level, 'none'),
      command_center_enabled: profile.command_center_enabled === true,
      updated_at: updatedAt,
    },
  };
}

/** Null without an id. */
export function identityOf(row: unknown): ProfileIdentity | null {
  // Accepts rows with either spelling of the names, from the database or from a record.
  const fields = fieldsOf(row);
  // Takes the first value that is set, as trimmed text; a numeric id of 7 becomes '7'.
  const text = (...values: unknown[]) => String(firstSet(...values, '')).trim();
  const id = text(fields.ov_user_id, fields.ovUserId, fields.id);
  if (!id) return null;
  const name = text(fields.display_name, fields.displayName);
  // The picture goes through sharedPicture here, while denormalizeUser passes photo_url on as
  // stored.
  const photo = sharedPicture(text(fields.photo_url, fields.photoUrl));
  // A missing name or picture doesn't prevent an identity; the name is then empty. Without a phone
  // number, the key is left out, so that its absence can be told from an empty text.
  return {
    ovUserId: id,
    uid: id,
    id,
    name,
    display_name: name,
    avatar: photo,
    photo_url: photo,
    ...(fields.phone ? { phone: text(fields.phone) } : {}),
  };
}
