/*
 * Builds the client's start page from three counted slices: orders, sent requests and own
 * measurements. Each slice is read with useSlice and handed to useCount with its loader, and the
 * results become tappable figures. The buttons below lead to tabs of the workspace, and other
 * parts of the program can add their own sections through the room screens. Nothing is changed
 * here except which tab is open.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { ownMeasurements, ownMeasurementsLoader } from '../../clients/measurements/ownMeasurements';
import { clientOrders, clientOrdersLoader } from '../../orders/clientOrders';
import { jobRequests, sentRequestsLoader } from '../../requests/jobRequests';
import { openTab } from '../../workspace/frame';
import { Figures } from '../../workspace/screens/Figures';
import { useRoomScreens } from '../../workspace/screens/roomScreens';
import { useCount } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import type { BrovikTabKey } from '../../workspace/tabs';
import { ClientNews } from './ClientNews';

/** Where clients begin. */
export function ClientHomeScreen() {
  const workspace = useWorkspace();
  const all = useSlice(clientOrders, (now) => now.clientOrders);
  // Delivered orders are left out of the figure, though the whole list still goes to useCount
  // beside it. With three orders of which one is delivered, the number passed on is 2.
  const open = all.filter(({ status }) => status !== 'delivered').length;
  const orders = useCount(clientOrdersLoader, all, open);
  const requests = useCount(
    sentRequestsLoader,
    useSlice(jobRequests, (now) => now.sentRequests),
  );
  const measurements = useSlice(ownMeasurements, (now) => now.individualMeasurements);
  // A measurement counts as taken once its value holds something other than spaces. String() lets
  // numbers and texts pass the same test, so 0 counts as taken, while an empty text or one of
  // blanks does not.
  const taken = measurements.filter(({ value }) => String(value).trim()).length;
  const measured = useCount(ownMeasurementsLoader, measurements, taken);
  // A room without a client section yields an empty array, which flatMap drops, so the list holds
  // nothing but components to render. They are keyed by their index, which fits as long as the
  // rooms keep their order between renders.
  const sections = useRoomScreens().flatMap(({ clientHomeSection }) => clientHomeSection ?? []);
  // Returns a handler instead of opening the tab at once: openIn('requests') runs while rendering,
  // openTab not before the press. The parameter type lets the compiler refuse a tab that does not
  // exist.
  const openIn = (tab: BrovikTabKey) => () => openTab(workspace, tab);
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
      <Figures
        figures={[
          { label: 'My Orders', value: orders, onPress: openIn('myOrders') },
          { label: 'Requests', value: requests, onPress: openIn('requests') },
          { label: 'Measurements', value: measured, onPress: openIn('measurements') },
        ]}
      />
      <Button icon="search" label="Find Tailor" onPress={openIn('findTailor')} />
      <ButtonRow>
        <Button kind="quiet" label="My Requests" onPress={openIn('requests')} />
        <Button kind="quiet" label="My Orders" onPress={openIn('myOrders')} />
        <Button kind="quiet" label="Measurements" onPress={openIn('measurements')} />
        <Button kind="quiet" label="My Invoices" onPress={openIn('clientInvoices')} />
      </ButtonRow>
      {sections.map((Section, index) => (
        <Section key={index} />
      ))}
      <Card style={styles.card}>
        <CardTitle>Next Step</CardTitle>
        <Text color="softText">
          Use Find Tailor when you are ready to send your style, measurements, and TRYON notes to a
          tailor.
        </Text>
      </Card>
    </WorkspacePage>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
