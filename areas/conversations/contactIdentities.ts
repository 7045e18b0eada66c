/*
 * Feeds the app store with the names and pictures of the phone's contacts until it is told to
 * stop. At the start and on each return to the foreground it sorts the contacts by their latest
 * conversation, subscribes to their changes, and then fetches the current identities once.
 */
import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import {
  loadPhoneAuthoritativeContacts,
  subscribeToContactAvatarUpdates,
} from '@/areas/people/contacts/contactRuntime';
import { onReturnToForeground } from '@/platform/app/appState';
import { useAppStore } from '@/store/appStore';
import { listCache } from './onPhone/listCache';
import { counterpartOf, isGroup } from './records';

/** Latest conversation first, as only a limited number can be followed live. */
async function byLastMessage(userId: string, ids: string[]): Promise<string[]> {
  // If the cache can't be read, no contact has a time and the sort leaves the order as it was.
  const records = await listCache.load(userId).catch(() => []);
  const times = new Map(
    records
      .filter((record) => !isGroup(record))
      .map((record) => [counterpartOf(userId, record), record.lastTs]),
  );
  const timeOf = (id: string) => times.get(id) ?? 0;
  return ids.sort((one, other) => timeOf(other) - timeOf(one));
}

/** Keeps the contacts' names and pictures up to date. Returns the function that ends it. */
export function followContactIdentities(userId: string): () => void {
  let isActive = true;
  let unsubscribe = () => {};

  async function attach(): Promise<void> {
    const contacts = await loadPhoneAuthoritativeContacts(userId);
    const ids = await byLastMessage(
      userId,
      contacts.map(({ ovUserId }) => ovUserId.trim()).filter(Boolean),
    );
    // The end may have come while the contacts were loading: a subscription made now would never
    // be ended.
    if (!isActive) return;
    // No await separates this from `endPrevious()`, so when two runs overlap, the later one ends
    // the subscription of the earlier.
    const endPrevious = unsubscribe;
    unsubscribe = subscribeToContactAvatarUpdates(userId, ids, (changed, contactId) => {
      const contact = changed.find(({ ovUserId }) => ovUserId === contactId);
      const { name = '', avatar = '' } = contact ?? {};
      useAppStore.getState().setProfileIdentity(contactId, { name, avatar });
    });
    // End the previous subscription only now, so that shared channels stay open.
    endPrevious();
    // Failing here costs just this refresh: the subscription above is already in place.
    const identities = await getProfileIdentityMetadata(ids).catch((error) => {
      console.warn('[App] canonical profile identity refresh failed', error);
      return [];
    });
    if (isActive) useAppStore.getState().upsertProfileIdentities(identities);
  }

  const run = (step: string) =>
    attach().catch((error) => console.warn(`[App] global avatar sync ${step} failed`, error));
  void run('attach');
  const stopListening = onReturnToForeground(() => void run('refresh'));
  return () => {
    isActive = false;
    unsubscribe();
    stopListening();
  };
}
