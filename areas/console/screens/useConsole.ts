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
