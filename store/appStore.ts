/*
 * Holds the app's state in one zustand store and keeps a part of it on the phone: the user, the
 * preferences and the environment's name. After each `set`, `persist` hands that part as text to
 * the guard, which drops it unless a load has succeeded, and skips it if it equals the last text.
 * Loading doesn't start with the store's creation but with the call at the end, so the first load
 * can be joined like later ones. A load replaces the user and the stored preferences, and leaves
 * the runtime state as it is in memory.
 */
import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';

import { singleFlight } from '@/base/async';
import { ORVANTA_ENV } from '@/config/environment';
import { acceptPersistedEnvironment, createAccountStorage } from './accountStorage';
import type { AppActions, AppState, Preferences, RuntimeState } from './appStore.types';
import { withIdentities, withIdentity, withOwnIdentity, withReferral } from './identities';
import { appStoreKey } from './storedKeys';

export type { SessionUser, WaitingCall } from './appStore.types';

/**
 * A function, so that each call gives fresh arrays and records. Its keys are also the list that
 * `runtimeOf` carries over a reload, so a field added here is covered there too.
 */
const newRuntimeState = (): RuntimeState => ({
  onlineSessionOwner: '',
  onlineSessionToken: '',
  onlineRecoveryRequired: false,
  onlineRecoveryRequested: false,
  isOpenElsewhere: false,
  networkAvailable: true,
  incomingCall: null,
  waitingIncomingCall: null,
  callBusy: false,
  callCompany: [],
  profileIdentityById: {},
});

/** A reload, as features do it, leaves this as it is. */
const runtimeOf = (state: AppState): Partial<AppState> =>
  Object.fromEntries(
    Object.keys(newRuntimeState()).map((name) => [name, state[name as keyof RuntimeState]]),
  );

/**
 * The keys decide which preferences are stored. One that the stored state lacks keeps its value
 * from here at the start of the app.
 */
const defaultPreferences: Preferences = {
  theme: 'dark',
  ringtone: 'did-oz',
  incomingRingtoneMode: 'system',
  incomingRingtoneUri: '',
  incomingRingtoneTitle: 'System Default',
  callWaitingMode: 'waiting',
  callWaitingSeconds: 15,
  blockCellularDuringOrvantaCall: false,
  silenceOtherCallingAppsDuringOrvantaCall: false,
};

/** All of them are stored and backed up. */
export const preferenceNames = Object.keys(defaultPreferences) as (keyof Preferences)[];

export const preferencesOf = (state: Preferences): Partial<Preferences> =>
  Object.fromEntries(preferenceNames.map((name) => [name, state[name]]));

/**
 * Keeps numbers between 10 and 30: 5 gives 10, 45 gives 30, "20" gives 20. What is no number, and
 * also 0, falls to 15 before the limits apply.
 */
const waitingSeconds = (value: unknown) => Math.min(30, Math.max(10, Number(value) || 15));

const guard = createAccountStorage(appStoreKey, ORVANTA_ENV);

/** A write that fails is dropped: the next one writes the whole state again. */
const warnOfFailedWrite = (error: unknown) => console.warn('[AppStore] write failed', error);

const storage = createJSONStorage<Partial<AppState>>(() => ({
  getItem: guard.getItem,
  // The name that `persist` passes is ignored, as the guard is bound to its entry already.
  setItem: (_, text) => guard.setItem(text).catch(warnOfFailedWrite),
  removeItem: () => guard.removeItem().catch(warnOfFailedWrite),
}));

/** For features: what they wrote would replace what the main app has stored since. */
export const makeAppStoreReadOnly = guard.makeReadOnly;

