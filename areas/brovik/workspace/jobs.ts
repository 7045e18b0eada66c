import { noConnectionText } from '@/base/alerts/userFacingError';
import { jobRuns, persistent } from '@/base/async';
import { failureOf, mayPass } from '@/base/failure';
import type { ListState } from '@/base/list';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { hasOnlineAccess } from '@/server/access';
import { watchRows } from '@/server/watchRows';
import { useAppStore } from '@/store/appStore';
import { slice } from './slices';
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

interface LoadState extends Pick<ListState<unknown>, 'status' | 'problem'> {
  /** The records are there, if only from before a failure. */
  hasLoaded: boolean;
}

const notLoaded: LoadState = { status: 'loading', problem: '', hasLoaded: false };

/** How it goes with each loader, by what it loads. */
export const loads = slice<Record<string, LoadState>>('loads', () => ({}));

/** Screens say with `RecordsStatus` how it goes. */
export interface Loader extends WorkspaceJob {
  what: string;
  hasLoaded: (workspace: Workspace) => boolean;
}

/**
 * Asks again if this phone has changed something meanwhile, by what `changes` says: the answer may be from
 * before, and would take it back.
 */
export async function askCurrent<Answer>(
  workspace: Workspace,
  changes: (workspace: Workspace) => unknown,
  question: (workspace: Workspace) => Promise<Answer>,
): Promise<Answer> {
  for (;;) {
    const before = changes(workspace);
    const answer = await question(workspace);
    if (changes(workspace) === before) return answer;
  }
}

/**
 * Loads what a step has changed. The server has taken the step: what can't be loaded now must not look as if it
 * hadn't, and comes with the next refresh.
 */
export async function loadAfterStep(
  workspace: Workspace,
  load: () => Promise<unknown>,
): Promise<void> {
  try {
    await load();
  } catch (error) {
    console.warn('[BrovikManagerNative] the step is stored, and not shown yet', error);
    void workspace.refresh();
  }
}

interface LoaderRules<Answer> {
  /** For the log, such as "orders". Each loader has its own. */
  what: string;
  inputs: WorkspaceJob['inputs'];
  load: (workspace: Workspace) => Promise<Answer>;
  /**
   * Has another value after each change that this phone has sent. For records that wait:
   * `answersTo(theirKind)`.
   */
  changes?: (workspace: Workspace) => unknown;
  take: (workspace: Workspace, answer: Answer) => void;
  /** Shown for errors without words for people. What was loaded before stays. */
  failure?: string;
  onFailure?: (workspace: Workspace, error: unknown) => void;
  /** Loads again whenever such a row changes: `{ brovik_orders: 'client_uid=eq.1' }`. */
  watch?: (workspace: Workspace) => Readonly<Record<string, string>>;
  /** For rows that change often: loads once for all changes of so many milliseconds. */
  gather?: number;
  /** Loads again after so many milliseconds, while the app is in front. */
  every?: number;
}

/** In milliseconds, for the session to be confirmed. */
const patience = 8000;

/** In milliseconds, for the feed of changes to open. */
const feedPatience = 1000;

/** Loads now, with each refresh of the workspace, and when the server says that something changed. */
export const loader = <Answer>(rules: LoaderRules<Answer>): Loader => ({
  what: rules.what,
  hasLoaded: (workspace) => loads.of(workspace)[rules.what]?.hasLoaded ?? false,
  inputs: rules.inputs,
  start(workspace, isCurrent) {
    const tell = (state: Partial<LoadState>) =>
      loads.change(workspace, (now) => ({
        [rules.what]: { ...(now[rules.what] ?? notLoaded), ...state },
      }));
    let waiting: ReturnType<typeof setTimeout> | undefined;
    /** Each beginning of online access is a refresh. Until then a connection may carry nothing. */
    function waitForAccess(): void {
      clearTimeout(waiting);
      waiting = setTimeout(
        () => {
          const isWaiting = isCurrent() && !hasOnlineAccess();
          if (isWaiting) tell({ status: 'offline', problem: noConnectionText });
        },
        useAppStore.getState().networkAvailable ? patience : 0,
      );
    }
    const { run: load, stop: stopLoading } = persistent(async () => {
      if (!isCurrent()) return;
      if (!hasOnlineAccess()) return waitForAccess();
      try {
        const answer = await askCurrent(workspace, rules.changes ?? (() => null), rules.load);
        if (!isCurrent()) return;
        rules.take(workspace, answer);
        tell({ status: 'ready', problem: '', hasLoaded: true });
      } catch (error) {
        if (!isCurrent()) return;
        const { kind, message } = failureOf(error, rules.failure ?? 'This could not be loaded.');
        tell({ status: kind, problem: message });
        rules.onFailure?.(workspace, error);
        if (mayPass(error)) throw error;
      }
    }, `[BrovikManagerNative] ${rules.what} load failed`);
    function refresh(): Promise<void> {
      if (loads.of(workspace)[rules.what]?.problem) tell({ status: 'loading', problem: '' });
      return load();
    }
    const name = `brovik_${rules.what.replace(/\W+/g, '_')}`;
    let gathering: ReturnType<typeof setTimeout> | undefined;
    const onChange = () => {
      if (rules.gather === undefined) return void load();
      gathering ??= setTimeout(() => {
        gathering = undefined;
        void load();
      }, rules.gather);
    };
    // What the feed missed has to be loaded anyway: the first load waits for it, and isn't done twice.
    const beginning = rules.watch && setTimeout(load, feedPatience);
    function onGap(): void {
      clearTimeout(beginning);
      void load();
    }
    const ends = [
      workspace.onRefresh(refresh),
      rules.every !== undefined && repeatInForeground(load, rules.every),
      rules.watch && watchRows({ name, tables: rules.watch(workspace), onChange, onGap }),
      () => clearTimeout(gathering),
      () => clearTimeout(waiting),
      () => clearTimeout(beginning),
      stopLoading,
    ];
    if (!rules.watch) void load();
    return () => {
      for (const end of ends) if (end) end();
    };
  },
});
