import { jobRuns } from '@/base/async';
import { hasOnlineAccess, onOnlineAccess } from '@/server/access';
import type { ChatSession, ChatState } from '../chat.types';

export interface ChatJob {
  /**
   * The job restarts when one of these values changes; `false` stops it. `online` tells whether the
   * server may be asked.
   */
  inputs: (chat: ChatSession, now: ChatState, online: boolean) => readonly unknown[] | false;
  /**
   * Check `isCurrent` after each await. Returns the function that releases timers, channels and
   * listeners.
   */
  start: (chat: ChatSession, isCurrent: () => boolean) => (() => void) | void;
}

/** Starts and stops the jobs as their inputs change. Returns the function that ends them all. */
export function runJobs(chat: ChatSession, jobs: readonly ChatJob[]): () => void {
  let isOnline = false;
  const runs = jobRuns(jobs, {
    inputsOf: (job) => job.inputs(chat, chat.store.getState(), isOnline),
    start: (job, isCurrent) => job.start(chat, isCurrent),
  });
  const update = () => {
    isOnline = hasOnlineAccess();
    runs.update();
  };
  const stops = [chat.store.subscribe(update), onOnlineAccess(update)];
  update();
  return () => {
    for (const stop of stops) stop();
    runs.stop();
  };
}
