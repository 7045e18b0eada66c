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

export function saveName(page: SettingsPage, typed: string): Promise<void> {
  const displayName = typed.trim();
  const userId = useAppStore.getState().user?.ovUserId ?? '';
  return page.whileBusy(async () => {
    try {
      const identity = await updateOwnProfileIdentity({ displayName });
      storeOf(userId)?.updateUser({ ...identity, name: identity.name || displayName });
      page.store.setState({ typedName: null });
      page.showMsg('Name updated ✓');
    } catch {
      page.showMsg('Failed to update name');
    }
  });
}
