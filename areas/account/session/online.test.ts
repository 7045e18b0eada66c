/*
 * Drives createOnline as a whole, with the server, the status request and the device key mocked,
 * and the network, app phase and clock under the tests' control. A test changes the mocked answers
 * or the signed-in user, starts a new `online`, lets the promises settle and reads its store, the
 * account or hasOnlineAccess. The app store and the agreement are prepared once for all tests; the
 * answers, the mocks and the sign-in are renewed before each one.
 */
import { setAppPhase } from '@/platform/app/appState.memory';
import { setOnline } from '@/platform/network/network.memory';
import { hasOnlineAccess } from '@/server/access';
import { reloadAppStore, useAppStore } from '@/store/appStore';
import { ORVANTA_EULA_STORAGE_KEY, recordEulaAcceptance } from '../agreement/eula';
import { enrollIamDevice, renewIamDevice } from './iamDevice';
import { createOnline, type Online } from './online';

const ann = '5f0c1c52-3a86-4a53-9d0e-0a1f8d3f6a01';
const bob = '5f0c1c52-3a86-4a53-9d0e-0a1f8d3f6a02';
const day = 24 * 60 * 60 * 1000;
/**
 * Negative days give a past date: inDays(-40) is 40 days ago.
 */
const inDays = (days: number) => new Date(Date.now() + days * day).toISOString();

/** The server's answers, changed by the tests. */
const mockServer = {
  /** How far its clock is ahead of this phone's. */
  lead: 0,
  status: 200,
  reply: {} as Record<string, unknown>,
  owner: async (_token: string): Promise<{ data: unknown; error: unknown }> => ({
    data: ann,
    error: null,
  }),
  profiles: [
    {
      ov_user_id: ann,
      display_name: 'Ann',
      photo_url: 'http://any/storage/v1/object/public/avatars/ann.png',
    },
  ] as object[] | null,
};
/**
 * A shallow copy, taken before any test runs, from which the answers are restored. `reply` gets a
 * new object before each test, so changing a field inside it doesn't leak.
 */
const working = { ...mockServer };
let mockIsProduction = false;

// The getter reads the variable at each access, so a test can switch to production after the
// modules were loaded. Jest moves these calls above the imports and lets their factories use outer
// variables only if the names start with "mock".
jest.mock('@/config/environment', () =>
  Object.defineProperty(
    { ...jest.requireActual('@/config/environment') },
    'IS_ORVANTA_PRODUCTION',
    { get: () => mockIsProduction },
  ),
);

jest.mock('@/server/client', () => ({
  supabase: {
    rpc: (name: string, { p_session_token }: { p_session_token: string }) => {
      // Any other call is answered with the profiles, where null stands for a failed read. The
      // owner's query returns an object instead of a promise, because its caller chains an abort
      // signal.
      if (name !== 'orvanta_session_user_id') {
        const { profiles } = mockServer;
        return Promise.resolve({ data: profiles, error: profiles ? null : new Error('Down') });
      }
      return { abortSignal: () => mockServer.owner(p_session_token) };
    },
  },
}));

jest.mock('./iamDevice', () => ({ renewIamDevice: jest.fn(), enrollIamDevice: jest.fn() }));

const renew = jest.mocked(renewIamDevice);
const fetchStatus = jest.fn(async () => {
  const { reply, status, lead } = mockServer;
  // Only the Date header is shifted by `lead`; the phone's own clock stays as it is.
  const date = new Date(Date.now() + lead).toISOString();
  return Response.json(reply, { status, headers: { date } });
});

const user = () => useAppStore.getState().user;
const signIn = (fields: object = {}) =>
  useAppStore.getState().setUser({
    uid: ann,
    ovUserId: ann,
    apiSessionToken: 'first',
    apiSessionExpiresAt: inDays(30),
    ...fields,
  });

let online: Online;
let stop = () => {};

