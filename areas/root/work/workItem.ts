import { jobRuns } from '@/base/async';
import type { RootSession, RootSnapshot } from '../rootSession';

type End = () => void;

/** One job of the app as a whole. */
export interface WorkItem {
  /** The job starts anew when one of these changes. None: it runs once. False: it stands still for now. */
  inputs?: (now: RootSnapshot) => readonly unknown[] | false;
  /**
   * Late results count only while `isCurrent`. Returns what ends the run: timers and listeners go.
   */
  start: (now: RootSnapshot, session: RootSession, isCurrent: () => boolean) => End | void;
}

/** The inputs of work that is done for a person, while there is one with a session that counts. */
export const perPerson = (now: RootSnapshot) => now.admitted && [now.userId];

/** The same for work that begins anew with each session. */
export const perSession = (now: RootSnapshot) => now.admitted && [now.userId, now.token];

/** Keeps the jobs in step with the app: those whose inputs changed start anew, in their order. */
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
