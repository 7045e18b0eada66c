import { subscribeToUserAvatarUpdates } from '@/areas/account/profiles/usersRepository';
import { keyedQueue } from '@/base/async';
import {
  type LocalContact,
  loadDeletedLocalContactOvUserIds,
  loadLocalContacts,
  updateLocalContacts,
} from './localContacts';
import { mergeContactsByUid } from './mergeContacts';

export { mergeContactsByUid } from './mergeContacts';
export { refreshPhoneContactsFromServer } from './refreshContacts';

/** The contacts as this phone shows them, by name. It never fails. */
export async function loadPhoneAuthoritativeContacts(owner: string): Promise<LocalContact[]> {
  // A list that can't be read counts as empty: the phone shows what it has.
  const [contacts, deletedIds] = await Promise.all([
    loadLocalContacts(owner).catch(() => []),
    loadDeletedLocalContactOvUserIds(owner).catch(() => []),
  ]);
  const deleted = new Set(deletedIds);
  return mergeContactsByUid(contacts.filter(({ ovUserId }) => !deleted.has(ovUserId)));
}

/** Each takes a channel of its own, of which the server allows a phone a hundred for everything. */
const maxFollowed = 50;

/**
 * Keeps new pictures of these people, and hands over the list as written. Of many only the first
 * ones are followed: the others' pictures come with the next refresh. Returns the function that
 * ends this.
 */
export function subscribeToContactAvatarUpdates(
  owner: string,
  contactIds: readonly string[],
  onChange: (contacts: LocalContact[], contactId: string) => void,
): () => void {
  const others = contactIds.map((id) => String(id ?? '').trim()).filter((id) => id !== owner);
  const ids = others.slice(0, maxFollowed);
  if (!owner || !ids.length) return () => {};
  let isActive = true;

  async function keep(contactId: string, avatar: string): Promise<void> {
    const isOutdated = (contact: LocalContact) =>
      contact.ovUserId === contactId && contact.avatar !== avatar;
    if (!(await loadLocalContacts(owner)).some(isOutdated) || !isActive) return;
    const avatarRefreshedAt = Date.now();
    const written = await updateLocalContacts(owner, (contacts) =>
      contacts.map((contact) =>
        isOutdated(contact)
          ? {
              ...contact,
              avatar,
              localMetadata: {
                ...contact.localMetadata,
                avatarRefreshedAt,
                avatarSource: 'realtime_profile',
              },
            }
          : contact,
      ),
    );
    if (isActive) onChange(written, contactId);
  }

  const enqueue = keyedQueue();
  const end = subscribeToUserAvatarUpdates(ids, (contactId, avatar) => {
    enqueue(contactId, () => keep(contactId, avatar)).catch((error) => {
      console.warn('[ContactRuntime] realtime avatar update failed', error);
    });
  });
  return () => {
    isActive = false;
    end();
  };
}
