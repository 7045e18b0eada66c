import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { ConsolePage } from '../consolePage';
import type { ListState, LiveList } from '../liveList';

export const Console = createContext<ConsolePage | null>(null);

/** The open console, for its blocks. */
export function useConsole(): ConsolePage {
  const page = useContext(Console);
  if (!page) throw new Error('Blocks of the console can only be shown there.');
  return page;
}

export const useList = <Row>(list: LiveList<Row>): ListState<Row> =>
  useStore(useConsole().keep(list.create));

export const useRows = <Row>(list: LiveList<Row>): readonly Row[] => useList(list).rows;
