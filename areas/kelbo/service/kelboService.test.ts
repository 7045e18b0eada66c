/*
 * Checks how Kelbo requests turn replies into messages, when they carry a session, and how long a
 * request id lasts. `reply` puts a fake in place of `fetch` and records the headers sent, so no
 * server is needed. The signed-in person lives in the shared app store, so each test that sends
 * requests sets it first.
 */
import { publicBusinesses } from '@/contract/kelbo/businesses';
import { enquirySent } from '@/contract/kelbo/enquiries';
import { createRequestKey } from '@/server/sendOnce';
import { useAppStore } from '@/store/appStore';
import { actInKelboCapacity, asOneself, KelboCapacityDenied, kelboRequest } from './kelboService';

const ann = { uid: 'ann', ovUserId: 'ann', apiSessionToken: 'token' };
const unavailable = 'Kelbo service is temporarily unavailable. Retry.';
/**
 * The code that sets a refused capacity apart from any other 403.
 */
const denied = { code: 'acting-capacity-forbidden' };

let sent: Headers[];

/**
 * Starts a new record of requests. A string goes out as it is, so that a reply can also be
 * something other than JSON.
 */
function reply(status: number, body: unknown) {
  sent = [];
  globalThis.fetch = async (_url, options) => {
    sent.push(new Headers(options?.headers));
    return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status });
  };
}

/**
 * An action that needs a session, unlike the directory.
 */
const ask = () => actInKelboCapacity(asOneself, enquirySent);

// Words from the server show for 422 and for a refused capacity, but "disk full" from a 503 gives
// way to a general message.
test.each([
  [200, { ok: false, error: 'Not today.' }, 'Not today.'],
  // The page of a network that wants people to sign in.
  [200, 'no JSON', 'Kelbo could not connect. Check your internet connection and retry.'],
  [422, { error: 'Too long.' }, 'Too long.'],
  [503, { error: 'disk full' }, unavailable],
  [401, { error: 'who?' }, 'Your Orvanta session has expired. Sign in to Orvanta OS.'],
  [403, { error: 'no', code: 'other' }, 'This action needs additional business permission.'],
  [403, { error: 'Not for them.', ...denied }, 'Not for them.'],
])('status %d with %j says "%s"', async (status, body, message) => {
  useAppStore.getState().setUser(ann);
  reply(status, body);
  await expect(ask()).rejects.toThrow(message);
});

test('a refused capacity is told apart, also without words', async () => {
  useAppStore.getState().setUser(ann);
  reply(403, denied);
  // Caught as a value, so that both class and message can be looked at.
  const error = await ask().catch((reason) => reason);
  expect(error).toBeInstanceOf(KelboCapacityDenied);
  expect(error.message).toBe('');
});

test('the directory is open to everybody, and never learns who asks', async () => {
  const directory = { businesses: [], count: 0, next: null };
  reply(200, { ok: true, data: directory });
  useAppStore.getState().setUser(ann);
  expect(await kelboRequest(publicBusinesses, {})).toEqual(directory);
  // Ann is signed in here, and still no session goes along.
  expect(sent[0]?.has('authorization')).toBe(false);

  useAppStore.getState().setUser(null);
  await kelboRequest(publicBusinesses, {});
  await expect(ask()).rejects.toThrow('Please sign in to Orvanta OS');
  // The two directory requests. The refused action stopped before `fetch`, or there would be
  // three.
  expect(sent).toHaveLength(2);
});

test('only the same content has the same request id, until it has arrived', () => {
  const key = createRequestKey();
  const first = key.of('business', { subject: 'Gowns' });
  expect(key.of('business', { subject: 'Gowns' })).toBe(first);
  const changed = key.of('business', { subject: 'Gown' });
  expect(changed).not.toBe(first);
  // After this even unchanged content counts as a new request.
  key.forget();
  expect(key.of('business', { subject: 'Gown' })).not.toBe(changed);
});
