import { jobRuns } from '@/base/async';
import type { RootSession, RootSnapshot } from '../rootSession';

type End = () => void;

/** One thing that the app does by itself. */
export interface WorkItem {
  /**
   * The work restarts when one of these values changes. Without it, it runs once; `false` stops it.
   */
  inputs?: (now: RootSnapshot) => readonly unknown[] | false;
  /**
   * Check `isCurrent` after each await. Returns the function that releases timers and listeners.
   */
  start: (now: RootSnapshot, session: RootSession, isCurrent: () => boolean) => End | void;
}

/** For work that runs while a person is signed in with a valid session. */
export const perPerson = (now: RootSnapshot) => now.admitted && [now.userId];

/** The same, but restarts with each new session. */
export const perSession = (now: RootSnapshot) => now.admitted && [now.userId, now.token];

/** Restarts work whose inputs have changed, in the listed order. */
export function runWork(items: readonly WorkItem[], session: RootSession) {
  let latest: RootSnapshot;
  let closing: ReturnType<typeof setTimeout> | undefined;
  const runs = jobRuns(items, {
    inputsOf: (item) => item.inputs?.(latest) ?? [],
    start: (item, isCurrent) => item.start(latest, session, isCurrent),
  });

  return {
    update(now: RootSnapshot) {
      latest = now;
      runs.update();
    },
    /**
     * Call it on mount, and the returned function on unmount. The work survives a remount, which
     * the router sometimes causes.
     */
    hold() {
      clearTimeout(closing);
      return () => {
        closing = setTimeout(runs.stop);
      };
    },
  };
}
