/*
 * Loads the contacts, subscribes to their avatar changes and then fetches their profiles, writing
 * both results to the app store. The whole sequence runs at the start and again at each return to
 * the foreground, so the subscription follows the present list of contacts.
 */
import {
  loadPhoneAuthoritativeContacts,
  subscribeToContactAvatarUpdates,
} from '@/lib/contacts/contactRuntime';
import { getProfileIdentityMetadata } from '@/lib/supabase/repositories/usersRepository';
import { onReturnToForeground } from '@/platform/appState';
import { useAppStore } from '@/store/appStore';

/**
 * Keeps the names and pictures of the person's contacts as they are now. Returns the function that
 * ends it.
 */
export function followContactIdentities(userId: string): () => void {
  let isActive = true;
  let unsubscribe = () => {};

  async function attach(): Promise<void> {
    const contacts = await loadPhoneAuthoritativeContacts(userId);
    const ids = contacts.map(({ ovUserId }) => ovUserId.trim()).filter(Boolean);
    if (!isActive) return;
    // The old subscription goes just before the new one is made, with no await between them. Even
    // two overlapping runs thus leave a single subscription behind.
    unsubscribe();
    unsubscribe = subscribeToContactAvatarUpdates(userId, ids, (changed, contactId) => {
      const contact = changed.find(({ ovUserId }) => ovUserId === contactId);
      const { name = '', avatar = '' } = contact ?? {};
      useAppStore.getState().setProfileIdentity(contactId, { name, avatar });
    });
    // A failed fetch becomes an empty list: the subscription made above stays, and only this
    // refresh brings nothing.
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
