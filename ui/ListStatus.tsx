import { useStore } from 'zustand';

import type { List } from '@/base/list';
import type { EmptyStateProps } from './EmptyState';
import { LoadStatus } from './LoadStatus';

export interface ListStatusProps<Row> {
  list: List<Row>;
  /** How many rows are shown, if a search or a filter leaves some out. */
  shown?: number;
  /** What to say when there is nothing. */
  empty: EmptyStateProps;
}

/**
 * Says how a list is: loading, empty, offline, refused or failed. Belongs above the rows; there is
 * nothing to see when all is well. Long lists have it already: see `LoadedList`.
 */
export function ListStatus<Row>({ list, shown, empty }: ListStatusProps<Row>) {
  const { rows, status, problem } = useStore(list.store);
  return (
    <LoadStatus
      status={status}
      problem={problem}
      hasRows={rows.length > 0}
      isEmpty={!(shown ?? rows.length)}
      empty={empty}
      onRetry={() => void list.refresh()}
    />
  );
}
