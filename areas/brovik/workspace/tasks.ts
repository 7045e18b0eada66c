import { pageState } from '@/store/pageState';
import { createTasks, type Tasks } from '@/store/tasks';
import { workspaceAlert } from './alerts';
import type { Workspace } from './workspace.types';

/** What goes on while the person looks at another page of the workspace. */
export const tasksOf: (workspace: Workspace) => Tasks = pageState(createTasks);

/** Runs it unless one with its key still runs. Says in an alert why it has failed. */
export const runTask = (
  workspace: Workspace,
  key: string,
  [title, failure]: [title: string, failure: string],
  task: () => Promise<unknown>,
): Promise<boolean> => {
  const onFailure = (problem: string) => workspaceAlert(workspace, 'error', title, problem);
  return tasksOf(workspace).run({ key, failure, onFailure }, task);
};
