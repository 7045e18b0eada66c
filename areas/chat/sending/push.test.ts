/*
 * Runs the push retries on fake timers against a mocked fetch, so the waits pass at once and each
 * attempt counts as one call.
 */
import { pushWithRetries } from './push';

const push = {
  conversationId: 'ann_bob',
  contactUid: 'bob',
  messageId: 'm1',
  messageType: 'rich_text',
  timestamp: 1,
  encryptedPreview: 'OV2.a.b' as const,
  keyVersion: 2,
};

const answer = (status: number, body: string) => new Response(body, { status });
let post: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  post = jest.spyOn(globalThis, 'fetch');
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('a push is tried until it is taken, and says nothing in the clear', async () => {
  // A 200 whose body says ok false counts as a failure, like a rejected fetch.
  post
    .mockResolvedValueOnce(answer(200, '{"ok":false}'))
    .mockRejectedValueOnce(new TypeError('fetch failed'))
    .mockResolvedValue(answer(200, '{"ok":true}'));
  const announcing = pushWithRetries(push);
  // The first attempt doesn't wait, the second comes at 1500 ms, and the third 5000 ms after that.
  await jest.advanceTimersByTimeAsync(1500);
  expect(post).toHaveBeenCalledTimes(2);
  await jest.advanceTimersByTimeAsync(5000);
  await announcing;
  expect(post).toHaveBeenCalledTimes(3);
  const [address, { body }] = post.mock.lastCall;
  expect(address).toMatch(/\/push\/message$/);
  expect(JSON.parse(body)).toMatchObject({ preview: 'New message', body: 'New message' });
});

test('after four failures it gives up, with one warning', async () => {
  // Builds a new Response per call, as a body can be read only once.
  post.mockImplementation(async () => answer(500, '{}'));
  const announcing = pushWithRetries({ ...push, contactUid: '' });
  // The waits total 0 + 1500 + 5000 + 15,000 = 21,500 ms, well within this minute.
  await jest.advanceTimersByTimeAsync(60_000);
  await announcing;
  expect(post).toHaveBeenCalledTimes(4);
  expect(console.warn).toHaveBeenLastCalledWith(expect.stringContaining('exhausted'), 'm1');
});
