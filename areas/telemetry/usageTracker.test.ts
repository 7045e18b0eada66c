import { setAppPhase } from '@/platform/app/appState.memory';
import { connection } from '@/platform/network/connection';
import { useAppStore } from '@/store/appStore';
import { createUsageTracker } from './usageTracker';

const user = { uid: 'ada', ovUserId: 'ada', apiSessionToken: 'session' };

/** Requests to the server, as "path id more". */
let told: string[];
let failing: string[];
/**
 * Counts only successful openings, so the first session that opens is s1 even after failures.
 */
let opened: number;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  told = [];
  failing = [];
  opened = 0;
  useAppStore.getState().setUser(user);
  globalThis.fetch = async (url, options) => {
    const path = String(url).split('/usage/')[1] ?? '';
    const { usageSessionId = '', area = '', reason = '' } = JSON.parse(String(options?.body));
    // Noted before the failure is decided, so failed attempts appear in told as well.
    told.push([path, usageSessionId, area, reason].filter(Boolean).join(' '));
    if (failing.includes(path)) return new Response('{}', { status: 503 });
    const reply = path === 'open' ? { usageSession: { id: `s${++opened}` } } : {};
    return new Response(JSON.stringify(reply));
  };
});

afterEach(() => jest.useRealTimers());

/**
 * Moves the clock and lets waiting promises run; with no time given it only lets replies arrive.
 */
const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

test('a session is open while the app is in front, and knows where the person is', async () => {
  const usage = createUsageTracker();
  const end = usage.start();
  // The first area is entered before the session has opened.
  void usage.enter('/(tabs)');
  // One minute brings exactly one heartbeat, and the area waits until s1 is known.
  await pass(60_000);
  expect(told).toEqual(['open', 'area s1 Home', 'heartbeat s1']);
  void usage.enter('/(tabs)/comms');
  // Both paths belong to Messages, so only one area request is expected.
  void usage.enter('/(tabs)/messages');
  await pass(2500);
  // The 2500 milliseconds since the change of area count as 2 whole seconds.
  expect(usage.describe()).toEqual({
    usageSessionId: 's1',
    area: 'Messages',
    precedingDurationSeconds: 2,
  });
  setAppPhase('background');
  // Two minutes in the background must bring no heartbeat, as s1 is closed by then.
  await pass(120_000);
  setAppPhase('active');
  await pass();
  end();
  // After the end no heartbeat may follow.
  await pass(60_000);
  expect(told.slice(3)).toEqual([
    'area s1 Messages',
    'close s1 background',
    'open',
    'close s2 unmount',
  ]);
});

test('a session that opens too late is closed at once', async () => {
  const usage = createUsageTracker();
  const end = usage.start();
  // The app leaves the front before the reply to open arrives, so the id comes when no session is
  // wanted any more.
  setAppPhase('background');
  await pass();
  expect(told).toEqual(['open', 'close s1 background']);
  // beforeEach doesn't reset the phase, so it is put back for the tests that follow.
  setAppPhase('active');
  end();
});

test('a service that fails is asked again at the next occasion', async () => {
  const usage = createUsageTracker();
  failing = ['open', 'area'];
  const end = usage.start();
  await usage.enter('/cofra/funding');
  // Opening works from here on, so entering the same path again opens the session that failed
  // before.
  failing = ['area', 'heartbeat'];
  await usage.enter('/cofra/funding');
  await pass(60_000);
  expect(told).toEqual(['open', 'open', 'area s1 CF', 'heartbeat s1']);
  expect(console.warn).toHaveBeenLastCalledWith(
    '[UsageTelemetry] heartbeat failed',
    expect.objectContaining({ status: 503 }),
  );
  // Signed out, the tracker has no token to close with, so the count of requests stays at four.
  useAppStore.getState().setUser(null);
  end();
  await pass();
  expect(told).toHaveLength(4);
});

test('only a cellular connection has a carrier and a generation', async () => {
  const bodies: unknown[] = [];
  globalThis.fetch = async (_url, options) => {
    bodies.push(JSON.parse(String(options?.body)));
    return new Response('{}');
  };
  const { openUsageSession } = jest.requireActual('./usageRequests');
  jest.spyOn(connection, 'readCarrier').mockRejectedValue(new Error('No permission'));
  jest.spyOn(connection, 'readGeneration').mockResolvedValue('CELLULAR_4G');
  // The connection is wifi here, so the generation prepared above must not show up in the body.
  await openUsageSession();
  jest.spyOn(connection, 'readType').mockResolvedValue('cellular');
  await openUsageSession();
  const network = { carrier: null, isp: null, locationSource: 'network' };
  expect(bodies).toEqual([
    { ...network, connectionType: 'wifi', networkType: null },
    { ...network, connectionType: 'cellular', networkType: '4G' },
  ]);
});
