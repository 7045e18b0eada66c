/*
 * Runs the route work against a small imitation of the app, whose path changes when the guard
 * calls the router. The cases store a last route or a card, open the app in some state, let the
 * pending reads finish and then look at the path.
 */
import { type AppNow, runWork } from '@/areas/account/work/workItem';
import { inbox } from '@/navigation/inbox';
import { lastRouteKey } from '@/navigation/storedKeys';
import { keyValue } from '@/platform/storage/keyValue';
import { createRouteWork, inboxClearing } from './routeWork';

/**
 * Jest lifts jest.mock above the declarations and lets its factory use outside variables only if
 * their names begin with "mock". The arrow function reads this one when replace is called, by
 * which time it exists.
 */
const mockReplace = jest.fn();
jest.mock('expo-router', () => ({ router: { replace: (href: unknown) => mockReplace(href) } }));

const userId = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
const cardId = '7d9f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a22';

/** An app at a path, which goes where the guard sends it. */
function openApp(start: Partial<AppNow>) {
  // All three must come from one call, as they share the landing.
  const { lastRouteMemory, routeGuard, cardResumeClearing } = createRouteWork();
  const work = runWork([lastRouteMemory, routeGuard, cardResumeClearing]);
  let now = {
    agreementAccepted: true,
    hydrated: true,
    navigationReady: true,
    accountOpenable: true,
    admitted: false,
    recoveryMode: false,
    userId,
    ...start,
  } as AppNow;
  const change = (patch: Partial<AppNow>) => {
    now = { ...now, ...patch };
    work.update(now);
  };
  // A redirect goes through update again, so the guard also sees the path it has chosen itself.
  // The href is either a string or, for a card, an object with a pathname.
  mockReplace.mockImplementation((href) => change({ path: href.pathname ?? href }));
  change({});
  return { change, path: () => now.path };
}

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

// Storage outlasts a test, and a route or card left there would redirect the next one.
beforeEach(async () => {
  await lastRouteKey.remove();
  await keyValue.remove(`bcg:resume:${userId}`);
});

// Each row has a name, the starting state, the stored last route and the expected path. In the
// last one the guard first goes from '/auth' to Home, and only then does the landing open
// '/(tabs)/comms'.
test.each<[string, Partial<AppNow>, string, string]>([
  ['Home gives way to the last place', { path: '/(tabs)' }, '/(tabs)/comms', '/(tabs)/comms'],
  ['a link stays', { path: '/(tabs)/services' }, '/(tabs)/comms', '/(tabs)/services'],
  ['the wallet needs a session', { path: '/(tabs)' }, '/cofra/funding', '/(tabs)'],
  [
    'the wallet opens with one',
    { path: '/(tabs)', admitted: true },
    '/cofra/funding',
    '/cofra/funding',
  ],
  ['without an account', { path: '/(tabs)', accountOpenable: false }, '/(tabs)/comms', '/auth'],
  ['in recovery mode', { path: '/bcg', recoveryMode: true }, '/(tabs)/comms', '/auth'],
  ['after the sign-in', { path: '/auth' }, '/(tabs)/comms', '/(tabs)/comms'],
])('%s', async (_, start, lastRoute, expected) => {
  await lastRouteKey.set(lastRoute);
  const app = openApp(start);
  await settled();
  expect(app.path()).toBe(expected);
});

test('whoever moves on while the last place is being read stays there, and comes back to it', async () => {
  await lastRouteKey.set('/(tabs)/comms');
  const app = openApp({ path: '/(tabs)' });
  // Comes before the stored route has been read, so the landing finds the path changed and does
  // not redirect.
  app.change({ path: '/(tabs)/settings' });
  await settled();
  expect(app.path()).toBe('/(tabs)/settings');
  // The memory item skipped that move because the landing was not done; the route was stored when
  // the landing ended.
  expect(await lastRouteKey.get()).toBe('/(tabs)/settings');
});

test('a card being edited opens again after a restart, until one leaves it', async () => {
  const intent = { owner: userId, cardId, side: 'front', at: Date.now() };
  await keyValue.set(`bcg:resume:${userId}`, JSON.stringify(intent));
  const app = openApp({ path: '/(tabs)' });
  await settled();
  expect(app.path()).toBe('/bcg');
  app.change({ path: '/(tabs)' });
  await settled();
  expect(await keyValue.get(`bcg:resume:${userId}`)).toBeNull();
});

test('what was begun for one person does not reach the next', () => {
  const work = runWork([inboxClearing]);
  inbox.leave({ pendingCallId: 'rang before the account was read' });
  // The arrival of the first person clears nothing, so a call left earlier is still there.
  work.update({ userId } as AppNow);
  inbox.leave({ pendingOpenCofra: true });
  expect(inbox.look('pendingCallId')).toBeTruthy();
  // An empty id turns the inputs to false, which ends the work and so runs inbox.clear.
  work.update({ userId: '' } as AppNow);
  expect([inbox.look('pendingCallId'), inbox.look('pendingOpenCofra')]).toEqual([null, null]);
});
