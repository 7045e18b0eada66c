import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { List } from '@/base/list';
import type { ConsolePage } from '../consolePage';
import type { LiveList } from '../liveList';

export const Console = createContext<ConsolePage | null>(null);

/** The open console, for its blocks. */
export function useConsole(): ConsolePage {
  const page = useContext(Console);
  if (!page) throw new Error('Blocks of the console can only be shown there.');
  return page;
}

export const useLiveList = <Row>(list: LiveList<Row>): List<Row> => list.of(useConsole());

export const useRows = <Row>(list: LiveList<Row>): readonly Row[] =>
  useStore(useLiveList(list).store, ({ rows }) => rows);

const everything = <Row>(rows: readonly Row[]) => rows;

/** How many rows there are, or why nobody knows: not being allowed to see them isn't 0. */
export function useCount<Row>(
  list: LiveList<Row>,
  choose: (rows: readonly Row[]) => readonly Row[] = everything,
): string {
  const { rows, status } = useStore(useLiveList(list).store);
  if (status === 'refused') return 'Not for your role';
  if (rows.length || status === 'ready') return list.count(choose(rows));
  return status === 'loading' ? '…' : '—';
}
