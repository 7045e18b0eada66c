import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Cell, Cells } from '@/ui/records/Cells';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { ownMeasurements } from '../../clients/measurements/ownMeasurements';
import { clientOrders } from '../../orders/clientOrders';
import { jobRequests } from '../../requests/jobRequests';
import { openTab } from '../../workspace/frame';
import { useRoomScreens } from '../../workspace/screens/roomScreens';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import type { BrovikTabKey } from '../../workspace/tabs';
import { ClientNews } from './ClientNews';

/** Where clients begin. */
export function ClientHomeScreen() {
  const workspace = useWorkspace();
  const orders = useSlice(
    clientOrders,
    (now) => now.clientOrders.filter(({ status }) => status !== 'delivered').length,
  );
  const requests = useSlice(jobRequests, (now) => now.sentRequests.length);
  const measured = useSlice(
    ownMeasurements,
    (now) => now.individualMeasurements.filter(({ value }) => String(value).trim()).length,
  );
  const sections = useRoomScreens().flatMap(({ clientHomeSection }) => clientHomeSection ?? []);
  const open = (tab: BrovikTabKey) => () => openTab(workspace, tab);
  return (
    <WorkspacePage>
      <Card style={styles.card}>
        <View style={styles.head}>
          <Text variant="title" style={styles.fill}>
            My Tailoring
          </Text>
          <Pill label="CLIENT" color="accent" />
        </View>
        <Text color="softText">
          Preview styles, manage measurements, find tailors, and follow your tailoring requests.
        </Text>
      </Card>
      <ClientNews />
      <Cells>
        <Cell large label="My Orders" value={orders} onPress={open('myOrders')} />
        <Cell large label="Requests" value={requests} onPress={open('requests')} />
        <Cell wide large label="Measurements" value={measured} onPress={open('measurements')} />
      </Cells>
      <ButtonRow>
        <Button kind="quiet" label="My Requests" onPress={open('requests')} />
        <Button kind="quiet" label="My Orders" onPress={open('myOrders')} />
        <Button kind="quiet" label="Measurements" onPress={open('measurements')} />
        <Button kind="quiet" label="My Invoices" onPress={open('clientInvoices')} />
      </ButtonRow>
      {sections.map((Section, index) => (
        <Section key={index} />
      ))}
      <Card style={styles.card}>
        <Text variant="heading">Next Step</Text>
        <Text color="softText">
          Use Find Tailor when you are ready to send your style, measurements, and TRYON notes to a
          tailor.
        </Text>
        <Button label="Find Tailor" onPress={open('findTailor')} />
      </Card>
    </WorkspacePage>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
