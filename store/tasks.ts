import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { latestOnly } from '@/base/async';
import { failureOf } from '@/base/failure';
import { samePerson } from './samePerson';

interface TasksState {
  /** The keys of what is being done now. */
  busy: readonly string[];
  /** Why the last try has failed, in words for people, by key. */
  problems: Readonly<Record<string, string>>;
}

export interface TaskOptions {
  /** The record that it is about. Tasks for other records don't wait for it. */
  key?: string;
  /** Shown for errors without words for people. */
  failure: string;
  /** Shows failures as alerts under this title, instead of beside the button. */
  alertTitle?: string;
  /** Shows failures somewhere else. */
  onFailure?: (problem: string) => void;
}

/** False once the screen has been closed or somebody else has signed in. */
export type IsCurrent = () => boolean;

/**
 * What people start with a button. A session object has one for all its tasks:
 *
 *     const approve = ({ tasks }: Invoices, { id }: Invoice) =>
 *       tasks.run({ key: id, failure: 'The invoice could not be approved.' }, async () => {
 *         await ask(approveInvoice, { id });
 *       });
 *
 * Components see how it goes with `useTaskOf(invoices.tasks, id)`.
 */
export function createTasks() {
  const store = createStore<TasksState>(() => ({ busy: [], problems: {} }));
  const beginLife = latestOnly();
  let isOpen = beginLife();

  const setProblem = (key: string, problem: string) =>
    store.setState(({ problems }) => ({ problems: { ...problems, [key]: problem } }));

  return {
    store,

    /**
     * Runs the task, unless one with its key still runs. Returns whether it has worked and the
     * screen is still there to go on.
     */
    async run(
      { key = '', failure, alertTitle, onFailure }: TaskOptions,
      task: (isCurrent: IsCurrent) => Promise<unknown>,
    ): Promise<boolean> {
      if (store.getState().busy.includes(key)) return false;
      const isSamePerson = samePerson();
      const isStillOpen = isOpen;
      const isCurrent = () => isStillOpen() && isSamePerson();
      store.setState(({ busy }) => ({ busy: [...busy, key] }));
      setProblem(key, '');
      try {
        await task(isCurrent);
        return isCurrent();
      } catch (error) {
        const { message } = failureOf(error, failure);
        // The reason, which nobody is shown.
        if (message === failure) console.warn(`[Task] ${failure}`, error);
        if (!isSamePerson()) return false;
        // Alerts also reach people who have left the screen, and who think that it has worked.
        if (onFailure) onFailure(message);
        else if (alertTitle) brovikAlertAlert(alertTitle, message);
        else if (isStillOpen()) setProblem(key, message);
        return false;
      } finally {
        if (isStillOpen()) {
          store.setState(({ busy }) => ({ busy: busy.filter((other) => other !== key) }));
        }
      }
    },

    /** Says beside the button what the person has to do first. */
    tell: (problem: string, key = '') => setProblem(key, problem),

    /** Takes the failure away, for example when the person types again. */
    clear: (key = '') => setProblem(key, ''),

    /** What runs no longer counts: its results are dropped, and its button is free again. */
    close(): void {
      isOpen = beginLife();
      store.setState({ busy: [], problems: {} });
    },
  };
}

export type Tasks = ReturnType<typeof createTasks>;
