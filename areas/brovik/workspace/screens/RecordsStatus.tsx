import { noConnectionText } from '@/base/alerts/userFacingError';
import { useAppStore } from '@/store/appStore';
import type { EmptyStateProps } from '@/ui/EmptyState';
import { LoadStatus } from '@/ui/LoadStatus';
import { type Loader, loads } from '../jobs';
import { useSlice, useWorkspace } from './useWorkspace';

interface RecordsStatusProps {
  /** If there are several, the status of the first that isn't ready shows. */
  loader: Loader | readonly Loader[];
  /** All of them, whether they are shown or not. */
  records: readonly unknown[];
  /** How many are shown, if a search or a filter leaves some out. */
  shown?: number;
  /** What to say when there is nothing. */
  empty: EmptyStateProps;
}

/**
 * Says how the records of a loader are: loading, empty, offline, refused or failed. Belongs above
 * them; there is nothing to see when all is well.
 */
export function RecordsStatus({ loader, records, shown, empty }: RecordsStatusProps) {
  const workspace = useWorkspace();
  const state = useSlice(loads, (now) => {
    const names = [loader].flat().map(({ what }) => what);
    return now[names.find((name) => now[name]?.status !== 'ready') ?? names[0]!];
  });
  const isOnline = useAppStore((now) => now.networkAvailable);
  const { length } = records;
  // Without a connection no loader begins.
  const usual = isOnline || length ? 'loading' : 'offline';
  return (
    <LoadStatus
      status={state?.status ?? usual}
      problem={state?.problem ?? noConnectionText}
      hasRows={length > 0}
      isEmpty={!(shown ?? length)}
      empty={empty}
      onRetry={() => void workspace.refresh()}
    />
  );
}
