import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { jobRequests } from '../../requests/jobRequests';
import { workspaceAlert } from '../../workspace/alerts';
import { useRoomScreens } from '../../workspace/screens/roomScreens';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { hasUnfinishedJob, jobForm, openJobForm, resetJobForm } from '../jobForm';
import { type OrdersSubTab, orders, visitOrders } from '../orders';
import { JobForm } from './form/JobForm';
import { JobList } from './JobList';

/** Where a business meets its work: new jobs, clients' requests, and jobs that are there. */
export function BusinessOrdersScreen() {
  const workspace = useWorkspace();
  const subTab = useSlice(orders, (now) => now.businessOrdersSubTab);
  const badge = useSlice(jobRequests, (now) => now.incomingOrdersBadge);
  const isFormOpen = useSlice(jobForm, (now) => now.newJobFormOpen);
  const Incoming = useRoomScreens().find(({ incomingOrders }) => incomingOrders)?.incomingOrders;
  useEffect(() => visitOrders(workspace), [workspace]);

  if (subTab === 'manual' && isFormOpen) return <JobForm />;
  const open = (businessOrdersSubTab: OrdersSubTab) => {
    orders.change(workspace, { businessOrdersSubTab });
    if (businessOrdersSubTab === 'incoming') {
      jobRequests.change(workspace, { incomingOrdersBadge: 0 });
    }
  };
  return (
    <View style={styles.fill}>
      <View style={styles.tabs}>
        <Segments<OrdersSubTab>
          segments={[
            { value: 'manual', label: 'New Order' },
            ...(Incoming
              ? [
                  {
                    value: 'incoming',
                    label: 'Incoming Orders',
                    count: badge,
                    isNew: true,
                  } as const,
                ]
              : []),
            { value: 'jobs', label: 'Existing Jobs' },
          ]}
          selected={subTab}
          onSelect={open}
        />
      </View>
      {subTab === 'manual' && <NewJob />}
      {subTab === 'incoming' && Incoming && <Incoming />}
      {subTab === 'jobs' && <JobList />}
    </View>
  );
}

function NewJob() {
  const workspace = useWorkspace();
  const begin = () => {
    const form = jobForm.of(workspace);
    if (!hasUnfinishedJob(form)) return openJobForm(workspace);
    const whose = form.clientName ? ` for ${form.clientName}` : '';
    workspaceAlert(
      workspace,
      'info',
      'Unfinished Job',
      `There is a job${whose} in the form. Go on with it, or begin a new one?${
        form.savedDraftOrder ? ' The saved draft stays in your list of jobs.' : ''
      }`,
      [
        {
          text: 'Begin New',
          style: 'cancel',
          onPress: () => {
            resetJobForm(workspace);
            openJobForm(workspace);
          },
        },
        { text: 'Go On', onPress: () => openJobForm(workspace) },
      ],
    );
  };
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
        <Button icon="add" label="Create New Job" onPress={begin} />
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
