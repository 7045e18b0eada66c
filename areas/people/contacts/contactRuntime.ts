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

/** The contacts that this phone shows, sorted by name. Never fails. */
export async function loadPhoneAuthoritativeContacts(owner: string): Promise<LocalContact[]> {
  // An unreadable list counts as empty.
  const [contacts, deletedIds] = await Promise.all([
    loadLocalContacts(owner).catch(() => []),
    loadDeletedLocalContactOvUserIds(owner).catch(() => []),
  ]);
  const deleted = new Set(deletedIds);
  return mergeContactsByUid(contacts.filter(({ ovUserId }) => !deleted.has(ovUserId)));
}

/** Each needs a channel, and the server allows a phone only a hundred in all. */
const maxFollowed = 50;

/**
 * Saves new pictures of these people, and reports the changed list. Follows only the first
 * `maxFollowed`: the others' pictures come with the next refresh. Returns the function that ends
 * it.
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
