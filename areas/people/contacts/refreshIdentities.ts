import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { useAppStore } from '@/store/appStore';

/** Updates the names and pictures of these people. Never fails. */
export async function refreshIdentities(userIds: readonly string[]): Promise<void> {
  try {
    const found = await getProfileIdentityMetadata(userIds);
    if (found.length) useAppStore.getState().upsertProfileIdentities(found);
  } catch (error) {
    console.warn('[ChatView] profile identity refresh failed', error);
  }
}
