import {
  getProfileIdentityMetadata,
  updateOwnProfileIdentity,
} from '@/areas/account/profiles/usersRepository';
import { useAppStore } from '@/store/appStore';
import type { SettingsPage } from '../settingsPage';

/** The store, if this person is still signed in. */
function storeOf(userId: string) {
  const store = useAppStore.getState();
  return store.user?.ovUserId === userId ? store : null;
}

/** Takes over what has changed elsewhere, such as a portrait that was approved. */
export async function refreshIdentity(userId: string, isCurrent: () => boolean): Promise<void> {
  const [identity] = await getProfileIdentityMetadata([userId]);
  const store = storeOf(userId);
  if (!identity || !store?.user || !isCurrent()) return;
  const name = identity.name || store.user.name || '';
  const display_name = identity.display_name || store.user.display_name || '';
  const avatar = identity.avatar || identity.photo_url;
  store.updateUser({ name, display_name, avatar, photo_url: avatar });
  // By itself, an empty picture would leave the one before.
  store.setProfileIdentity(userId, { name, avatar, updatedAt: Date.now() });
}

/** Returns whether the name was saved. */
export async function saveName(page: SettingsPage, typed: string): Promise<boolean> {
  const displayName = typed.trim();
  if (!displayName) {
    page.showMsg('Enter your name', 'error');
    return false;
  }
  const userId = useAppStore.getState().user?.ovUserId ?? '';
  return page.run({ failure: 'Failed to update name' }, async () => {
    const identity = await updateOwnProfileIdentity({ displayName });
    storeOf(userId)?.updateUser({ ...identity, name: identity.name || displayName });
    page.store.setState({ typedName: null });
    page.showMsg('Name updated ✓');
  });
}
