/*
 * Lists the jobs in the orders slice, or shows a status with a way to create the first one. A tap
 * notes the place in the list and opens the job, and a long press asks about deleting it. Loading,
 * failure and emptiness are left to RecordsStatus, which is drawn both with and without rows.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SteadyList } from '@/ui/SteadyList';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import type { BrovikOrder } from '../../records/work/orders';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useListPlace } from '../../workspace/screens/useListPlace';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { beginJob, openJob } from '../beginJob';
import { askToDeleteOrder } from '../deleteOrder';
import { titleOf } from '../orderFacts';
import { orders, ordersLoader } from '../orders';
import { OrderPill } from './OrderPill';

/** All jobs of the business. */
export function JobList() {
  const workspace = useWorkspace();
  const all = useSlice(orders, (now) => now.orders);
  // Pulling down refreshes the workspace, not just this list.
  const pull = usePull(workspace.refresh);

  // The kept place is an order's id, which still fits when jobs are added or removed above it. The
  // list starts at the index worked out from it.
  const { initialScrollIndex, keepPlace } = useListPlace(all);

  // The place is noted before the job opens, while this list is still the one on screen.
  function open(order: BrovikOrder) {
    keepPlace(order.id);
    openJob(workspace, order);
  }

  // One element for two places: alone if there are no jobs, and below the heading if there are
  // some, so that a status can also appear above rows that are already there.
  const status = (
    <RecordsStatus
      loader={ordersLoader}
      records={all}
      empty={{
        icon: 'cube-outline',
        title: 'No jobs yet',
        note: 'Create a manual job or accept an incoming request',
        children: (
          <Button
            icon="add"
            label="Create New Job"
            onPress={() => {
              // BusinessOrdersScreen shows the form under the 'manual' tab alone. Without this
              // change the form would be opened but stay out of sight.
              orders.change(workspace, { businessOrdersSubTab: 'manual' });
              beginJob(workspace);
            }}
          />
        ),
      }}
    />
  );
  // An empty list has no heading and cannot be pulled, as both belong to SteadyList.
  if (!all.length) return status;
  return (
    <SteadyList
      data={all}
      initialScrollIndex={initialScrollIndex}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) => (
        <JobRow
          order={item}
          isFirst={index === 0}
          onPress={() => open(item)}
          onLongPress={() => askToDeleteOrder(workspace, item)}
        />
      )}
      ListHeaderComponent={
        <>
          <Head />
          {status}
        </>
      }
      {...pull}
      contentContainerStyle={styles.list}
    />
  );
}

const Head = () => (
  <View style={styles.head}>
    <Text variant="title">My Jobs</Text>
    <Text variant="note" color="mutedText">
      All active and completed job orders
    </Text>
  </View>
);

interface JobRowProps {
  order: BrovikOrder;
  isFirst: boolean;
  onPress: () => void;
  onLongPress: () => void;
}

/**
 * An order without a client name and with 0 pieces reads "Client · 1 piece(s)". The two press
 * handlers pass straight through to ListRow.
 */
const JobRow = ({ order, isFirst, ...actions }: JobRowProps) => (
  <ListRow
    {...actions}
    separator={!isFirst}
    title={titleOf(order)}
    note={`${order.clientName || 'Client'} · ${String(order.pieces || 1)} piece(s)`}
    shortNote={false}
    leading={<IconTile icon="shirt-outline" tint="slate" />}
    trailing={<OrderPill order={order} />}
  />
);

const styles = StyleSheet.create({
  head: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.small },
  list: { paddingBottom: spacing.large },
});
