import { StyleSheet } from 'react-native';

import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Wish } from '../../../records/work/wish';
import { constructionFacts, fabricFacts, measurementFacts } from '../../../requests/wishFacts';

/** How the garment is to be made, for both sides: what the client has asked for, or the tailor has written down. */
export function WishDetails({ order }: { order: Wish }) {
  const measurements = measurementFacts(order);
  const notes = [
    { label: 'FIT AND STYLING', text: order.tryonNote },
    { label: 'ADDITIONAL NOTES', text: order.clientNote },
  ];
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
          <SectionLabel style={styles.label}>MEASUREMENTS</SectionLabel>
          <Facts tight facts={measurements} />
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.small },
  label: { marginTop: spacing.small },
});
