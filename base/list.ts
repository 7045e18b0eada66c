import type { StoreApi } from 'zustand/vanilla';

import type { FailureKind } from './failure';

export interface ListState<Row> {
  /** Old rows stay while newer ones load, and when that fails. */
  rows: readonly Row[];
  /** An empty list is only known to be empty when it is "ready". */
  status: 'loading' | 'ready' | FailureKind;
  /** Why there is nothing newer, in words for people. */
  problem: string;
  hasMore: boolean;
}

export const nothingYet = { rows: [], status: 'loading', problem: '', hasMore: false } as const;

/** A list as screens see it. `createList` in `store/` makes one, and `ui/` draws it. */
export interface List<Row> {
  store: StoreApi<ListState<Row>>;
  /** Loads it anew. Also for "Try again". */
  refresh: () => Promise<void>;
  loadMore: () => Promise<void>;
}
