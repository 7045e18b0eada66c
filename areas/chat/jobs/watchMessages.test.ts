/*
 * Checks that a failed lookup of the row id delays the watching of a chat but doesn't prevent it,
 * and that closing the chat ends the retries. Before each test `rowIdOf` is set to reject once and
 * then to succeed.
 */
import { watchRows } from '@/server/watchRows';
import { rowIdOf } from '../keys/envelopes';
import { watchMessages } from './watchMessages';

jest.mock('@/server/watchRows');
jest.mock('../keys/envelopes');

const chat = { me: 'ann', conversationId: 'ann_bob', contactUid: 'bob', isGroup: false };

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  jest.spyOn(console, 'warn').mockImplementation();
  jest.mocked(rowIdOf).mockRejectedValueOnce(new Error('Timed out')).mockResolvedValue('row');
});

afterEach(() => jest.useRealTimers());

test('an open chat is followed though its conversation could not be found at first', async () => {
  const leave = jest.fn();
  jest.mocked(watchRows).mockReturnValue(leave);
  const stop = watchMessages(chat, { onChange: () => {} });
  await jest.advanceTimersByTimeAsync(10_000);
  expect(watchRows).toHaveBeenCalledTimes(1);
  stop();
  expect(leave).toHaveBeenCalledTimes(1);
});

test('a chat that has closed is not looked for again', async () => {
  const stop = watchMessages(chat, { onChange: () => {} });
  // Lets the first rejection be handled, so that `stop` meets a waiting timer, which it must
  // clear.
  await jest.advanceTimersByTimeAsync(10);
  stop();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(rowIdOf).toHaveBeenCalledTimes(1);
});
