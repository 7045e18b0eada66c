import { jobRuns } from '@/base/async';
import { hasOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import type { ChatSession, ChatState } from '../chat.types';

/** One of the things that an open chat does by itself. */
export interface ChatJob {
  /**
   * The job starts anew when one of these changes. False: it stands still for now. `online` says
   * whether the server may be asked.
   */
  inputs: (chat: ChatSession, now: ChatState, online: boolean) => readonly unknown[] | false;
  /**
   * Late results count only while `isCurrent`. Returns what ends the run: timers, channels and
   * listeners go.
   */
  start: (chat: ChatSession, isCurrent: () => boolean) => (() => void) | void;
}

/** Keeps the jobs in step with the chat, in their order. Returns the function that ends them all. */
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
  const stops = [chat.store.subscribe(update), useAppStore.subscribe(update)];
  update();
  return () => {
    for (const stop of stops) stop();
    runs.stop();
  };
}