const start = async () => {
  // Ends the previous `online`, so that two never write to the same app store. At first `stop`
  // does nothing.
  stop();
  online = createOnline();
  stop = online.start();
  await settle();
};
/**
 * Advancing by 0 ms runs what is due and lets waiting promises continue. Without it the checks
 * would see the state before the answers arrived.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const state = () => online.store.getState();

beforeAll(async () => {
  await reloadAppStore();
  await recordEulaAcceptance();
});
beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  globalThis.fetch = fetchStatus as unknown as typeof fetch;
  fetchStatus.mockClear();
  // The order matters: `working` puts everything back first, then the new reply replaces the
  // restored one.
  Object.assign(mockServer, working, { reply: { ok: true, expiresAt: inDays(20) } });
  // By default the device key has nothing to renew, so the tests above the last group show what
  // happens without its help.
  renew.mockReset().mockResolvedValue(null);
  jest.mocked(enrollIamDevice).mockReset().mockResolvedValue();
  signIn();
});
afterEach(async () => {
  mockIsProduction = false;
  stop();
  // Requests that are gathered for a moment would keep those of the next test waiting.
  await jest.advanceTimersByTimeAsync(1);
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('a session that counts is admitted, and the account learns what the server knows', async () => {
  // The outdated name and the earlier revocation must be overwritten, while `theme` shows that the
  // other fields of the account survive.
  signIn({ localAccessRevoked: true, name: 'Old name', theme: 'kept' });
  await start();
  expect(hasOnlineAccess()).toBe(true);
  expect(user()).toMatchObject({
    name: 'Ann',
    avatar: expect.stringContaining('/avatars/ann.png'),
    theme: 'kept',
    status: 'online',
    localAccessRevoked: false,
    apiSessionExpiresAt: mockServer.reply.expiresAt,
  });
});

test('a phone whose date is wrong keeps its session', async () => {
  // By the phone's clock the session ended 40 days ago. The server's clock is 60 days behind the
  // phone's, so 20 days are left and nothing may be revalidated.
  Object.assign(mockServer, { lead: -60 * day, reply: { ok: true, expiresAt: inDays(-40) } });
  await start();
  expect(hasOnlineAccess()).toBe(true);
  expect(state().revalidationTick).toBe(0);
});

const refusal = (code: string) => ({ status: 401, reply: { ok: false, code } });
const owner = (data: unknown, error: unknown = null) => ({ owner: async () => ({ data, error }) });

// "recovery" marks answers that asking again can't change; "retry" marks those that may be
// temporary. An answer that names another account counts as the latter.
test.each([
  ['an expired session', refusal('AST_EXPIRED'), 'recovery'],
  ['a session that the server doesn’t know', refusal(''), 'recovery'],
  ['a session of nobody', owner(''), 'recovery'],
  ['a session of another account', owner(bob), 'retry'],
  ['a backend that fails', owner(null, new Error('Down')), 'retry'],
  ['a service that fails', { status: 503, reply: {} }, 'retry'],
  ['a missing profile', { profiles: [] }, 'retry'],
  ['a profile that can’t be read', { profiles: null }, 'retry'],
])('%s is not admitted', async (_name, answers, next) => {
  Object.assign(mockServer, answers);
  await start();
  expect(state()).toMatchObject({
    verifiedSession: null,
    validationFailed: true,
    recoveryRequired: next === 'recovery',
  });
  // Only a revoked device may close the account on the phone; losing online access alone must not.
  expect(user()?.localAccessRevoked).toBeFalsy();
});

test('a revoked device closes the account', async () => {
  Object.assign(mockServer, refusal('DEVICE_REVOKED'));
  await start();
  expect(state()).toMatchObject({ validationFailed: true, recoveryRequired: true });
  expect(user()?.localAccessRevoked).toBe(true);
});

test('an account without a session can only be recovered', async () => {
  signIn({ apiSessionToken: '' });
  await start();
  expect(state()).toMatchObject({ validationFailed: true, recoveryRequired: true });
});

test('in production the expiry from the sign-in ends the session', async () => {
  mockIsProduction = true;
  await start();
  expect(hasOnlineAccess()).toBe(true);
  expect(fetchStatus).not.toHaveBeenCalled();
  // Timers can't wait for 30 days, so it checks once in between.
  await jest.advanceTimersByTimeAsync(25 * day);
  // A timer holds at most 2^31 - 1 ms, about 24.8 days. So by day 25 one check has run and found
  // the session valid; with 5 more days the 30 days from the sign-in are over.
  expect(state()).toMatchObject({ revalidationTick: 1, recoveryRequired: false });
  await jest.advanceTimersByTimeAsync(5 * day);
  expect(state()).toMatchObject({ verifiedSession: null, recoveryRequired: true });
});

test('a server that doesn’t answer is asked again soon, but only while the app is in front', async () => {
  // This promise never settles, so only the validation's own deadline can end the wait.
  mockServer.owner = () => new Promise(() => {});
  await start();
  await jest.advanceTimersByTimeAsync(12_000);
  expect(state()).toMatchObject({ validationFailed: true, recoveryRequired: false });

  setAppPhase('background');
  await jest.advanceTimersByTimeAsync(60_000);
  // A minute in the background caused no further attempt. Coming to the front does so at once,
  // without another wait.
  expect(state().revalidationTick).toBe(0);
  mockServer.owner = working.owner;
  setAppPhase('active');
  await settle();
  expect(hasOnlineAccess()).toBe(true);
});

test('access comes and goes with the network, and waits for the agreement', async () => {
  await ORVANTA_EULA_STORAGE_KEY.remove();
  await start();
  expect([state().agreementAccepted, hasOnlineAccess()]).toEqual([false, false]);
  await recordEulaAcceptance();
  // Recording the agreement doesn't reach `online` by itself, since it reads it again only on a
  // retry; it has to be told.
  online.note({ agreementAccepted: true });
  await settle();
  expect(hasOnlineAccess()).toBe(true);
  setOnline(false);
  // Access ends in the same moment as the network, with no settling in between. Getting it back
  // takes a new validation, which has to be awaited.
  expect(hasOnlineAccess()).toBe(false);
  setOnline(true);
  await settle();
  expect(hasOnlineAccess()).toBe(true);
});

test('in recovery nothing works online, until a new sign-in', async () => {
  await start();
  useAppStore.getState().requestOnlineRecovery(true);
  // The request passes through the store to the recovery job without any waiting. Recovery ends
  // below because "second" differs from the token that it began with.
  expect([state().recoveryMode, hasOnlineAccess()]).toEqual([true, false]);
  signIn({ apiSessionToken: 'second' });
  await settle();
  expect([state().recoveryMode, hasOnlineAccess()]).toEqual([false, true]);
});

test('an answer about an earlier account changes nothing', async () => {
  // Ann's answer arrives after a second, when Bob is already signed in, and Bob's never does. So a
  // verified session could only come from the late answer.
  mockServer.owner = (token) =>
    token === 'first'
      ? new Promise((resolve) => setTimeout(resolve, 1000, { data: ann, error: null }))
      : new Promise(() => {});
  await start();
  signIn({ uid: bob, ovUserId: bob, apiSessionToken: 'of Bob' });
  await jest.advanceTimersByTimeAsync(1000);
  expect(state().verifiedSession).toBeNull();
  expect(user()).toMatchObject({ ovUserId: bob, apiSessionToken: 'of Bob' });
});

describe('with a key of the device', () => {
  const renewed = { ast: 'second', expiresAt: inDays(30) };

  test('an expired session is renewed and the new one validated', async () => {
    Object.assign(mockServer, refusal('AST_EXPIRED'));
    // Other reasons may be tried first and get null. The server starts to accept only once the
    // expired session is renewed, so admission proves that the new token was validated again.
    renew.mockImplementation(async (_owner, _token, reason) => {
      if (reason !== 'expired') return null;
      Object.assign(mockServer, { status: 200, reply: { ok: true, expiresAt: inDays(30) } });
      return renewed;
    });
    await start();
    expect(state().verifiedSession).toEqual({ userId: ann, token: 'second' });
    expect(hasOnlineAccess()).toBe(true);
  });

  test('an expired session whose renewal fails needs recovery', async () => {
    Object.assign(mockServer, refusal('AST_REVOKED'));
    renew.mockImplementation(async (_owner, _token, reason) => {
      if (reason === 'revoked') throw new Error('Refused');
      return null;
    });
    await start();
    expect(state()).toMatchObject({ validationFailed: true, recoveryRequired: true });
  });

  test('a session in use is renewed without a moment of lost access', async () => {
    await start();
    const lapses: boolean[] = [];
    // Looks at access on every change of the store, so even a gap between storing the new token
    // and admitting it would be recorded.
    const stopWatching = useAppStore.subscribe(() => lapses.push(!hasOnlineAccess()));
    mockServer.reply.renewalDue = true;
    renew.mockResolvedValue(renewed);
    await jest.advanceTimersByTimeAsync(60_000);
    expect(user()?.apiSessionToken).toBe('second');
    expect(state().verifiedSession).toEqual({ userId: ann, token: 'second' });
    expect(lapses).not.toContain(true);
    stopWatching();
  });

  test('a session that ends while in use is validated at once', async () => {
    await start();
    Object.assign(mockServer, refusal('AST_REVOKED'));
    // Coming to the front checks the session right away, so the test needn't wait for the regular
    // check.
    setAppPhase('active');
    await settle();
    expect(state()).toMatchObject({ verifiedSession: null, recoveryRequired: true });
  });
});
