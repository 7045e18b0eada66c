import { useAppStore } from '@/store/appStore';
import { hasOnlineAccess } from '../../session/access';
import type { ChatSession, ChatState } from '../chat.types';

/** One of the things that an open chat does by itself. */
export interface ChatJob {
  /**
   * The job starts anew when one of these changes. False: it stands still for now. `online` says
   * whether the services may be asked.
   */
  inputs: (chat: ChatSession, now: ChatState, online: boolean) => readonly unknown[] | false;
  /**
   * Late results count only while `isCurrent`. Returns what ends the run: timers, channels and
   * listeners go.
   */
  start: (chat: ChatSession, isCurrent: () => boolean) => (() => void) | void;
}

interface Run {
  inputs: readonly unknown[] | false;
  end?: (() => void) | void;
}

const isSame = (before: Run['inputs'], now: Run['inputs']) =>
  before === now ||
  (before &&
    now &&
    before.length === now.length &&
    before.every((input, place) => Object.is(input, now[place])));

/** Keeps the jobs in step with the chat, in their order. Returns the function that ends them all. */
export function runJobs(chat: ChatSession, jobs: readonly ChatJob[]): () => void {
  const runs = new Map<ChatJob, Run>();

  function update(): void {
    const online = hasOnlineAccess();
    for (const job of jobs) {
      // A job may change what those after it look at.
      const inputs = job.inputs(chat, chat.store.getState(), online);
      const before = runs.get(job);
      if (before && isSame(before.inputs, inputs)) continue;
      before?.end?.();
      const run: Run = { inputs };
      runs.set(job, run);
      if (!inputs) continue;
      const isCurrent = () => runs.get(job) === run;
      const end = job.start(chat, isCurrent);
      if (isCurrent()) run.end = end;
      else end?.();
    }
  }

  const stops = [chat.store.subscribe(update), useAppStore.subscribe(update)];
  update();
  return () => {
    for (const stop of stops) stop();
    const ended = [...runs.values()];
    runs.clear();
    for (const { end } of ended) end?.();
  };
}
