/*
 * Runs the store against a storage shared by several starts of the app, to check what survives a
 * restart, what is refused and what gets written. `restart` loads the modules anew and waits for
 * the first load; the tests then call actions, let writes settle and look at the state or the
 * stored text. Storage outlives a restart, so it is emptied before each test.
 */
import { keyValue } from '@/platform/storage/keyValue';

type Store = typeof import('./appStore');

const key = 'orvanta-store';
const ann = { uid: 'a', ovUserId: 'a', name: 'Ann', avatar: 'ann.jpg', apiSessionToken: 'secret' };

/** Restarts the app: new memory, the same storage. */
async function restart(): Promise<Store> {
  // `isolateModules` runs its callback at once, so `store` is set before it is used below. The
  // mock hands the same `keyValue` to the new modules, which keeps the stored text and the spy on
  // `set` common to all starts.
  let store!: Store;
  jest.isolateModules(() => {
    jest.doMock('@/platform/storage/keyValue', () => ({ keyValue }));
    store = require('./appStore');
  });
  await store.reloadAppStore();
  return store;
}

const writes = jest.spyOn(keyValue, 'set');

beforeEach(async () => {
  await keyValue.remove(key);
  writes.mockClear();
});

/** Actions are stored a moment later. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

test('a restart keeps the account and the preferences, and nothing of the running app', async () => {
  const before = (await restart()).useAppStore.getState();
  before.setUser({ ...ann, referral_code: 'ABC' });
  before.setTheme('light');
  before.setOnlineSessionState('a', 'secret', true, false);
  before.setCallBusy(true);
  await settled();

  const after = (await restart()).useAppStore.getState();
  expect(after.user).toMatchObject({ ...ann, referralCode: 'ABC', referredBy: '' });
  expect(after).toMatchObject({
    theme: 'light',
    storageEnvironment: 'development',
    onlineSessionOwner: '',
    onlineSessionToken: '',
    onlineRecoveryRequired: false,
    networkAvailable: true,
    callBusy: false,
    profileIdentityById: {},
  });
});

test.each([
  ['another shape', JSON.stringify({ state: { user: ann }, version: 1 })],
  ['another environment', JSON.stringify({ state: { storageEnvironment: 'production' } })],
  ['no sense', '{'],
])('stored text of %s is neither used nor overwritten', async (_, text) => {
  await keyValue.set(key, text);
  const { useAppStore, isAppStoreLoaded, reloadAppStore } = await restart();
  // The failed load leaves the guard closed, so the theme set next changes memory only.
  expect(isAppStoreLoaded()).toBe(false);
  useAppStore.getState().setTheme('light');
  await settled();
  expect(await keyValue.get(key)).toBe(text);

  // Text with neither a version nor an environment is accepted, and a load that succeeds makes the
  // store writable again.
  await keyValue.set(key, JSON.stringify({ state: { user: ann } }));
  await reloadAppStore();
  expect(isAppStoreLoaded()).toBe(true);
  expect(useAppStore.getState().user).toMatchObject(ann);
});

test('a reload joins the one under way instead of wiping what was admitted meanwhile', async () => {
  const { useAppStore, reloadAppStore } = await restart();
  const first = reloadAppStore();
  const second = reloadAppStore();
  await first;
  useAppStore.getState().setOnlineSessionState('a', 'secret', false, true);
  await second;
  await settled();
  expect(useAppStore.getState().onlineSessionOwner).toBe('a');
});

test('only a change of what is kept is written', async () => {
  const { useAppStore } = await restart();
  const { setCallBusy, setOnlineSessionState } = useAppStore.getState();
  expect(writes).not.toHaveBeenCalled();
  setCallBusy(true);
  setCallBusy(false);
  await settled();
  // `callBusy` isn't stored, so both calls produce the same text: the first is written, as storage
  // was empty, and the second finds nothing new.
  expect(writes).toHaveBeenCalledTimes(1);

  setOnlineSessionState('a', 'secret', false, true);
  const listener = jest.fn();
  useAppStore.subscribe(listener);
  setOnlineSessionState('a', 'secret', false, true);
  expect(listener).not.toHaveBeenCalled();
});

test('identities fill up from whatever names a person', async () => {
  const { useAppStore } = await restart();
  const state = () => useAppStore.getState();
  const identity = (id: string) => state().profileIdentityById[id];

  state().setUser(ann);
  // Empty fields of a patch leave the known identity alone, while `setUser` below replaces it even
  // with nothing.
  state().updateUser({ name: '', avatar: '' });
  expect(identity('a')).toMatchObject({ name: 'Ann', avatar: 'ann.jpg' });
  state().setUser({ uid: 'a', ovUserId: 'a' });
  expect(identity('a')).toMatchObject({ name: '', avatar: '' });

  // The spaces around the id are cut, so the first two entries meet under "b", where the empty
  // name doesn't erase "Bob". The third has no id and is dropped.
  state().upsertProfileIdentities([
    { uid: ' b ', display_name: 'Bob', photo_url: 'bob.jpg' },
    { ovUserId: 'b', name: '' },
    { name: 'Nobody' },
  ]);
  expect(identity('b')).toMatchObject({ ovUserId: 'b', name: 'Bob', avatar: 'bob.jpg' });

  // Signing out keeps the identities, and a patch without a user creates none.
  state().setUser(null);
  state().updateUser({ name: 'Ghost' });
  expect(state().user).toBeNull();
  expect(Object.keys(state().profileIdentityById)).toEqual(['a', 'b']);
});

test.each([
  ['abc', 15],
  [0, 15],
  [5, 10],
  [45, 30],
  ['20', 20],
  [12.5, 12.5],
])('a waiting time of %p becomes %p seconds', async (given, expected) => {
  const { useAppStore } = await restart();
  useAppStore.getState().setCallWaitingSeconds(given);
  expect(useAppStore.getState().callWaitingSeconds).toBe(expected);
});
