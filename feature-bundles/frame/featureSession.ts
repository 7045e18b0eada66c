import { createStore } from 'zustand/vanilla';

import { askOwner, isStoredSession } from '@/areas/account/session/verifySession';
import { latestOnly } from '@/base/async';
import { onReturnToForeground } from '@/platform/app/appState';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { isOnline, onOnlineChange } from '@/platform/network/network';
import { canOpenNativeAccount, hasOnlineAccess } from '@/server/access';
import {
  isAppStoreLoaded,
  makeAppStoreReadOnly,
  reloadAppStore,
  useAppStore,
} from '@/store/appStore';

const checkInterval = 60_000;
/** While there is no online access. */
const retryInterval = 5000;

export interface FeatureSession {
  /** "ended": the person has to return to the main app, which renews the session. */
  state: 'reading' | 'unreadable' | 'ended' | 'open';
  /** Whose content may be shown; "" for nobody's. */
  userId: string;
}

const ended: FeatureSession = { state: 'ended', userId: '' };

/**
 * Takes the person and the session over from the main app whenever the feature comes to the front, and
 * has the server confirm them: until then nothing works online here, as in the main app.
 */
export function createFeatureSession() {
  makeAppStoreReadOnly();
  const store = createStore<FeatureSession>(() => ({ state: 'reading', userId: '' }));
  const begin = latestOnly();
  let isConnected = true;

  async function takeOver(): Promise<void> {
    const isCurrent = begin();
    store.setState({ state: 'reading' });
    await reloadAppStore();
    if (!isCurrent()) return;
    const { user } = useAppStore.getState();
    if (!isAppStoreLoaded()) store.setState({ state: 'unreadable' });
    else if (!user || !canOpenNativeAccount(user, true, true)) store.setState(ended);
    else {
      store.setState({ state: 'open', userId: user.ovUserId });
      await check();
    }
  }

  async function check(): Promise<void> {
    const { user } = useAppStore.getState();
    if (store.getState().state !== 'open' || !user || !isConnected) return;
    const session = { userId: user.ovUserId, token: user.apiSessionToken?.trim() ?? '' };
    const owner = await askOwner(session.token).catch(() => undefined);
    // Without an answer, the next check decides.
    if (owner === undefined || !isStoredSession(session)) return;
    const isValid = owner === session.userId;
    admit(isValid ? session : { userId: '', token: '' });
    if (!isValid) store.setState({ state: 'ended' });
  }

  /** Where `hasOnlineAccess` reads it. */
  function admit({ userId, token }: { userId: string; token: string }): void {
    useAppStore.getState().setOnlineSessionState(userId, token, false, isConnected);
  }

  function noteConnection(isConnectedNow: boolean): void {
    isConnected = isConnectedNow;
    const { onlineSessionOwner, onlineSessionToken } = useAppStore.getState();
    admit({ userId: onlineSessionOwner, token: onlineSessionToken });
    void check();
  }

  return { store, takeOver, check, noteConnection };
}

/** Keeps the session up to date. Returns the function that ends this. */
export function followMainApp(session: ReturnType<typeof createFeatureSession>): () => void {
  void session.takeOver();
  isOnline().then(session.noteConnection, () => {});
  const ends = [
    onReturnToForeground(session.takeOver),
    onOnlineChange(session.noteConnection),
    repeatInForeground(session.check, checkInterval),
    repeatInForeground(() => {
      if (!hasOnlineAccess()) void session.check();
    }, retryInterval),
  ];
  return () => {
    for (const end of ends) end();
  };
}
