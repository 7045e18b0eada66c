/*
 * Holds the state behind the page where a business sets up its queues and decides which enquiries
 * go to them. Loading, adding and routing all go through `change`, as each request answers with
 * the complete settings.
 */
import { createStore } from 'zustand/vanilla';

import {
  addDepartment,
  type KELBO_ROUTES,
  setRoute,
  type WorkflowSettings,
  workflowOf,
} from '@/contract/kelbo/enquiries';
import { createTasks } from '@/store/tasks';
import { actInKelboCapacity, asOneself } from '../service/kelboService';

export type KelboRouting = (typeof KELBO_ROUTES)[number];

interface RoutingState {
  /** Null until they have loaded. */
  settings: WorkflowSettings | null;
  /** Whose queue is being chosen. */
  changed: KelboRouting | null;
  newName: string;
  result: string;
}

/** The queues of a business, and which enquiries go to them. */
export function openRouting(businessId: string) {
  const tasks = createTasks();
  const store = createStore<RoutingState>(() => ({
    settings: null,
    changed: null,
    newName: '',
    result: '',
  }));

  // `done` is applied together with the new settings, only on success. If the request fails, a
  // typed name or an open choice is still there for another try.
  const change = (ask: () => Promise<WorkflowSettings>, done: Partial<RoutingState> = {}) => {
    store.setState({ result: '' });
    return tasks.run({ failure: 'Please try again.' }, async (isCurrent) => {
      const settings = await ask();
      if (isCurrent()) store.setState({ settings, ...done });
    });
  };
  const load = () => change(() => actInKelboCapacity(asOneself, workflowOf, { businessId }));

  return {
    store,
    tasks,
    load,
    // Returns the function that closes the tasks, for the caller to use on leaving.
    open(): () => void {
      void load();
      return tasks.close;
    },
    addQueue(): void {
      const { newName: name } = store.getState();
      void change(() => actInKelboCapacity(asOneself, addDepartment, { businessId, name }), {
        newName: '',
        result: 'Queue saved.',
      });
    },
    routeTo({ value: purpose }: KelboRouting, departmentId: string | null): void {
      const route = { businessId, purpose, departmentId };
      void change(() => actInKelboCapacity(asOneself, setRoute, route), {
        changed: null,
        result: 'Routing saved.',
      });
    },
    // Clears the tasks and the last result, so no old message stands beside a new choice. Null
    // ends the choosing.
    choose(changed: KelboRouting | null): void {
      tasks.clear();
      store.setState({ changed, result: '' });
    },
  };
}
