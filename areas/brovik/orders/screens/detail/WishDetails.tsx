/*
 * Shows the construction, fabric, notes and measurements of a garment, with the same card for
 * tailor and client. The facts are taken from the order, while two other slices serve just to tell
 * whether its measurements have been overtaken. Each side has its own warning: the tailor's comes
 * from the client book, the client's from their own measurements. Neither warning changes the
 * measurements that are shown.
 */
import { StyleSheet } from 'react-native';

import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { clientBook } from '../../../clients/book/clientBook';
import { areOutdated, ownMeasurements } from '../../../clients/measurements/ownMeasurements';
import type { BrovikOrder } from '../../../records/work/orders';
import { constructionFacts, fabricFacts, measurementFacts } from '../../../requests/wishFacts';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { isNewer, isOver } from '../../orderFacts';

/** How the garment is to be made, for both sides: what the client has asked for, or the tailor has written down. */
export function WishDetails({ order }: { order: BrovikOrder }) {
  // True when the client book has this order's client with a measuredAt that isNewer finds newer
  // than the order. A client who isn't in the book gives false, so no warning appears.
  const hasNewer = useSlice(clientBook, ({ clients }) =>
    clients.some(({ id, measuredAt }) => id === order.clientId && isNewer(measuredAt, order)),
  );
  const { me } = useWorkspace();
  // Asks first whether the viewer is the order's client, then whether the order is still going,
  // and compares measurements last. A finished order gets no warning, since a change would no
  // longer matter to it.
  const isOutdated = useSlice(
    ownMeasurements,
    (now) => order.clientUid === me && !isOver(order) && areOutdated(order.measurements, now),
  );
  const measurements = measurementFacts(order);
  // An empty text is skipped below together with its label, so there is no heading without words.
  const notes = [
    { label: 'FIT AND STYLING', text: order.tryonNote },
    { label: 'ADDITIONAL NOTES', text: order.clientNote },
  ];
  // Both warnings sit inside the measurements block. An order without measurements shows neither,
  // even when hasNewer or isOutdated is true.
  return (
    <Card style={styles.card}>
      <CardTitle>Garment</CardTitle>
      <Facts tight facts={constructionFacts(order)} />
      <SectionLabel style={styles.label}>FABRIC</SectionLabel>
      <Facts tight facts={fabricFacts(order)} />
      {notes.map(
        ({ label, text }) =>
          text !== '' && (
            <Text key={label} selectable>
              <Text variant="overline" color="mutedText">{`${label}\n`}</Text>
              {text}
            </Text>
          ),
      )}
      {measurements.length > 0 && (
        <>
          <SectionLabel style={styles.label}>MEASUREMENTS SENT BY THE CLIENT</SectionLabel>
          <Facts tight facts={measurements} />
          {hasNewer && (
            <Text variant="note" color="warning">
              You have measured this client since. Those measurements are in their profile.
            </Text>
          )}
          {isOutdated && (
            <Text variant="note" color="warning">
              You have changed your measurements since. The tailor doesn’t have the new ones: send a
              message if they should count.
            </Text>
          )}
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.small },
  label: { marginTop: spacing.small },
});
