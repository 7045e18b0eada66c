/*
 * Folds records with differently named fields into one list of contacts. Each usable record is
 * looked up by its id, then by its phone key, and is either merged into the entry found or
 * appended. The two maps hold positions in the merged array, so its order must not change before
 * the final sort.
 */
import { compareTexts } from '@/base/compareTexts';
import { type Fields, fieldsOf } from '@/base/fields';
import { filledText, type LocalContact, normalizeContactPhoneIdentity } from './contactRecords';

type IdentityStatus = LocalContact['localMetadata']['identityStatus'];

/**
 * One entry per person, sorted by name. Later records win field by field where they have a value,
 * but a confirmed id is never replaced by another one.
 */
export function mergeContactsByUid(records: unknown = []): LocalContact[] {
  const merged: LocalContact[] = [];
  const indexById = new Map<string, number>();
  const indexByPhone = new Map<string, number>();
  for (const record of Array.isArray(records) ? records.map(fieldsOf) : []) {
    const ovUserId = idOf(record);
    const phoneKey = normalizeContactPhoneIdentity(phoneOf(record));
    // A name alone is enough to keep a record, as legacyKeyOf falls back to it.
    if (!ovUserId && !phoneKey && !legacyKeyOf(record)) continue;
    // Empty phone keys are not indexed, so a record without a number gets the next free position
    // instead of another such entry.
    const samePhone = indexByPhone.get(phoneKey) ?? merged.length;
    const isOther = statusOf(record) === 'canonical' && isCanonical(merged[samePhone]);
    const index = indexById.get(ovUserId) ?? (isOther ? merged.length : samePhone);
    const earlier = merged[index];
    // The merge can change the number. Once Bob has moved from 08031234567 to 08039999999, a
    // record with the old number must not land on him.
    if (earlier) {
      indexById.delete(earlier.ovUserId);
      indexByPhone.delete(normalizeContactPhoneIdentity(earlier.phone));
    }
    const contact = merge(earlier, record);
    merged[index] = contact;
    if (contact.ovUserId) indexById.set(contact.ovUserId, index);
    const newPhoneKey = normalizeContactPhoneIdentity(contact.phone);
    if (newPhoneKey) indexByPhone.set(newPhoneKey, index);
  }
  return merged.sort((one, other) => compareTexts(one.name, other.name));
}

const idOf = (record: Fields): string =>
  filledText(record, 'ovUserId', 'contactUserId', 'contact_user_id').trim();

const statusOf = (record: Fields): IdentityStatus =>
  (fieldsOf(record.localMetadata).identityStatus ||
    (idOf(record) ? 'canonical' : 'unresolved')) as IdentityStatus;

const isCanonical = (contact?: LocalContact): boolean =>
  contact?.localMetadata.identityStatus === 'canonical';

const phoneOf = (record: Fields): string =>
  filledText(record, 'phone', 'contactPhone', 'contact_phone').trim();

const legacyKeyOf = (record: Fields): string =>
  (
    filledText(fieldsOf(record.localMetadata), 'preservedLegacyKey', 'legacyUid') ||
    phoneOf(record) ||
    filledText(record, 'name')
  ).trim();

function merge(earlier: LocalContact | undefined, record: Fields): LocalContact {
  const metadata = fieldsOf(record.localMetadata);
  const earlierMetadata = earlier?.localMetadata;
  const ovUserId = idOf(record);
  const status = statusOf(record);
  const wasCanonical = isCanonical(earlier);
  // The first filled value is taken, and 0 counts as missing. If that value isn't a number, the
  // present time is used, not the next candidate.
  const addedAt =
    Number(metadata.addedAt || record.addedAt || earlierMetadata?.addedAt || earlier?.addedAt) ||
    Date.now();
  const source =
    filledText(metadata, 'source') ||
    filledText(record, 'source') ||
    earlierMetadata?.source ||
    earlier?.source ||
    'orvanta';
  // The computed metadata fields come after both spreads, so an unresolved record can't turn a
  // confirmed entry back into an unresolved one.
  return {
    ovUserId: status !== 'canonical' && wasCanonical ? (earlier?.ovUserId ?? '') : ovUserId,
    name:
      filledText(record, 'name', 'contactName', 'contact_name') || earlier?.name || 'Orvanta User',
    phone: phoneOf(record) || earlier?.phone || '',
    avatar:
      filledText(record, 'avatar', 'contactAvatar', 'contact_avatar') || earlier?.avatar || '',
    localMetadata: {
      ...earlierMetadata,
      ...metadata,
      identityStatus: wasCanonical ? 'canonical' : status,
      addedAt,
      source,
    },
    addedAt,
    source,
  };
}
