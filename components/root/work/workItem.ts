import type { RootSession, RootSnapshot } from '../rootSession';

type End = () => void;

/** One job of the app as a whole. */
export interface WorkItem {
  name: string;
  /** The job starts anew when one of these changes. None: it runs once. */
  inputs?: (now: RootSnapshot) => readonly unknown[];
  /** Returns what ends the run: timers and listeners go, late results are dropped. */
  start: (now: RootSnapshot, session: RootSession) => End | undefined;
}

interface Run {
  inputs: readonly unknown[];
  end: End | undefined;
}

const isSame = (before: readonly unknown[], now: readonly unknown[]) =>
  before.length === now.length && before.every((input, index) => Object.is(input, now[index]));

/** Keeps the jobs in step with the app: those whose inputs changed start anew, in their order. */
export function runWork(items: readonly WorkItem[], session: RootSession) {
  const runs = new Map<WorkItem, Run>();
  let closing: ReturnType<typeof setTimeout> | undefined;

  function stop() {
    for (const { end } of runs.values()) end?.();
    runs.clear();
  }

  return {
    update(now: RootSnapshot) {
      for (const item of items) {
        const inputs = item.inputs?.(now) ?? [];
        const before = runs.get(item);
        if (before && isSame(before.inputs, inputs)) continue;
        before?.end?.();
        // Known before it starts, so that a job which changes its own inputs runs again.
        const run: Run = { inputs, end: undefined };
        runs.set(item, run);
        run.end = item.start(now, session);
      }
    },
    /**
     * Call it when the app shows; what it returns, when it no longer does. The router sometimes takes
     * its root away only to build it anew: the work goes on through that.
     */
    hold() {
      clearTimeout(closing);
      return () => {
        closing = setTimeout(stop);
      };
    },
  };
}
