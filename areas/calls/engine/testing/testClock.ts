/*
 * Gives tests a clock whose time moves only in `pass`, which runs the due tasks one by one and
 * lets promises continue after each.
 */
import type { Clock } from '../callEngine.types';

interface Task {
  at: number;
  run: () => void;
}

/** Lets all pending promises continue. */
const settled = () => new Promise((resolve) => setImmediate(resolve));

/**
 * Each clock starts a day after the one before, so call ids made from the time differ between
 * tests.
 */
let days = 0;

/** A clock that only moves when the test says so. */
export function createTestClock() {
  let now = Date.UTC(2027, 0, (days += 1));
  const tasks = new Set<Task>();

  const after: Clock['after'] = (milliseconds, run) => {
    const task = { at: now + milliseconds, run };
    tasks.add(task);
    return () => tasks.delete(task);
  };
  const every: Clock['every'] = (milliseconds, run) => {
    let end = after(milliseconds, repeat);
    function repeat() {
      // Planned before `run`, so that `run` itself can stop the repetition.
      end = after(milliseconds, repeat);
      run();
    }
    return () => end();
  };

  async function pass(milliseconds: number): Promise<void> {
    const end = now + milliseconds;
    await settled();
    for (;;) {
      // Searched again after each task, since that may have added or removed others. Tasks due at
      // the same time run in the order they were added.
      const due = [...tasks].filter(({ at }) => at <= end).sort((a, b) => a.at - b.at);
      const [next] = due;
      if (!next) break;
      tasks.delete(next);
      now = next.at;
      next.run();
      await settled();
    }
    now = end;
  }

  return { now: () => now, after, every, pass };
}

export type TestClock = ReturnType<typeof createTestClock>;
