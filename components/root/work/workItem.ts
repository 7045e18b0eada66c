import { jobRuns } from '@/lib/async';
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

/** Keeps the jobs in step with the app: those whose inputs changed start anew, in their order. */
export function runWork(items: readonly WorkItem[], session: RootSession) {
  let latest: RootSnapshot;
  let closing: ReturnType<typeof setTimeout> | undefined;
  const runs = jobRuns(items, {
    inputsOf: (item) => item.inputs?.(latest) ?? [],
    start: (item) => item.start(latest, session),
  });

  return {
    update(now: RootSnapshot) {
      latest = now;
      runs.update();
    },
    /**
     * Call it when the app shows; what it returns, when it no longer does. The router sometimes takes
     * its root away only to build it anew: the work goes on through that.
     */
    hold() {
      clearTimeout(closing);
      return () => {
        closing = setTimeout(runs.stop);
      };
    },
  };
}
