import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';

import { createTasks, type IsCurrent, type TaskOptions, type Tasks } from './tasks';

/** How a task of a session goes: the one for this record, if it has a key. */
export function useTaskOf({ store }: Tasks, key = '') {
  const isBusy = useStore(store, ({ busy }) => busy.includes(key));
  const problem = useStore(store, ({ problems }) => problems[key] ?? '');
  return { isBusy, problem };
}

/** The same for a form that opens again and again: it begins without the failure from before. */
export function useFormTaskOf(tasks: Tasks, key: string) {
  // Before anything is drawn.
  useLayoutEffect(() => tasks.clear(key), [tasks, key]);
  return useTaskOf(tasks, key);
}

/**
 * A task of this component alone:
 *
 *     const save = useTask('The name could not be saved.');
 *
 *     <Button label="Save" busy={save.isBusy} onPress={() => save.run(() => rename(text))} />
 *     {save.problem !== '' && <Banner kind="error" message={save.problem} />}
 */
export function useTask(failure: string, options?: Partial<TaskOptions>) {
  const [tasks] = useState(createTasks);
  useEffect(() => tasks.close, [tasks]);
  return {
    ...useTaskOf(tasks),
    /** Returns whether it has worked, and the component is still there. */
    run: (task: (isCurrent: IsCurrent) => Promise<unknown>, own?: Partial<TaskOptions>) =>
      tasks.run({ failure, ...options, ...own }, task),
    clear: () => tasks.clear(),
  };
}

export type OwnTask = ReturnType<typeof useTask>;
