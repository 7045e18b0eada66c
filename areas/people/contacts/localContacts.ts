import { fieldsOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import {
  contactsKey,
  deletedContactsKey,
  type ReturningContact,
  returningContactsKey,
} from '../storedKeys';
import {
  type ContactLike,
  dedupeActiveLocalContacts,
  isSameContact,
  type LocalContact,
  normalizeContactPhoneIdentity,
  normalizeLocalContact,
} from './contactRecords';

export type { ContactLike, LocalContact, LocalContactMetadata } from './contactRecords';
export { normalizeContactPhoneIdentity, normalizeLocalContact } from './contactRecords';

const contacts = ownedList(contactsKey, dedupeActiveLocalContacts);
const deletedIds = ownedList(deletedContactsKey, (stored) => [
  ...new Set(stored.map((id) => String(id ?? '').trim()).filter(Boolean)),
]);
const returning = ownedList(returningContactsKey, (stored) =>
  stored.filter((entry): entry is ReturningContact => {
    const { historicalOvUserId, currentOvUserId } = fieldsOf(entry);
    return Boolean(historicalOvUserId && currentOvUserId);
  }),
);

const listenersByOwner = new Map<string, Set<() => void>>();

export const loadLocalContacts = (owner: string): Promise<LocalContact[]> => contacts.load(owner);

/** Changes run one after another, each on the result of the one before. Returns the new list. */
export async function updateLocalContacts(
  owner: string,
  change: (contacts: LocalContact[]) => readonly ContactLike[],
): Promise<LocalContact[]> {
  if (!owner) return [];
  const written = await contacts.change(owner, (current) =>
    dedupeActiveLocalContacts(change(current)),
  );
  for (const listener of listenersByOwner.get(owner) ?? []) {
    try {
      listener();
    } catch (error) {
      console.warn('[Contacts] a listener failed', error);
    }
  }
  return written;
}

export async function saveLocalContacts(
  owner: string,
  list: readonly ContactLike[],
): Promise<void> {
  await updateLocalContacts(owner, () => list);
}

/** Calls back after each change of the list. Returns the function that ends it. */
export function subscribeToLocalContacts(owner: string, listener: () => void): () => void {
  const listeners = listenersByOwner.get(owner) ?? new Set();
  listenersByOwner.set(owner, listeners.add(listener));
  return () => {
    listeners.delete(listener);
  };
}

/** Puts the contact first, replacing its earlier entry, also that of a former account. */
export async function upsertLocalContact(
  owner: string,
  record: ContactLike,
): Promise<LocalContact[]> {
  const contact = normalizeLocalContact(record);
  if (!contact) return loadLocalContacts(owner);
  const { historicalOvUserId } = contact.localMetadata;
  const isEarlier = (other: LocalContact) =>
    isSameContact(contact, other) ||
    (other.ovUserId !== '' && other.ovUserId === historicalOvUserId);
  return updateLocalContacts(owner, (current) => [
    contact,
    ...current.filter((other) => !isEarlier(other)),
  ]);
}

const removeLocalContact = (owner: string, ovUserId: string, phone: string) =>
  updateLocalContacts(owner, (current) =>
    current.filter((contact) => !isSameContact({ ovUserId, phone }, contact)),
  );

/** Hides a contact on this phone; the relationship stays. */
export async function deleteLocalContact(
  owner: string,
  ovUserId: string,
  phone = '',
): Promise<LocalContact[]> {
  await markLocalContactDeleted(owner, ovUserId);
  return removeLocalContact(owner, ovUserId, phone);
}

/** Unlike `deleteLocalContact` it leaves no mark: a new relationship brings the contact back. */
export async function removeLocalContactForEndedRelationship(
  owner: string,
  ovUserId: string,
  phone = '',
): Promise<LocalContact[]> {
  // If this fails, the mark is cleared when the two are connected again.
  await clearLocalContactDeleted(owner, ovUserId).catch(() => {});
  return removeLocalContact(owner, ovUserId, phone);
}

export const loadDeletedLocalContactOvUserIds = (owner: string): Promise<string[]> =>
  deletedIds.load(owner);

export async function markLocalContactDeleted(owner: string, ovUserId: string): Promise<void> {
  if (ovUserId) await deletedIds.change(owner, (ids) => [...new Set([...ids, ovUserId])]);
}

export async function clearLocalContactDeleted(owner: string, ovUserId: string): Promise<void> {
  if (ovUserId) await deletedIds.change(owner, (ids) => ids.filter((id) => id !== ovUserId));
}

export const loadReturningLocalContacts = (owner: string): Promise<ReturningContact[]> =>
  returning.load(owner);

/** Puts the entry first and removes those with the same ids or number. */
export async function upsertReturningLocalContact(
  owner: string,
  entry: ReturningContact,
): Promise<void> {
  const { historicalOvUserId, currentOvUserId } = entry;
  if (!historicalOvUserId || !currentOvUserId) return;
  const phoneKey = normalizeContactPhoneIdentity(entry.phone);
  const isSuperseded = (other: ReturningContact) =>
    other.historicalOvUserId === historicalOvUserId ||
    other.currentOvUserId === currentOvUserId ||
    (phoneKey !== '' && normalizeContactPhoneIdentity(other.phone) === phoneKey);
  await returning.change(owner, (entries) => [
    entry,
    ...entries.filter((other) => !isSuperseded(other)),
  ]);
}

/** Removes entries with this id, old or new. */
export async function removeReturningLocalContact(owner: string, ovUserId: string): Promise<void> {
  if (!ovUserId) return;
  await returning.change(owner, (entries) =>
    entries.filter(
      (entry) => entry.historicalOvUserId !== ovUserId && entry.currentOvUserId !== ovUserId,
    ),
  );
}
