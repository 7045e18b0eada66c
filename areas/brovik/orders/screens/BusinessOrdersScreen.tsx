/*
 * Shows one of three views under a row of tabs: the start of a new job, the incoming requests, or
 * the list of jobs. The chosen tab lives in the orders slice, so other code can lead here by
 * changing it. An open job form takes the place of the whole screen, tabs included, while the tab
 * is 'manual'.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { jobRequests, newRequestCount } from '../../requests/jobRequests';
import { IncomingRequests } from '../../requests/screens/incoming/IncomingRequests';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { beginJob } from '../beginJob';
import { jobForm } from '../jobForm';
import { type OrdersSubTab, orders, visitOrders } from '../orders';
import { JobForm } from './form/JobForm';
import { JobList } from './JobList';

/** Where a business meets its work: new jobs, clients' requests, and jobs that are there. */
export function BusinessOrdersScreen() {
  const workspace = useWorkspace();
  const subTab = useSlice(orders, (now) => now.businessOrdersSubTab);
  const newCount = useSlice(jobRequests, newRequestCount);
  const isFormOpen = useSlice(jobForm, (now) => now.newJobFormOpen);
  // What visitOrders returns is handed to React as the effect's cleanup, so it has to be a
  // function or nothing.
  useEffect(() => visitOrders(workspace), [workspace]);
  // Notices and the market lead here, too.
  const isSeen = useSlice(
    jobRequests,
    (now) => subTab === 'incoming' && now.incomingOrdersBadge > 0,
  );
  // Clears the badge while the incoming requests are on screen. Setting it to 0 makes isSeen
  // false, which ends the cycle. If the badge rises again with the tab still open, isSeen turns
  // true and it is cleared once more.
  useEffect(() => {
    if (isSeen) jobRequests.change(workspace, { incomingOrdersBadge: 0 });
  }, [workspace, isSeen]);

  // Moving to another tab hides the form but leaves newJobFormOpen as it is, so the form shows
  // again on return. This return has to stay below the hooks, which React needs to run in the same
  // order on every render.
  if (subTab === 'manual' && isFormOpen) return <JobForm />;
  return (
    <View style={styles.fill}>
      <View style={styles.tabs}>
        <Segments<OrdersSubTab>
          segments={[
            { value: 'manual', label: 'New Order' },
            { value: 'incoming', label: 'Incoming Orders', count: newCount, isNew: true },
            { value: 'jobs', label: 'Existing Jobs' },
          ]}
          selected={subTab}
          onSelect={(businessOrdersSubTab) => orders.change(workspace, { businessOrdersSubTab })}
        />
      </View>
      {subTab === 'manual' && <NewJob />}
      {subTab === 'incoming' && <IncomingRequests />}
      {subTab === 'jobs' && <JobList />}
    </View>
  );
}

/**
 * The button leads to the form through state: once beginJob has opened it, the screen above draws
 * JobForm instead of this page.
 */
function NewJob() {
  const workspace = useWorkspace();
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">New Job</Text>
        <Text variant="note" color="mutedText">
          Capture a walk-in or phone booking manually
        </Text>
      </View>
      <Card style={styles.card}>
        <Text>Add a manual job for a walk-in or existing client</Text>
        <Button icon="add" label="Create New Job" onPress={() => beginJob(workspace)} />
      </Card>
    </WorkspacePage>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  tabs: {
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.snug,
    paddingBottom: spacing.small,
  },
  card: { gap: spacing.medium },
});
