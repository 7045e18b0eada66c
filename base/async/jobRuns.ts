type End = () => void;
type Inputs = readonly unknown[] | false;

interface JobRules<Job> {
  /** The job starts anew when one of these changes. False: it stands still for now. */
  inputsOf: (job: Job) => Inputs;
  /** Check `isCurrent` after each await. Returns the function that ends the run. */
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

/** Runs jobs in order, and restarts each when its inputs change. */
export function jobRuns<Job>(jobs: readonly Job[], { inputsOf, start }: JobRules<Job>) {
  const runs = new Map<Job, Run>();
  return {
    /** Call it after each change. */
    update() {
      for (const job of jobs) {
        // Read only now: an earlier job may have changed it.
        const inputs = inputsOf(job);
        const before = runs.get(job);
        if (before && isSame(before.inputs, inputs)) continue;
        before?.end?.();
        const run: Run = { inputs };
        runs.set(job, run);
        if (!inputs) continue;
        const isCurrent = () => runs.get(job) === run;
        const end = start(job, isCurrent);
        // The job may have changed its own inputs, and so been restarted already.
        if (isCurrent()) run.end = end;
        else end?.();
      }
    },
    stop() {
      const ended = [...runs.values()];
      runs.clear();
      for (const { end } of ended) end?.();
    },
  };
}
