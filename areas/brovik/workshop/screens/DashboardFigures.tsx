/*
 * Provides the two number cards of the dashboard: how many clients, orders and works there are,
 * and how much was invoiced, paid and is still outstanding. Each card reads its slices itself and
 * takes no props, so it can be placed anywhere inside the workspace. The loaders are passed along
 * to tell a real zero from data that has not arrived. Tapping a count or the invoices row opens
 * the matching tab.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { CardParts } from '@/ui/records/CardParts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, spacing, useColors } from '@/ui/theme';
import { clientBook, clientBookLoader } from '../../clients/book/clientBook';
import { orders, ordersLoader } from '../../orders/orders';
import { proformas, proformasLoader } from '../../orders/proformas';
import { formatAmount } from '../../records/money/formatAmount';
import { catalog, catalogLoader } from '../../showcase/catalog';
import { openTab } from '../../workspace/frame';
import { useCount, useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { billingOf } from '../reports';

/** How many clients, orders and works there are. */
export function Counts() {
  const workspace = useWorkspace();
  const colors = useColors();
  const clients = useSlice(clientBook, (now) => now.clients);
  const jobs = useSlice(orders, (now) => now.orders);
  const works = useSlice(catalog, (now) => now.catalog);
  // The counts are taken here and not inside the map below, so the hooks run in the same order on
  // every render. The as const keeps each tab a literal, which openTab needs to accept it, instead
  // of widening it to string.
  const others = [
    { label: 'Orders', tab: 'businessOrders', count: useCount(ordersLoader, jobs) },
    { label: 'Catalog', tab: 'catalog', count: useCount(catalogLoader, works) },
  ] as const;
  // Each cell paints itself in the surface colour over a container in the border colour. The gaps
  // of 1 between the cells let that container show through as thin dividing lines, so a cell
  // without this background would turn into a block of border colour.
  const surface = { backgroundColor: colors.surface };
  return (
    <Card padded={false}>
      <View style={[styles.counts, { backgroundColor: colors.border }]}>
        <Touchable
          onPress={() => openTab(workspace, 'clients')}
          style={[styles.cell, styles.clients, surface]}
        >
          <Text variant="label" color="softText">
            Clients
          </Text>
          <View>
            <Text variant="display" accessibilityRole="none">
              {useCount(clientBookLoader, clients)}
            </Text>
            <Text variant="caption" color="mutedText">
              Active in your book
            </Text>
          </View>
        </Touchable>
        <View style={styles.beside}>
          {others.map(({ label, tab, count }) => (
            <Touchable
              key={label}
              onPress={() => openTab(workspace, tab)}
              style={[styles.cell, styles.count, surface]}
            >
              <Text variant="label" color="softText">
                {label}
              </Text>
              <Text variant="figure">{count}</Text>
            </Touchable>
          ))}
        </View>
      </View>
    </Card>
  );
}

/** What clients were asked to pay, and have paid. */
export function Billing() {
  const workspace = useWorkspace();
  const invoices = useSlice(proformas, (now) => now.businessProformas);
  // While this is false, the count and the amounts appear as a dash, so that nobody takes a zero
  // from an unloaded list for the state of the business.
  const isKnown = useIsKnown([proformasLoader], invoices);
  // The sums come from the same helper module as the reports, so a change to billingOf shows up
  // here too.
  const { count, invoiced, paid, outstanding } = billingOf(invoices);
  // Label, amount and an optional text colour. Outstanding turns urgent only above zero: 250 left
  // to pay is highlighted, while 0 or a negative amount keeps the default colour. The label is
  // also the key of its column.
  const amounts: [label: string, amount: number, color?: keyof Colors][] = [
    ['Invoiced', invoiced],
    ['Paid', paid],
    ['Outstanding', outstanding, outstanding > 0 ? 'urgent' : undefined],
  ];
  return (
    <CardParts>
      <Touchable onPress={() => openTab(workspace, 'invoices')} style={styles.invoices}>
        <Text variant="label" color="softText" style={styles.fill}>
          Invoices
        </Text>
        <Text variant="strong">{isKnown ? count : '—'}</Text>
        <Icon name="chevron-forward" size={18} color="mutedText" />
      </Touchable>
      <View style={styles.billing}>
        <SectionLabel>Billing Overview</SectionLabel>
        <View style={styles.amounts}>
          {amounts.map(([label, amount, color]) => (
            <View key={label} accessible style={styles.amount}>
              <Text variant="strong" color={color}>
                {isKnown ? formatAmount(amount) : '—'}
              </Text>
              <Text variant="caption" color="mutedText">
                {label}
              </Text>
            </View>
          ))}
        </View>
      </View>
    </CardParts>
  );
}

/**
 * Two cells with a basis of 45% share one line and grow to fill it. The three amounts start from
 * the width of their text, at least 30% each, and wrap when a long sum needs more room. The
 * invoices row is at least 44 high for touch, but its margins of -10 above and below let it take
 * up just 24 in the card.
 */
const styles = StyleSheet.create({
  counts: { flexDirection: 'row', gap: 1 },
  beside: { flexGrow: 1, flexBasis: '45%', gap: 1 },
  cell: { paddingVertical: spacing.snug, paddingHorizontal: spacing.medium },
  clients: { flexGrow: 1, flexBasis: '45%', justifyContent: 'space-between', gap: spacing.small },
  // A long number goes below its label in large letters.
  count: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  fill: { flex: 1 },
  // As high as a finger needs, together with the padding of its part of the card.
  invoices: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 44,
    marginVertical: -10,
  },
  billing: { gap: spacing.small },
  amounts: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  amount: { flexGrow: 1, minWidth: '30%' },
});
