/*
 * Tests when an active status goes stale, how writes of the own status are queued, and how the
 * watch on another person reacts to rows, pushes and policies. The clock is fake and starts at the
 * same moment for each test, and the tests themselves set the app phase, finish writes and deliver
 * rows. The app store and the watches live on between tests, so what a test starts or sets there
 * it also ends or sets back.
 */
import { getPresence, setPresenceStatus } from '@/areas/account/profiles/presenceRecords';
import { setAppPhase } from '@/platform/app/appState.memory';
import { pushService } from '@/platform/notifications/push.memory';
import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';
import { findExistingPeople } from '../contacts/contactIdentity';
import { getRelationshipPolicy } from '../relationships/relationshipService';
import {
  type ContactPresence,
  currentContactPresence,
  normalizedContactPresence,
  watchContactPresence,
} from './contactPresence';
import { startOwnPresence } from './ownPresence';

jest.mock('@/platform/app/windowFocus', () => ({ onWindowFocusChange: () => () => {} }));
jest.mock('../relationships/relationshipService');
jest.mock('../contacts/contactIdentity');
// denormalizePresence stays real, so rows from the change feed are converted as in the app.
jest.mock('@/areas/account/profiles/presenceRecords', () => ({
  ...jest.requireActual('@/areas/account/profiles/presenceRecords'),
  getPresence: jest.fn(),
  setPresenceStatus: jest.fn(),
}));

const now = Date.parse('2027-01-01T10:00:00Z');
const secondsAgo = (seconds: number) => new Date(now - seconds * 1000).toISOString();

beforeEach(() => {
  jest.useFakeTimers({ now });
  jest.spyOn(console, 'info').mockImplementation();
});
afterEach(() => jest.useRealTimers());

// The limit includes its last moment: an age of 75,000 ms is still online, 76,000 ms is not.
// Without a time the age is NaN, which fails the comparison, so the call status becomes offline.
// "away" is not an active status and passes whatever its age.
test.each([
  [{ status: 'online', updated_at: secondsAgo(75) }, 'online'],
  [{ status: 'ONLINE', updated_at: secondsAgo(76) }, 'offline'],
  [{ status: 'in_video_call' }, 'offline'],
  [{ status: 'away' }, 'away'],
])('%j counts as %s', (presence, status) => {
  const person = { ovUserId: 'ann', uid: 'ann', ...presence } as ContactPresence;
  expect(normalizedContactPresence(person, now)?.status).toBe(status);
});

test('while one status is written, only the last of the next ones follows', async () => {
  // Resolves the write under way, so the test decides when it ends.
  let finishWrite = () => {};
  jest.mocked(setPresenceStatus).mockImplementation(
    () =>
      new Promise((resolve) => {
        finishWrite = () => resolve(null);
      }),
  );
  const written = () => jest.mocked(setPresenceStatus).mock.calls.map(([, status]) => status);
  const settle = () => jest.advanceTimersByTimeAsync(0);
  const finish = async () => {
    finishWrite();
    await settle();
  };

  const stop = startOwnPresence('me');
  await settle();
  // Asks for away, online and away again while the first "online" is still being written; only the
  // last of the three is left when it ends.
  for (const next of ['background', 'active', 'background'] as const) setAppPhase(next);
  await finish();
  // Ends the "away" write, which began only after the first one had finished.
  await finish();
  expect(written()).toEqual(['online', 'away']);

  // Two heartbeats pass in the background and write nothing.
  await jest.advanceTimersByTimeAsync(40_000);
  expect(written()).toHaveLength(2);
  useAppStore.getState().setCallBusy(true);
  // The change reaches the writer, which returns at once because of the call.
  setAppPhase('active');
  await settle();
  expect(written()).toHaveLength(2);
  useAppStore.getState().setCallBusy(false);
  // The end of the call publishes nothing by itself; the next heartbeat does.
  await jest.advanceTimersByTimeAsync(20_000);
  expect(written()).toEqual(['online', 'away', 'online']);
  stop();
});

test('all places that show a person share one watch, which the relationship can close', async () => {
  // Holds the handler that the watch registers, to deliver rows as the change feed would.
  let tellRow = (_change: { new: object }) => {};
  const channel = {
    on: (_type: string, _wish: object, handler: typeof tellRow) => {
      tellRow = handler;
      return channel;
    },
    subscribe: () => channel,
  };
  const open = jest.spyOn(supabase, 'channel').mockReturnValue(channel as never);
  const close = jest.spyOn(supabase, 'removeChannel').mockResolvedValue('ok');
  jest.mocked(getPresence).mockResolvedValue(null);
  jest.mocked(findExistingPeople).mockResolvedValue(new Map([['ann', {} as never]]));
  const allow = (allowed: boolean) =>
    jest
      .mocked(getRelationshipPolicy)
      .mockResolvedValue({ ok: true, allowed, reason: 'relationship_terminated' } as never);
  const row = { new: { user_id: 'ann', status: 'online', updated_at: secondsAgo(0) } };
  const status = () => currentContactPresence('ann')?.status;

  allow(true);
  const heard = jest.fn();
  // The same function twice still counts as two listeners, since each subscription wraps it in a
  // function of its own. That is why one change gives two calls below.
  const ends = [watchContactPresence('ann', heard), watchContactPresence('ann', heard)];
  await jest.advanceTimersByTimeAsync(0);
  expect(open).toHaveBeenCalledTimes(1);
  // With neither a gate nor a stored row the person counts as never seen.
  expect(status()).toBe('offline');
  heard.mockClear();
  tellRow(row);
  expect(status()).toBe('online');
  expect(heard).toHaveBeenCalledTimes(2);

  allow(false);
  // The type matches the relationship news, so the policy is loaded again now and not only at the
  // next 30-second reload.
  void pushService.deliver({ type: 'relationship_terminated' });
  await jest.advanceTimersByTimeAsync(0);
  expect(currentContactPresence('ann')).toMatchObject({ lifecycleStatus: 'terminated' });
  // While the gate is up, a row is counted but not shown.
  tellRow(row);
  expect(status()).toBe('offline');

  // One listener is left, so the channel stays open; the second end closes it and forgets the
  // watch.
  ends[0]?.();
  expect(close).not.toHaveBeenCalled();
  ends[1]?.();
  expect(close).toHaveBeenCalledTimes(1);
  expect(currentContactPresence('ann')).toBeNull();
});
