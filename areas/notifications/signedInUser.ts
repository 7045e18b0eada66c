import { isAppStoreLoaded, reloadAppStore, type SessionUser, useAppStore } from '@/store/appStore';

/** Loads the store first: Android may run this without starting the app. */
export async function readSignedInUser(): Promise<SessionUser | null> {
  if (!isAppStoreLoaded()) await reloadAppStore();
  return useAppStore.getState().user;
}
