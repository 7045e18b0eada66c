import type { UnknownInputParams } from 'expo-router';
import type { StoreApi } from 'zustand/vanilla';

import { jobRuns } from '@/base/async';
import { useAppStore } from '@/store/appStore';
import type { OnlineState } from '../session/onlineState';

/** The state that work items can depend on. */
export interface AppNow extends OnlineState {
  /** The path including route groups, such as "/(tabs)/comms". */
  path: string;
  /** The address's parameters. */
  params: UnknownInputParams;
  /** The routes exist, so that navigating works. */
  navigationReady: boolean;
  /** The call that is ringing, or "". */
  incomingCallId: string;
}

/** One thing that the app does by itself. With a `Session`, that is what the work is done on. */
export interface WorkItem<Now = AppNow, Session = Now> {
  /**
   * The work restarts when one of these values changes. Without it, it runs once; `false` stops it.
   */
  inputs?: (now: Now) => readonly unknown[] | false;
  /**
   * Check `isCurrent` after each await. Returns the function that releases timers and listeners.
   */
  start: (session: Session, isCurrent: () => boolean) => (() => void) | void;
}

/** For work that runs while a person is signed in with a valid session. */
export const perPerson = (now: OnlineState) => now.admitted && [now.userId];

/** The same, but restarts with each new session. */
export const perSession = (now: OnlineState) => now.admitted && [now.userId, now.token];

/**
 * Runs a session's work until the returned function is called. It also follows the app's store.
 */
export function runSessionWork<Now, Session extends { store: StoreApi<Now> }>(
  session: Session,
  items: readonly WorkItem<Now, Session>[],
): () => void {
  const runs = jobRuns(items, {
    inputsOf: (item) => item.inputs?.(session.store.getState()) ?? [],
    start: (item, isCurrent) => item.start(session, isCurrent),
  });
  const ends = [session.store.subscribe(runs.update), useAppStore.subscribe(runs.update)];
  runs.update();
  return () => {
    for (const end of ends) end();
    runs.stop();
  };
}

/** Restarts work whose inputs have changed, in the listed order. */
export function runWork<Now>(items: readonly WorkItem<Now>[]) {
  let latest: Now;
  const runs = jobRuns(items, {
    inputsOf: (item) => item.inputs?.(latest) ?? [],
    start: (item, isCurrent) => item.start(latest, isCurrent),
  });
  return {
    update(now: Now) {
      latest = now;
      runs.update();
    },
    stop: runs.stop,
  };
}
