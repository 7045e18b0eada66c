/*
 * Tests the root and tab layouts through a real router: slow storage at startup, a page that
 * throws, and a call that outlives the layout. Storage reads are replaced by promises that a test
 * settles by hand. The session, call engine and app store are shared modules, so what one test
 * leaves in them reaches the next.
 */
import { fireEvent, userEvent, waitFor } from '@testing-library/react-native';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { online } from '@/areas/account/session/online';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { onUncaughtError } from '@/platform/app/uncaughtErrors';
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { RootLayout } from './RootLayout';
import { TabLayout } from './tabs/TabLayout';

for (const kind of ['info', 'warn'] as const) jest.spyOn(console, kind).mockImplementation();

/** Pending reads of the storage, which the tests answer one by one. */
const waiting = new Map<string, (value: string | null) => void>();

jest.spyOn(keyValue, 'get').mockImplementation(
  (key) =>
    new Promise((resolve) => {
      // A second read of the same key replaces the first resolver, so `read` answers only the
      // latest request.
      waiting.set(key, resolve);
    }),
);

const agreement = 'orvanta:eula:accepted:v1.0';
const store = 'orvanta-store';
const failure = 'Unable to open Orvanta. Try again.';

const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));
const read = (key: string, value: string | null) =>
  act(async () => {
    // Does nothing if the key was never asked for.
    waiting.get(key)?.(value);
    await jest.advanceTimersByTimeAsync(100);
  });

test('a slow phone opens late, and says so meanwhile', async () => {
  jest.useFakeTimers();
  const user = userEvent.setup({ advanceTimers: jest.advanceTimersByTimeAsync });
  const routes = {
    _layout: RootLayout,
    auth: () => <Text>the way in</Text>,
    '(tabs)/index': () => <Text>the app</Text>,
  };
  renderRouter(routes, { initialUrl: '/' });
  // It started reading when it was loaded, before the fake timers.
  act(() => {
    online.retryAgreement();
    online.retryHydration();
  });

  await pass(5999);
  expect(screen.queryByText(failure)).toBeNull();
  await pass(1);
  // `getByText` throws when nothing matches, so this press also proves that the failure appeared
  // at exactly 6000 ms.
  await user.press(screen.getByText('Try again'));
  expect(screen.queryByText(failure)).toBeNull();
  await read(agreement, 'accepted');

  // The agreement is settled by now, so this failure is about the store.
  await pass(12_000);
  expect(screen.getByText(failure)).toBeTruthy();
  // An answer that comes after the failure still counts: the app opens without another retry.
  await read(store, null);
  expect(screen.getByText('the way in')).toBeTruthy();
});

test('a page that can’t be drawn is reported, and costs only itself', async () => {
  jest.useRealTimers();
  jest.spyOn(console, 'error').mockImplementation();
  const reported = jest.fn();
  const stopListening = onUncaughtError(reported);
  let isBroken = true;
  const Broken = () => {
    if (isBroken) throw new Error('No such date');
    return <Text>mended</Text>;
  };
  const routes = { _layout: TabLayout, index: () => <Text>the app</Text>, services: Broken };
  renderRouter(routes, { initialUrl: '/services' });
  // The page still throws here, so the first retry has to end in the failure again; only the
  // second one finds it mended.
  fireEvent.press(screen.getByText('Try again'));
  expect(screen.queryByText('mended')).toBeNull();
  isBroken = false;
  fireEvent.press(screen.getByText('Try again'));
  expect(screen.getByText('mended')).toBeTruthy();
  await waitFor(() => expect(reported).toHaveBeenCalledWith(new Error('No such date'), false));
  stopListening();
});

test('a call goes on after the app was swiped away, and everything else ends with it', async () => {
  const isBusy = () => useAppStore.getState().callBusy;
  const { setUser } = useAppStore.getState();
  renderRouter({ _layout: RootLayout, index: () => null });
  await act(async () => setUser({ uid: 'ada', ovUserId: 'ada', apiSessionToken: 'session' }));
  await act(async () => callEngine.store.setState({ callState: 'connected' }));
  // The test never sets `callBusy` itself, so it shows whether the background work is still
  // following the call engine.
  expect(isBusy()).toBe(true);
  screen.unmount();
  // Lets the timer run that the layout sets when it unmounts.
  await pass(20);
  expect(isBusy()).toBe(true);
  callEngine.store.setState({ callState: 'idle' });
  await pass(20);
  // A new call after the work has stopped must leave `callBusy` alone.
  callEngine.store.setState({ callState: 'connected' });
  expect(isBusy()).toBe(false);
  // Puts the shared engine and store back to rest.
  callEngine.store.setState({ callState: 'idle' });
  setUser(null);
});
