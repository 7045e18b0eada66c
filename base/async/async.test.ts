/*
 * Checks the helpers that decide when asynchronous work begins, is shared, is repeated or is given
 * up. The tests steer the order of events with promises that they settle themselves, with single
 * awaited ticks or with fake timers, and then look at what ran and in which order. The last test
 * also listens for uncaught errors, because a failing job is reported there and not thrown at its
 * caller.
 */
import { onUncaughtError } from '@/platform/app/uncaughtErrors';
import {
  jobRuns,
  keyedQueue,
  latestOnly,
  persistent,
  repeatable,
  singleFlight,
  withDeadline,
  withSignal,
} from './';

/**
 * A promise that the test settles from outside. The executor runs at once, so both placeholders
 * have been replaced before they are returned.
 */
function deferred<Value>() {
  let resolve: (value: Value) => void = () => {};
  let reject: (error: Error) => void = () => {};
  const promise = new Promise<Value>((onResolve, onReject) => {
    resolve = onResolve;
    reject = onReject;
  });
  return { promise, resolve, reject };
}

describe('withDeadline', () => {
  test('passes on a result that comes in time', async () => {
    await expect(withDeadline(Promise.resolve('here'), 1000, 'Too slow')).resolves.toBe('here');
  });

  test('rejects with the message when the time is over', async () => {
    await expect(withDeadline(new Promise(() => {}), 5, 'Too slow')).rejects.toThrow('Too slow');
  });
});

test('withSignal begins nothing that was cancelled before', async () => {
  const task = jest.fn(async () => {});
  // An aborted signal doesn't raise its event again, so the task would never hear of it. Hence the
  // check before the start.
  await expect(withSignal(task, 1000, 'Too slow', AbortSignal.abort())).rejects.toThrow();
  expect(task).not.toHaveBeenCalled();
});

test('singleFlight shares one run among simultaneous calls, and then runs again', async () => {
  const results = ['first', 'second'];
  const task = jest.fn(async () => results.shift());
  const load = singleFlight(task);

  expect(await Promise.all([load(), load()])).toEqual(['first', 'first']);
  expect(await load()).toBe('second');
  expect(task).toHaveBeenCalledTimes(2);
});

test('keyedQueue keeps the order within a key, even after a failure', async () => {
  const enqueue = keyedQueue();
  const slow = deferred<void>();
  const finished: string[] = [];

  const first = enqueue('chat', () => slow.promise);
  const second = enqueue('chat', async () => finished.push('second'));
  // Finishes while `slow` still blocks the queue of `chat`, so keys don't wait for each other.
  await enqueue('other chat', async () => finished.push('other chat'));
  expect(finished).toEqual(['other chat']);

  slow.reject(new Error('No space left'));
  await expect(first).rejects.toThrow('No space left');
  await second;
  expect(finished).toEqual(['other chat', 'second']);
});

test('latestOnly lets only the newest request count', () => {
  const begin = latestOnly();
  const isFirstCurrent = begin();
  expect(isFirstCurrent()).toBe(true);

  const isSecondCurrent = begin();
  expect(isFirstCurrent()).toBe(false);
  expect(isSecondCurrent()).toBe(true);
});

test('whoever asks for a repeatable task while it runs waits until it has run once more', async () => {
  let runs = 0;
  const run = repeatable(async () => {
    await Promise.resolve();
    runs += 1;
  });
  const first = run();
  // Gives the first run time to begin. Later calls can't join a run that has begun, so they share
  // a second one: the first caller sees 1, the other two see 2.
  await Promise.resolve();
  const asked = [first, run(), run()];
  expect(await Promise.all(asked.map((one) => one.then(() => runs)))).toEqual([1, 2, 2]);
});

test('persistent tries again soon after a new call, however many calls have failed before', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  const task = jest.fn().mockRejectedValue(new Error('No connection'));
  const { run, stop } = persistent(task, 'It failed');
  // Each call sets the count of retries back and clears the timer of the call before. After five
  // failures a single retry is due in 1000 milliseconds, and it is the sixth run. When that fails
  // too, the next pause is 3000, so one more second brings nothing.
  for (let calls = 0; calls < 5; calls++) await run();
  await jest.advanceTimersByTimeAsync(1000);
  expect(task).toHaveBeenCalledTimes(6);
  // Its own retries come less and less often.
  await jest.advanceTimersByTimeAsync(1000);
  expect(task).toHaveBeenCalledTimes(6);

  task.mockResolvedValue(undefined);
  // The seventh run clears the retry that was still due and succeeds, so a whole minute adds no
  // eighth.
  await run();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(task).toHaveBeenCalledTimes(7);
  stop();
  jest.useRealTimers();
});

test('a job that fails is reported, and the others run', () => {
  const reported: unknown[] = [];
  const stopListening = onUncaughtError((error) => reported.push(error));
  const steps: string[] = [];
  const runs = jobRuns(['first', 'broken', 'last'], {
    inputsOf: () => [],
    start(job) {
      // This run has no end to call, so stopping reports only the ends of the other two.
      if (job === 'broken') throw new Error(job);
      steps.push(job);
      return () => {
        steps.push(`${job} ends`);
        throw new Error(`${job} ends`);
      };
    },
  });
  runs.update();
  runs.stop();
  stopListening();
  expect(steps).toEqual(['first', 'last', 'first ends', 'last ends']);
  expect(reported).toEqual([Error('broken'), Error('first ends'), Error('last ends')]);
});
