import { jobRuns, repeatable } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { hasOnlineAccess } from '@/server/access';
import { watchRows } from '@/server/watchRows';
import type { Workspace, WorkspaceJob } from './workspace.types';

/** Starts and stops the jobs as their inputs change. Returns the function that ends them all. */
export function runJobs(workspace: Workspace, jobs: readonly WorkspaceJob[]): () => void {
  const runs = jobRuns(jobs, {
    inputsOf: (job) => job.inputs(workspace),
    start: (job, isCurrent) => job.start(workspace, isCurrent),
  });
  const stopListening = workspace.store.subscribe(runs.update);
  runs.update();
  return () => {
    stopListening();
    runs.stop();
  };
}

interface Loader<Answer> {
  /** For the log, such as "orders". */
  what: string;
  inputs: WorkspaceJob['inputs'];
  load: (workspace: Workspace) => Promise<Answer>;
  take: (workspace: Workspace, answer: Answer) => void;
  /** What was loaded before stays. */
  onFailure?: (workspace: Workspace, error: unknown) => void;
  /** Loads again whenever such a row changes: `{ brovik_orders: 'client_uid=eq.1' }`. */
  watch?: (workspace: Workspace) => Readonly<Record<string, string>>;
  /** For rows that change often: loads once for all changes of so many milliseconds. */
  gather?: number;
  /** Loads again after so many milliseconds, while the app is in front. */
  every?: number;
}

/** Loads now, with each refresh of the workspace, and when the server says that something changed. */
export const loader = <Answer>(rules: Loader<Answer>): WorkspaceJob => ({
  inputs: rules.inputs,
  start(workspace, isCurrent) {
    const load = repeatable(async () => {
      // Each beginning of online access is a refresh.
      if (!isCurrent() || !hasOnlineAccess()) return;
      try {
        const answer = await rules.load(workspace);
        if (isCurrent()) rules.take(workspace, answer);
      } catch (error) {
        console.warn(`[Brovik] ${rules.what} not loaded`, error);
        if (isCurrent()) rules.onFailure?.(workspace, error);
      }
    });
    const name = `brovik_${rules.what.replace(/\W+/g, '_')}`;
    let gathering: ReturnType<typeof setTimeout> | undefined;
    const onChange = () => {
      if (rules.gather === undefined) return void load();
      gathering ??= setTimeout(() => {
        gathering = undefined;
        void load();
      }, rules.gather);
    };
    const ends = [
      workspace.onRefresh(load),
      rules.every !== undefined && repeatInForeground(load, rules.every),
      rules.watch && watchRows({ name, tables: rules.watch(workspace), onChange, onGap: load }),
      () => clearTimeout(gathering),
    ];
    void load();
    return () => {
      for (const end of ends) if (end) end();
    };
  },
});