/** What the phone remembers about itself and its person. The key and form are also read by backups. */
export const useAppStore = create<AppState & AppActions>()(
  persist(
    (set) => ({
      user: null,
      legacyMakUpgrade: null,
      ...defaultPreferences,
      ...newRuntimeState(),

      setOnlineSessionState: (
        onlineSessionOwner,
        onlineSessionToken,
        onlineRecoveryRequired,
        networkAvailable,
        isOpenElsewhere = false,
      ) =>
        set((state) => {
          const isSame =
            state.onlineSessionOwner === onlineSessionOwner &&
            state.onlineSessionToken === onlineSessionToken &&
            state.onlineRecoveryRequired === onlineRecoveryRequired &&
            state.networkAvailable === networkAvailable &&
            state.isOpenElsewhere === isOpenElsewhere;
          // The same object tells zustand that nothing changed, so no listener runs.
          if (isSame) return state;
          return {
            onlineSessionOwner,
            onlineSessionToken,
            onlineRecoveryRequired,
            networkAvailable,
            isOpenElsewhere,
          };
        }),
      requestOnlineRecovery: (onlineRecoveryRequested) => set({ onlineRecoveryRequested }),
      // Not among what `partialize` keeps, so it is gone after a restart.
      setLegacyMakUpgrade: (legacyMakUpgrade) => set({ legacyMakUpgrade }),

      setUser: (given) =>
        set(({ profileIdentityById }) => {
          // Only the user goes; the identities gathered so far stay.
          if (!given) return { user: null };
          const user = withReferral(given);
          return {
            user,
            profileIdentityById: withOwnIdentity(profileIdentityById, user, { keepOld: false }),
          };
        }),
      updateUser: (patch) =>
        set((state) => {
          // A patch that arrives after signing out must not create a user made of a few fields.
          if (!state.user) return state;
          // An empty field in the patch does overwrite the user's own, while `keepOld` lets the
          // identity keep what it had.
          const user = { ...state.user, ...patch };
          return {
            user,
            profileIdentityById: withOwnIdentity(state.profileIdentityById, user, {
              keepOld: true,
            }),
          };
        }),

      setTheme: (theme) => set({ theme }),
      setRingtone: (ringtone) => set({ ringtone }),
      setIncomingRingtoneMode: (incomingRingtoneMode) => set({ incomingRingtoneMode }),
      // The mode changes in the same update, so no listener sees the new sound with the old mode.
      setIncomingRingtone: (incomingRingtoneUri, incomingRingtoneTitle) =>
        set({ incomingRingtoneUri, incomingRingtoneTitle, incomingRingtoneMode: 'custom' }),
      setIncomingCall: (incomingCall) => set({ incomingCall }),
      setCallBusy: (callBusy) => set({ callBusy }),
      setCallCompany: (callCompany) => set({ callCompany }),
      setCallWaitingMode: (callWaitingMode) => set({ callWaitingMode }),
      setCallWaitingSeconds: (seconds) => set({ callWaitingSeconds: waitingSeconds(seconds) }),
      setWaitingIncomingCall: (waitingIncomingCall) => set({ waitingIncomingCall }),
      setBlockCellularDuringOrvantaCall: (blockCellularDuringOrvantaCall) =>
        set({ blockCellularDuringOrvantaCall }),
      setSilenceOtherCallingAppsDuringOrvantaCall: (silenceOtherCallingAppsDuringOrvantaCall) =>
        set({ silenceOtherCallingAppsDuringOrvantaCall }),

      upsertProfileIdentities: (identities) =>
        set(({ profileIdentityById }) => ({
          profileIdentityById: withIdentities(
            profileIdentityById,
            Array.isArray(identities) ? identities : [],
          ),
        })),
      setProfileIdentity: (id, patch) =>
        set((state) => {
          // A blank id would gather unrelated people under the key "".
          const trimmed = String(id ?? '').trim();
          if (!trimmed) return state;
          return {
            profileIdentityById: withIdentity(state.profileIdentityById, trimmed, patch),
          };
        }),
    }),
    {
      name: appStoreKey.name,
      storage,
      skipHydration: true,
      // The keys come in the same order each time. The guard compares whole texts, so another
      // order would count as a change and be written.
      partialize: (state) => ({
        storageEnvironment: ORVANTA_ENV,
        user: state.user,
        ...preferencesOf(state),
      }),
      // The order of the spreads matters: stored values replace the current ones, and the runtime
      // state comes last so that nothing stored can replace it. With empty storage the user
      // becomes null and the preferences stay as they are.
      merge: (stored, current) => ({
        ...current,
        // Unless the storage names somebody.
        user: null,
        ...(acceptPersistedEnvironment(stored, ORVANTA_ENV) ? (stored as Partial<AppState>) : {}),
        ...runtimeOf(current),
      }),
      onRehydrateStorage: () => {
        // From here until the load ends, actions change memory only. After an error the guard
        // stays closed, so the text that couldn't be read is not overwritten.
        guard.beginHydration();
        return (_state, error) => guard.finishHydration(error);
      },
    },
  ),
);

/** Loads what is stored. A load that is under way is joined. */
export const reloadAppStore = singleFlight(async () => {
  // Resolves also if the load failed, since `persist` hands the error to the callback above.
  // Callers that need to know ask `isAppStoreLoaded`.
  await useAppStore.persist.rehydrate();
});

/**
 * False during a load and after one that failed, so it can turn false again on a reload.
 */
export const isAppStoreLoaded = (): boolean => useAppStore.persist.hasHydrated();

/** Runs the listener after each load that succeeds. Returns the function that ends this. */
export const onAppStoreLoaded = (listener: () => void): (() => void) =>
  useAppStore.persist.onFinishHydration(listener);

// Needed because of `skipHydration`: without it nothing would be loaded, and the guard would
// refuse each write, until somebody else reloads.
void reloadAppStore();
