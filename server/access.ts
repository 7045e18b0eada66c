import { type SessionUser, useAppStore } from '@/store/appStore';
import { serverNow } from './clock';

/** A session that the server has verified, and its owner. */
export interface VerifiedSession {
  userId: string;
  token: string;
}

const canonicalUserId = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

export const isCanonicalUserId = (id: unknown): id is string =>
  typeof id === 'string' && canonicalUserId.test(id);

/** Whether the stored account may be opened on this phone at all, online or not. */
export function canOpenNativeAccount(
  user: SessionUser | null,
  isLoaded: boolean,
  isAgreementAccepted: boolean,
): boolean {
  return (
    isLoaded &&
    isAgreementAccepted &&
    user !== null &&
    isCanonicalUserId(user.ovUserId) &&
    (!user.uid || user.uid === user.ovUserId) &&
    user.localAccessRevoked !== true
  );
}

/** Whether online work may be done now. A session whose expiry can't be read has none. */
export function canUseOnlineSession(
  user: SessionUser | null,
  verified: VerifiedSession | null | undefined,
  isNetworkAvailable: boolean,
  now = serverNow(),
): boolean {
  if (!isNetworkAvailable || !verified || !user || user.localAccessRevoked === true) return false;
  const token = user.apiSessionToken?.trim();
  if (!token || verified.token !== token || verified.userId !== user.ovUserId?.trim()) return false;
  const expiry = Date.parse(user.apiSessionExpiresAt ?? '');
  return Number.isNaN(expiry) || expiry > now;
}

type StoreState = ReturnType<typeof useAppStore.getState>;

const isAdmitted = (state: StoreState): boolean =>
  canUseOnlineSession(
    state.user,
    { userId: state.onlineSessionOwner, token: state.onlineSessionToken },
    state.networkAvailable,
  );

export const useOnlineAccess = (): boolean => useAppStore(isAdmitted);
export const hasOnlineAccess = (): boolean => isAdmitted(useAppStore.getState());

/** The session has ended, so that only a new sign-in brings the phone online again. */
export const useHasLostAccess = (): boolean =>
  useAppStore((state) => state.onlineRecoveryRequired && state.networkAvailable);

/** Calls the listener when online access begins or ends. Returns the function that ends it. */
export function onOnlineAccess(listener: (isOnline: boolean) => void): () => void {
  let wasOnline = hasOnlineAccess();
  return useAppStore.subscribe(() => {
    const isOnline = hasOnlineAccess();
    if (isOnline === wasOnline) return;
    wasOnline = isOnline;
    listener(isOnline);
  });
}
