import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { useAppStore } from '@/store/appStore';

/** Brings the names and pictures that screens show of these people up to date. Never fails. */
export async function refreshIdentities(userIds: readonly string[]): Promise<void> {
  try {
    const found = await getProfileIdentityMetadata(userIds);
    if (found.length) useAppStore.getState().upsertProfileIdentities(found);
  } catch (error) {
    console.warn('[ChatView] profile identity refresh failed', error);
  }
}
