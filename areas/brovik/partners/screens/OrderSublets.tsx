/*
 * Shows the sublets that belong to an order, whether their return is still awaited, and a button
 * to start another one. The children are picked from the shared sublets slice, and the number
 * still out decides the overline, its colour and the note. The button puts the order on the sublet
 * desk. The test for it, mayBeSublet, also filters the list of eligible orders in Sections, so a
 * change to it shows in both places.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikOrder } from '../../records/work/orders';
import { isMarketPurchase } from '../../requests/terms';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { pickOrderForSublet } from '../subletDesk';
import { awaitsReturn, childSubletsOf, sublets } from '../sublets';
import { ChildSubletCard } from './ChildSubletCard';

/** Garments of the market are made already. */
export const mayBeSublet = (order: BrovikOrder): boolean =>
  !['cancelled', 'delivered'].includes(order.status) && !isMarketPurchase(order);

/**
 * Used only while something is still out. The usual note speaks of moving the order on to Ready or
 * Delivered, which makes no sense for a cancelled one.
 */
const cancelledNote =
  'The order is cancelled, and the businesses that have a part of it know. Agree with them on what is done and owed.';

/** By the number of sublets that are still out. */
const returnNote = (out: number): string =>
  out
    ? `${out} child Sublet${out === 1 ? '' : 's'} must be returned and approved before the parent Order can move to Ready or Delivered.`
    : 'All child Sublets are approved/completed or otherwise closed. The originating T/B may continue the parent Order workflow.';

/** The parts of an order that others work on. */
export function OrderSublets({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const all = useSlice(sublets, (now) => now.sublets);
  const children = childSubletsOf(all, order);
  const out = children.filter(awaitsReturn).length;
  // With three children of which one is out, a cancelled order gets the cancelled note, and
  // another order reads "1 child Sublet must be returned". With none out, both get the text that
  // all is closed. An order without children shows neither, as the card has its own line for that.
  const note = out && order.status === 'cancelled' ? cancelledNote : returnNote(out);
  // The button depends on the order alone, not on its children. A delivered or cancelled order
  // therefore keeps its cards and loses just the way to add one.
  return (
    <>
      <Card style={styles.card}>
        <View style={styles.head}>
          <CardTitle style={styles.fill}>Sublets</CardTitle>
          <Pill label={String(children.length)} color={children.length ? 'accent' : undefined} />
        </View>
        <Text variant="note" color="mutedText">
          Child production agreements linked to this Order.
        </Text>
        {children.length > 0 && (
          <Text variant="overline" color={out ? 'pending' : 'done'} style={styles.state}>
            {out ? 'RETURN APPROVAL PENDING' : 'RETURN CONTROL CLEAR'}
          </Text>
        )}
        <Text variant="note" color="softText">
          {children.length ? note : 'No child Sublets are linked to this Order yet.'}
        </Text>
      </Card>
      {children.map((sublet) => (
        <ChildSubletCard key={sublet.id} sublet={sublet} />
      ))}
      {mayBeSublet(order) && (
        <Button
          kind="quiet"
          icon="git-network-outline"
          label="Sublet Job"
          onPress={() => pickOrderForSublet(workspace, order.id)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.tiny },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  state: { marginTop: spacing.small },
});
