import { createStore } from 'zustand/vanilla';

import { keyedQueue, latestOnly, persistent, singleFlight } from '@/base/async';
import { failureOf, mayPass } from '@/base/failure';
import { type List, type ListState, nothingYet } from '@/base/list';
import { useAppStore } from './appStore';
import { samePerson } from './samePerson';

interface Page<Row> {
  rows: readonly Row[];
  /** Where the next page begins. Nothing after the last one. */
  next?: string | null;
}

type End = () => void;

interface CommonSource<Row> {
  /** Shown for errors without words for people. */
  failure: string;
  /** The phone's copy, shown until the server has answered. */
  cached?: () => Promise<readonly Row[] | null | undefined>;
}

interface LoadedSource<Row> extends CommonSource<Row> {
  /** Loads the whole list, or the page that begins there. */
  load: (from?: string) => Promise<readonly Row[] | Page<Row>>;
  /** Tells of changes, so that the list loads again. Returns what ends it. */
  watch?: (onChange: () => void) => End;
}

interface FollowedSource<Row> extends CommonSource<Row> {
  /** Delivers the whole list now and after each change. Returns what ends it. */
  follow: (onRows: (rows: readonly Row[]) => void, onError: (error: unknown) => void) => End;
}

export type ListSource<Row> = LoadedSource<Row> | FollowedSource<Row>;

export interface OpenableList<Row> extends List<Row> {
  /** Begins to load. Returns what ends it; the rows stay until it is opened again. */
  open: () => End;
  /** Loads again without saying so, as nobody has asked for it: a failure stays in sight until it works. */
  reload: () => Promise<void>;
  /** Shows at once what the person has just changed. */
  change: (edit: (rows: readonly Row[]) => readonly Row[]) => void;
}

const pageOf = <Row>(loaded: readonly Row[] | Page<Row>): Page<Row> =>
  'rows' in loaded ? loaded : { rows: loaded };

/**
 * Loads a list for the screens of a session, which opens it and ends it:
 *
 *     const invoices = createList({
 *       failure: 'Your invoices could not be loaded.',
 *       load: async () => (await ask(listInvoices, {})).invoices,
 *     });
 *     const close = invoices.open();
 *
 * `LoadedList` in `ui/` draws it, with all that can happen to it.
 */
export function createList<Row>(source: ListSource<Row>): OpenableList<Row> {
  const store = createStore<ListState<Row>>(() => nothingYet);
  const enqueue = keyedQueue();
  const beginRun = latestOnly();
  const beginEdit = latestOnly();
  let isOpen = () => false;
  let isUnchanged = beginEdit();
  let pages = 1;
  let next: Page<Row>['next'];
  let stop: End = () => {};

  const show = (rows: readonly Row[]) =>
    store.setState({ rows, status: 'ready', problem: '', hasMore: Boolean(next) });

  function fail(error: unknown): void {
    const { kind, message } = failureOf(error, source.failure);
    store.setState({
      status: kind,
      problem: message,
      // What the person may no longer see doesn't stay on the screen either.
      ...(kind === 'refused' && { rows: [], hasMore: false }),
    });
  }

  /** Loads as many pages as are shown, so that the list doesn't shrink under the finger. */
  async function loadAll(load: LoadedSource<Row>['load']): Promise<void> {
    const isWanted = isOpen;
    const isCorrect = isUnchanged;
    let page = pageOf(await load());
    const rows = [...page.rows];
    for (let count = 1; count < pages && page.next && isWanted(); count += 1) {
      page = pageOf(await load(page.next));
      rows.push(...page.rows);
    }
    if (!isWanted()) return;
    if (isCorrect()) {
      next = page.next;
      show(rows);
    } else {
      // The server may have read them before the change.
      await loadAll(load);
    }
  }

  async function loadNext(load: LoadedSource<Row>['load']): Promise<void> {
    const isWanted = isOpen;
    if (!next || !isWanted()) return;
    try {
      const page = pageOf(await load(next));
      if (!isWanted()) return;
      next = page.next;
      pages += 1;
      show([...store.getState().rows, ...page.rows]);
    } catch (error) {
      if (isWanted()) fail(error);
    }
  }

  /** Again and again until it works, as nothing tells that a line carries something again. */
  const { run: reload } = persistent(
    () =>
      enqueue('', async () => {
        const isWanted = isOpen;
        if (!('load' in source) || !isWanted()) return;
        try {
          await loadAll(source.load);
        } catch (error) {
          if (!isWanted()) return;
          fail(error);
          if (mayPass(error)) throw error;
        }
      }),
    `[List] ${source.failure}`,
  );

  function follow({ follow: begin }: FollowedSource<Row>): void {
    stop();
    const isWanted = isOpen;
    stop = begin(
      (rows) => {
        if (isWanted()) show(rows);
      },
      (error) => {
        if (isWanted()) fail(error);
      },
    );
  }

  async function refresh(): Promise<void> {
    if (!isOpen()) return;
    if (store.getState().status !== 'ready') store.setState({ status: 'loading', problem: '' });
    if ('follow' in source) follow(source);
    else await reload();
  }

  async function showCached(): Promise<void> {
    const isWanted = isOpen;
    const rows = await source.cached?.();
    const { status, rows: shown } = store.getState();
    const isAnswered = status === 'ready' || status === 'refused';
    if (rows && isWanted() && !isAnswered && !shown.length) store.setState({ rows });
  }

  return {
    store,
    refresh,
    reload,
    loadMore: singleFlight(() =>
      enqueue('', async () => {
        if ('load' in source) await loadNext(source.load);
      }),
    ),

    open() {
      const isSamePerson = samePerson();
      const isLatest = beginRun();
      isOpen = () => isLatest() && isSamePerson();
      // The list from the server comes anyway.
      showCached().catch((error) => console.warn('[List] no copy on the phone', error));
      void refresh();
      const endWatch = 'load' in source ? source.watch?.(() => void reload()) : undefined;
      const endReturn = useAppStore.subscribe((now, before) => {
        const isBack = now.networkAvailable && !before.networkAvailable;
        if (isBack && store.getState().status === 'offline') void refresh();
      });
      return () => {
        if (isLatest()) beginRun();
        endWatch?.();
        endReturn();
        stop();
        stop = () => {};
      };
    },

    change(edit) {
      isUnchanged = beginEdit();
      store.setState(({ rows }) => ({ rows: edit(rows) }));
    },
  };
}
