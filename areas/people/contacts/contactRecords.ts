import { type Fields, fieldsOf } from '@/base/fields';

export interface LocalContactMetadata {
  addedAt: number;
  source: string;
  identityStatus: 'canonical' | 'unresolved';
  legacyUid?: string;
  preservedLegacyKey?: string;
  lifecycleStatus?: 'active' | 'counterpart_deleted';
  relationshipId?: string;
  historicalOvUserId?: string;
  [field: string]: unknown;
}

/** A contact that is stored on this phone. */
export interface LocalContact {
  /** For an unresolved contact, the legacy id or "". */
  ovUserId: string;
  name: string;
  /** As received: to compare numbers, use `normalizeContactPhoneIdentity`. */
  phone: string;
  avatar: string;
  addedAt: number;
  source: string;
  localMetadata: LocalContactMetadata;
}

/** A person that the server has found. */
export interface FoundPerson {
  ovUserId: string;
  name: string;
  phone: string;
  avatar: string;
}

/** A record with any of the field names that contacts have had. */
export type ContactLike = object;

type ContactKeys = Pick<LocalContact, 'ovUserId' | 'phone'> & Partial<LocalContact>;

/** Like `firstText`, but 0 and false count as missing and spaces are kept. */
export function filledText(fields: Fields, ...names: string[]): string {
  return String(names.map((name) => fields[name]).find(Boolean) ?? '');
}

/** The same for all ways of writing a phone number; "" without digits. */
export function normalizeContactPhoneIdentity(phone: unknown): string {
  const digits = String(phone ?? '').replace(/\D/g, '');
  if (/^0\d{10}$/.test(digits)) return `234${digits.slice(1)}`;
  return /^[1-9]\d{9}$/.test(digits) ? `234${digits}` : digits;
}

/** Null for a record without an id, a number and a name. */
export function normalizeLocalContact(record: unknown): LocalContact | null {
  const fields = fieldsOf(record);
  const metadata = fieldsOf(fields.localMetadata);
  const primaryId = filledText(fields, 'ovUserId', 'contactUserId', 'contact_user_id').trim();
  const legacyUid = (filledText(fields, 'uid') || filledText(metadata, 'legacyUid')).trim();
  const preservedLegacyKey = (
    legacyUid || filledText(fields, 'phone', 'contactPhone', 'fromPhone', 'toPhone', 'id')
  ).trim();
  const ovUserId = primaryId || legacyUid;
  const givenName = filledText(fields, 'name', 'contactName', 'display_name').trim();
  if (!ovUserId && !preservedLegacyKey && !givenName) return null;

  const addedAt = Number(metadata.addedAt || fields.addedAt) || Date.now();
  const source = filledText(metadata, 'source') || filledText(fields, 'source') || 'orvanta';
  const isUnresolved = !primaryId || metadata.identityStatus === 'unresolved';
  return {
    ovUserId,
    name:
      filledText(fields, 'name', 'contactName', 'fromName', 'toName', 'display_name') ||
      'Orvanta User',
    phone: filledText(fields, 'phone', 'contactPhone', 'fromPhone', 'toPhone'),
    avatar: filledText(fields, 'avatar', 'contactAvatar', 'fromAvatar', 'toAvatar', 'photo_url'),
    localMetadata: {
      ...metadata,
      addedAt,
      source,
      identityStatus: isUnresolved ? 'unresolved' : 'canonical',
      ...(isUnresolved && legacyUid && { legacyUid }),
      ...(isUnresolved && preservedLegacyKey && { preservedLegacyKey }),
    },
    addedAt,
    source,
  };
}

/** Whether the id is that of an account, and not a legacy id. */
const isKnown = ({ ovUserId, localMetadata }: ContactKeys): boolean =>
  ovUserId !== '' && localMetadata?.identityStatus !== 'unresolved';

/**
 * True for the same id. The same number counts only where an id isn't known, as numbers pass from
 * one person to another. Empty values match nothing.
 */
export function isSameContact(one: ContactKeys, other: ContactKeys): boolean {
  if (one.ovUserId !== '' && one.ovUserId === other.ovUserId) return true;
  const phoneKey = normalizeContactPhoneIdentity(one.phone);
  return (
    phoneKey !== '' &&
    phoneKey === normalizeContactPhoneIdentity(other.phone) &&
    !(isKnown(one) && isKnown(other))
  );
}

/** Keeps the first entry of each contact. */
export function dedupeActiveLocalContacts(list: unknown): LocalContact[] {
  if (!Array.isArray(list)) return [];
  const seenIds = new Set<string>();
  const seenPhones = new Set<string>();
  const unresolvedPhones = new Set<string>();
  return list.map(normalizeLocalContact).filter((contact): contact is LocalContact => {
    if (!contact) return false;
    const phoneKey = normalizeContactPhoneIdentity(contact.phone);
    const samePhones = isKnown(contact) ? unresolvedPhones : seenPhones;
    if (seenIds.has(contact.ovUserId) || samePhones.has(phoneKey)) return false;
    if (contact.ovUserId) seenIds.add(contact.ovUserId);
    if (phoneKey) seenPhones.add(phoneKey);
    if (phoneKey && !isKnown(contact)) unresolvedPhones.add(phoneKey);
    return true;
  });
}
