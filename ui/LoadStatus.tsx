import { StyleSheet, View } from 'react-native';

import type { ListState } from '@/base/list';
import { Banner } from './Banner';
import { Button } from './Button';
import { EmptyState, type EmptyStateProps } from './EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';
import { spacing } from './theme';

interface LoadStatusProps {
  status: ListState<unknown>['status'];
  problem: string;
  /** Some rows are there, if only from before. */
  hasRows: boolean;
  /** A search or a filter may leave none of them. */
  isEmpty: boolean;
  /** What to say when there is nothing. */
  empty: EmptyStateProps;
  onRetry: () => void;
}

/** How rows are that come from somewhere. `ListStatus` is this for a list of the store. */
export function LoadStatus({ status, problem, hasRows, isEmpty, empty, onRetry }: LoadStatusProps) {
  const hasFailed = status !== 'ready' && status !== 'loading';
  if (hasFailed && hasRows) {
    return (
      <View style={styles.notice}>
        <Banner kind="warning" message={problem} />
        <Button compact kind="link" label="Try again" onPress={onRetry} />
      </View>
    );
  }
  if (hasFailed) return <ErrorState kind={status} title={problem} onRetry={onRetry} />;
  if (!isEmpty) return null;
  return status === 'loading' && !hasRows ? <LoadingState /> : <EmptyState {...empty} />;
}

const styles = StyleSheet.create({
  notice: { padding: spacing.small, gap: spacing.tiny },
});
