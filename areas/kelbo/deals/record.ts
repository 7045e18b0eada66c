import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { failureOf, PlainFailure } from '@/base/failure';
import type { KelboActingContext } from '@/contract/kelbo/paths';
import { withSecondTry } from '@/server/secondTry';
import { createRequestKey } from '@/server/sendOnce';
import { createTasks } from '@/store/tasks';
import { KelboCapacityDenied } from '../service/kelboService';
import type { Desk } from '../workspace/desk';

interface RecordState<Value> {
  value: Value | null;
  isLoading: boolean;
  /** What has come of the last step, or why there is no record. */
  message: string;
}

export interface RecordSource<Value> {
  load: () => Promise<Value>;
  /** Shown for errors without words for people. */
  failure: string;
  /** After a success, when the record could not be loaded again. */
  reloadHint?: string;
  /** Whether the last record stays when the next one can't be loaded. */
  keepsLast?: boolean;
}

/** What is shown is out of date, and must not stay. */
export class OutdatedRecord extends PlainFailure {}

/** In which capacity somebody bargains. The deals are only there with one. */
export function actingOf({ acting }: Desk): KelboActingContext {
  if (!acting) throw new Error('There is no acting context around this.');
  return acting;
}

/** A record of a deal as the server has it. After each step it is read again. */
export function openRecord<Value>(desk: Desk, source: RecordSource<Value>) {
  const { load, failure, reloadHint = '', keepsLast = false } = source;
  const store = createStore<RecordState<Value>>(() => ({
    value: null,
    isLoading: true,
    message: '',
  }));
  const tasks = createTasks();
  const begin = latestOnly();
  const requestKey = createRequestKey();
  const tell = (message: string) => store.setState({ message });

  /** Null if that has failed, or if something newer is being read. */
  async function show(read: () => Promise<Value>, keeps = keepsLast): Promise<Value | null> {
    const isCurrent = begin();
    store.setState({ isLoading: true, message: '' });
    try {
      const value = await read();
      if (!isCurrent()) return null;
      store.setState({ value, isLoading: false });
      return value;
    } catch (error) {
      if (!isCurrent()) return null;
      const { message } = failureOf(error, failure);
      const stays = keeps && !(error instanceof OutdatedRecord);
      store.setState(({ value }) => ({ value: stays ? value : null, isLoading: false, message }));
      if (error instanceof KelboCapacityDenied) await desk.showFailure(error);
      return null;
    }
  }

  return {
    store,
    tasks,
    load: () => show(load),

    /** Shows what others have done. Dropped if the person does something meanwhile. */
    async follow(): Promise<void> {
      const before = store.getState();
      const value = await load().catch(() => null);
      if (value === null || store.getState() !== before) return;
      // What was said of the person's last step is no longer the newest.
      if (JSON.stringify(value) !== JSON.stringify(before.value)) {
        store.setState({ value, message: '' });
      }
    },

    /**
     * Takes a step that the server answers with the record, and takes once, however often it is sent.
     * Returns the record if that has worked.
     */
    async change(step: () => Promise<Value>): Promise<Value | null> {
      let value: Value | null = null;
      await tasks.run({ failure }, async (isCurrent) => {
        value = await show(() => withSecondTry(step));
        if (value || !isCurrent()) return;
        // Nobody goes on from what the server has just refused.
        const { message } = store.getState();
        if (await show(load, true)) tell(message);
      });
      return value;
    },

    /** Takes a step once, however often it is sent; `content` tells it apart from others. */
    async send(
      content: readonly unknown[],
      step: (requestId: string) => Promise<unknown>,
      success: string,
    ): Promise<boolean> {
      return tasks.run({ failure, onFailure: tell }, async (isCurrent) => {
        tell('');
        const requestId = requestKey.of(...content);
        try {
          await withSecondTry(() => step(requestId));
        } catch (error) {
          if (!isCurrent()) return;
          if (error instanceof KelboCapacityDenied) await desk.showFailure(error);
          // What somebody has typed belongs to the last record, so it stays in any case.
          else await show(load, true);
          throw error;
        }
        requestKey.forget();
        if (isCurrent()) tell((await show(load)) ? success : `${success} ${reloadHint}`);
      });
    },

    /** Says what the person has to mend first. */
    refuse: (error: unknown) => tell(failureOf(error, failure).message),

    open(): () => void {
      void show(load);
      return () => {
        begin();
        tasks.close();
      };
    },
  };
}
