import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { dragDismissal } from './dragDismissal';
import { ListStatus, type ListStatusProps } from './ListStatus';
import { Spinner } from './Spinner';
import { SteadyList } from './SteadyList';
import { spacing } from './theme';
import { usePull } from './usePull';

interface LoadedListProps<Row> extends Omit<ListStatusProps<Row>, 'shown'> {
  /** What a search or a filter leaves of the rows, or their order on the screen. */
  rows?: readonly Row[];
  /** Scrolls with the rows. */
  header?: ReactElement;
  /** `index` is 0 for the row without a line above it. */
  children: (row: Row, index: number) => ReactElement;
}

/**
 * A list that fills its screen, with everything that can happen to it. It loads more at its end,
 * and again when it is pulled down.
 *
 *     <LoadedList list={session.invoices} empty={{ icon: 'receipt-outline', title: 'No invoices' }}>
 *       {(invoice) => <InvoiceRow invoice={invoice} />}
 *     </LoadedList>
 */
export function LoadedList<Row extends { id: string }>({
  rows,
  header,
  children: draw,
  ...status
}: LoadedListProps<Row>) {
  const { list } = status;
  const { rows: all, hasMore } = useStore(list.store);
  const pull = usePull(list.refresh);
  const shown = rows ?? all;

  const state = <ListStatus {...status} shown={shown.length} />;
  // In the middle of the screen, which a list can't do.
  if (!shown.length && !header) return state;
  return (
    <View style={styles.fill}>
      {shown.length > 0 && <View style={styles.state}>{state}</View>}
      <SteadyList
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => draw(item, index)}
        ListHeaderComponent={header}
        ListEmptyComponent={state}
        ListFooterComponent={hasMore ? <Spinner /> : null}
        onEndReached={() => void list.loadMore()}
        {...pull}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={dragDismissal}
        contentContainerStyle={styles.content}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // In line with the rows, as a notice has some room around it.
  state: { paddingHorizontal: spacing.gutter - spacing.small },
  content: { paddingBottom: spacing.large },
});
