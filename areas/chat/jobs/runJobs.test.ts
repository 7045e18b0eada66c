/*
 * Checks how `runJobs` starts, restarts and ends jobs, using a real chat store and fake jobs. Each
 * fake job writes its starts and ends to a shared log, whose order the tests compare after
 * changing the state.
 */
import { openChat } from '../openChat';
import { type ChatJob, runJobs } from './runJobs';

// With this factory the real jobs and their imports aren't loaded through this module.
jest.mock('./chatJobs', () => ({ chatJobs: [] }));

function setUp() {
  const chat = openChat({ me: 'ann', conversation: { ovUserId: 'bob' } });
  const log: string[] = [];
  // Kept for each run, so that a test can still ask an ended one.
  const current: (() => boolean)[] = [];
  const job = (name: string, inputs: ChatJob['inputs'], onStart?: () => void): ChatJob => ({
    inputs,
    start(_, isCurrent) {
      log.push(`${name} starts`);
      current.push(isCurrent);
      onStart?.();
      return () => log.push(`${name} ends`);
    },
  });
  return { chat, log, current, job };
}

test('a job runs while it may, anew for each change of its inputs, and ends with the chat', () => {
  const { chat, log, current, job } = setUp();
  const { setState } = chat.store;
  const stop = runJobs(chat, [job('sync', (_, now) => now.localLoaded && [now.keyResolveTick])]);
  setState({ plainText: 'a' });
  expect(log).toEqual([]);
  setState({ localLoaded: true });
  setState({ plainText: 'ab' });
  setState({ keyResolveTick: 1 });
  // Typing 'ab' yields a new array with an equal tick, so nothing restarts.
  expect(log).toEqual(['sync starts', 'sync ends', 'sync starts']);
  expect(current.map((isCurrent) => isCurrent())).toEqual([false, true]);
  stop();
  setState({ keyResolveTick: 2 });
  expect(log.at(-1)).toBe('sync ends');
  expect(current.some((isCurrent) => isCurrent())).toBe(false);
});

test('a job that changes its own inputs while it starts leaves one run, not two', () => {
  const { chat, log, job } = setUp();
  const raise = () => {
    // The second run raises nothing, or restarts would never end.
    if (chat.store.getState().keyResolveTick < 1) chat.store.setState({ keyResolveTick: 1 });
  };
  const stop = runJobs(chat, [job('key', (_, now) => [now.keyResolveTick], raise)]);
  // The second run starts inside the first one's `start`, whose end function exists only once it
  // returns.
  expect(log).toEqual(['key starts', 'key starts', 'key ends']);
  stop();
  expect(log.filter((line) => line === 'key ends')).toHaveLength(2);
});
