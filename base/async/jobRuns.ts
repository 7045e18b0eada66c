import { reportError } from '@/platform/app/uncaughtErrors';

type End = () => void;
type Inputs = readonly unknown[] | false;

interface JobRules<Job> {
  /** The job starts anew when one of these changes. False: it stands still for now. */
  inputsOf: (job: Job) => Inputs;
  /** Returns what ends the run. Late results count only while `isCurrent`. */
  start: (job: Job, isCurrent: () => boolean) => End | undefined | void;
}

interface Run {
  inputs: Inputs;
  end?: End | void;
}

const isSame = (before: Inputs, now: Inputs): boolean =>
  before && now
    ? before.length === now.length && before.every((input, index) => Object.is(input, now[index]))
    : before === now;

/** A job that fails must not keep the others from running. */
function contained<Result>(step: () => Result): Result | undefined {
  try {
    return step();
  } catch (error) {
    reportError(error);
  }
}

/** Runs many small jobs in their order, and each anew whenever what it depends on has changed. */
export function jobRuns<Job>(jobs: readonly Job[], { inputsOf, start }: JobRules<Job>) {
  const runs = new Map<Job, Run>();
  return {
    /** Call it after each change. */
    update() {
      for (const job of jobs) {
        // A job may change what those after it look at.
        const inputs = inputsOf(job);
        const before = runs.get(job);
        if (before && isSame(before.inputs, inputs)) continue;
        contained(() => before?.end?.());
        const run: Run = { inputs };
        runs.set(job, run);
        if (!inputs) continue;
        const isCurrent = () => runs.get(job) === run;
        const end = contained(() => start(job, isCurrent));
        // A job that has changed its own inputs has been started again meanwhile.
        if (isCurrent()) run.end = end;
        else contained(() => end?.());
      }
    },
    stop() {
      const ended = [...runs.values()];
      runs.clear();
      for (const { end } of ended) contained(() => end?.());
    },
  };
}
