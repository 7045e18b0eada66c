import { isAppStoreLoaded, reloadAppStore, type SessionUser, useAppStore } from '@/store/appStore';

/** The account, also where Android runs the app without a screen and nothing has been loaded yet. */
export async function readSignedInUser(): Promise<SessionUser | null> {
  if (!isAppStoreLoaded()) await reloadAppStore();
  return useAppStore.getState().user;
}
