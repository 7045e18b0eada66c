import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { List } from '@/base/list';
import { Banner } from './Banner';
import { Button } from './Button';
import { EmptyState } from './EmptyState';
import { ErrorState } from './ErrorState';
import type { IconName } from './Icon';
import { LoadingState } from './LoadingState';
import { spacing } from './theme';

export interface ListStatusProps<Row> {
  list: List<Row>;
  /** How many rows are shown, if a search or a filter leaves some out. */
  shown?: number;
  /** What to say when there is nothing. */
  empty: { icon: IconName; title: string; note?: string; children?: ReactNode };
}

/**
 * Says how a list is: loading, empty, offline, refused or failed. Belongs above the rows; there is
 * nothing to see when all is well. Long lists have it already: see `LoadedList`.
 */
export function ListStatus<Row>({ list, shown, empty }: ListStatusProps<Row>) {
  const { rows, status, problem } = useStore(list.store);
  const retry = () => void list.refresh();
  const hasFailed = status !== 'ready' && status !== 'loading';
  if (hasFailed && rows.length) {
    return (
      <View style={styles.notice}>
        <Banner kind="warning" message={problem} />
        <Button compact kind="link" label="Try again" onPress={retry} />
      </View>
    );
  }
  if (hasFailed) return <ErrorState kind={status} title={problem} onRetry={retry} />;
  if (shown ?? rows.length) return null;
  return status === 'loading' && !rows.length ? <LoadingState /> : <EmptyState {...empty} />;
}

const styles = StyleSheet.create({
  notice: { padding: spacing.small, gap: spacing.tiny },
});
