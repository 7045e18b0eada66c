/*
 * Shows the production board as one scrolling list: each stage's heading, then its orders, with
 * the totals and the tailor form as the list's header. The orders slice is narrowed to the jobs
 * made here, grouped into columns and then flattened into rows, and each step is memoized on the
 * one before. The tailor form and the order cards never call each other: the form writes to the
 * assignment slice, and a card's button then assigns for its own order. Until the orders are known
 * the list stays empty and the cards with totals are held back, so that zeros are not taken for
 * facts.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { dayOf, typedDay } from '@/base/dates';
import { counted } from '@/base/inWords';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { FieldGroup, FieldRow, PromptField } from '@/ui/forms/FieldGroup';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { RevealingRow } from '@/ui/RevealingRow';
import { Pill } from '@/ui/records/Pill';
import { SteadyList } from '@/ui/SteadyList';
import { ownDirection, Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { labelOfStatus } from '../../orders/orderFacts';
import { orders, ordersLoader } from '../../orders/orders';
import { StatusChip } from '../../orders/screens/StatusChip';
import { colorOfStatus } from '../../orders/screens/statusColors';
import { changeOrderStatus } from '../../orders/statuses';
import { formatDayMonthYear } from '../../records/work/orderDates';
import type { BrovikOrder } from '../../records/work/orders';
import { Figures } from '../../workspace/screens/Figures';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { assignTypedTailor } from '../assign';
import { type BoardColumn, boardOf, boardStages, madeHere, productionFigures } from '../production';
import { assignment } from '../staff';
import { ProgressBar } from './ProgressBar';

/**
 * A row holds either a column or an order, with no separate tag: the list tells them apart by
 * whether 'order' is present. A third kind of row would need its own test in both getItemType and
 * renderItem.
 */
type Row = { key: string } & ({ column: BoardColumn } | { order: BrovikOrder });

/**
 * Puts each heading directly before its orders. Two pending orders and an empty cutting stage give
 * four rows: pending, order, order, cutting. A stage without orders keeps its heading. Headings
 * are keyed by status and cards by order id, so the same order must not appear in two columns.
 */
const rowsOf = (columns: readonly BoardColumn[]): Row[] =>
  columns.flatMap((column) => [
    { key: column.status, column },
    ...column.orders.map((order) => ({ key: order.id, order })),
  ]);

/** All jobs by stage, who works on them, and how far the business has come. */
export function ProductionQueueScreen() {
  const everything = useSlice(orders, (now) => now.orders);
  // Memoized because the rows and the figures depend on this array by identity. A fresh array on
  // each render would make both be worked out again.
  const all = useMemo(() => madeHere(everything), [everything]);
  const rows = useMemo(() => rowsOf(boardOf(all)), [all]);
  // Tells an empty business from one whose orders have not arrived yet; both have an empty array
  // here.
  const isKnown = useIsKnown([ordersLoader], all);
  // The item type keeps headings and cards apart for a list that reuses row views, as their
  // layouts have nothing in common. Taps must persist because a tailor is typed in the header and
  // then assigned by a button on a card: by default the first tap with the keyboard open would
  // only close it.
  return (
    <SteadyList
      data={isKnown ? rows : []}
      keyExtractor={({ key }) => key}
      getItemType={(row) => ('order' in row ? 'order' : 'column')}
      renderItem={({ item }) =>
        'order' in item ? <OrderCard order={item.order} /> : <ColumnHead column={item.column} />
      }
      ListHeaderComponent={<Overview all={all} isKnown={isKnown} />}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.page}
    />
  );
}

/**
 * The top of the list, which scrolls away with it. It gets the already narrowed orders, so its
 * totals count the same jobs as the board. The assign form is drawn even before the orders are
 * known, since typing a tailor does not depend on them.
 */
function Overview({ all, isKnown }: { all: readonly BrovikOrder[]; isKnown: boolean }) {
  // One pass of productionFigures feeds the pill, the figures, the completion card and the
  // workload, so that the numbers cannot contradict each other.
  const figures = useMemo(() => productionFigures(all), [all]);
  const { total, completion, workload } = figures;
  // Unassigned gets the pending color only when it is above zero, so a fully assigned board has no
  // highlighted figure. In the workload list the key and label are taken out and the rest of the
  // entry is kept as load, whose total stands both in the caption and as the large number.
  return (
    <View style={styles.overview}>
      <View style={styles.head}>
        <View style={styles.fill}>
          <Text variant="title">Production Queue</Text>
          <Text variant="note" color="mutedText">
            Assign tailors, monitor workload, and move jobs to delivery
          </Text>
        </View>
        {isKnown && <Pill label={counted(total, 'Job')} />}
      </View>
      <RecordsStatus
        loader={ordersLoader}
        records={all}
        empty={{ icon: 'construct-outline', title: 'No jobs yet' }}
      />
      <Figures
        isKnown={isKnown}
        figures={[
          { label: 'Total Jobs', value: total },
          { label: 'In Progress', value: figures.active },
          { label: 'Ready', value: figures.ready },
          { label: 'Completion', value: `${completion}%` },
          { label: 'Assigned', value: figures.assigned },
          {
            label: 'Unassigned',
            value: figures.unassigned,
            color: figures.unassigned ? 'pending' : undefined,
          },
        ]}
      />
      {isKnown && (
        <Card style={styles.card}>
          <View style={styles.head}>
            <Text variant="strong" style={styles.fill}>
              Production Completion
            </Text>
            <Text variant="strong">{`${completion}%`}</Text>
          </View>
          <ProgressBar percent={completion} />
          <View style={styles.counts}>
            {[
              `Pending: ${figures.pending}`,
              `Active: ${figures.active}`,
              `Delivered: ${figures.delivered}`,
            ].map((count) => (
              <Text key={count} variant="caption" color="mutedText">
                {count}
              </Text>
            ))}
          </View>
        </Card>
      )}
      <AssignPanel />
      {isKnown && (
        <Card style={styles.card}>
          <CardTitle>Staff Workload</CardTitle>
          {!workload.length && (
            <Text variant="note" color="mutedText">
              No workload data yet
            </Text>
          )}
          {workload.map(({ key, label, ...load }) => (
            <View key={key} style={styles.head}>
              <Avatar name={label} seed={key} size={40} />
              <View style={styles.fill}>
                <Text variant="strong" numberOfLines={1} style={ownDirection}>
                  {label}
                </Text>
                <Text variant="caption" color="mutedText">
                  {`${load.total} job(s) · ${load.active} active · ${load.ready} ready · ${load.delivered} delivered`}
                </Text>
              </View>
              <Text variant="heading" accessibilityRole="none">
                {load.total}
              </Text>
            </View>
          ))}
        </Card>
      )}
    </View>
  );
}

/**
 * Has no button of its own. Each keystroke goes into the assignment slice, and a card hands over
 * only its order's id, so the typed tailor has to reach the assignment through that shared state.
 * One entry can therefore serve several cards in a row for as long as the slice keeps it.
 */
function AssignPanel() {
  const workspace = useWorkspace();
  const { tailorName, tailorId } = useSlice(assignment, (now) => now);
  return (
    <Card style={styles.card}>
      <CardTitle>Assign / Reassign Tailor</CardTitle>
      <FieldGroup>
        <FieldRow>
          <PromptField
            prompt="Tailor name"
            value={tailorName}
            onChangeText={(text) => assignment.change(workspace, { tailorName: text })}
          />
          <PromptField
            prompt="Tailor ID / Staff code"
            autoCapitalize="characters"
            value={tailorId}
            onChangeText={(text) => assignment.change(workspace, { tailorId: text })}
          />
        </FieldRow>
      </FieldGroup>
      <Text variant="caption" color="mutedText">
        Enter tailor details, then tap Assign on any production job card.
      </Text>
    </Card>
  );
}

/**
 * Keyed by order status. Partial makes a lookup possibly undefined for the type checker, so the
 * heading has to supply a fallback icon; a new stage then shows the information icon until it gets
 * an entry here.
 */
const icons: Partial<Record<string, IconName>> = {
  pending: 'time-outline',
  assigned: 'person-outline',
  measurement_confirmed: 'resize-outline',
  cutting: 'cut-outline',
  sewing: 'construct-outline',
  embroidery: 'flower-outline',
  fitting: 'body-outline',
  finishing: 'sparkles-outline',
  quality_check: 'checkmark-done-outline',
  ready: 'bag-check-outline',
  delivered: 'home-outline',
};

/**
 * The column's orders are renamed on the way in, as orders already names the slice imported above.
 */
function ColumnHead({ column: { status, label, orders: listed } }: { column: BoardColumn }) {
  // Zero changes the tile's tint, the caption and the number's color together, which lets empty
  // stages recede without leaving the board.
  const count = listed.length;
  return (
    <View style={[styles.head, styles.column]}>
      <IconTile
        round
        icon={icons[status] ?? 'information-circle-outline'}
        tint={count ? 'mint' : 'slate'}
      />
      <View style={styles.fill}>
        <Text variant="strong">{label}</Text>
        <Text variant="caption" color="mutedText">
          {count ? `${count} order(s)` : '0 order(s) · No orders in this stage'}
        </Text>
      </View>
      <Text variant="heading" accessibilityRole="none" color={count ? 'text' : 'mutedText'}>
        {count}
      </Text>
    </View>
  );
}

/**
 * One job with its tailor, its dates and a chip for each stage. Neither action changes anything
 * locally: both send the order id to the workspace, and the card moves to another column when the
 * slice delivers the order with its new status.
 */
function OrderCard({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const { id, status, assignedTailorName, assignedTailorId, assignedAt } = order;
  // The name wins over the staff code, and either one alone counts as assigned. The button's
  // wording and the Tailor fact both follow from this value.
  const tailor = assignedTailorName || assignedTailorId;
  // A fact with an empty value is left out when drawn, so an order never assigned has no Assigned
  // line. Tailor is the exception, as it always has text. The color of that text is chosen by
  // comparing it with 'Unassigned', so the word must be changed in both places.
  const facts = [
    ['Tailor', tailor || 'Unassigned'],
    ['Assigned', assignedAt && typedDay(dayOf(assignedAt))],
    ['Due', formatDayMonthYear(order.dueDate)],
    ['Fitting', formatDayMonthYear(order.fittingDate)],
  ];
  // The row is given the index of the current stage, here the position of its chip: a status that
  // is third in boardStages gives 2. A status outside the board would give -1 and leave no chip
  // chosen. Spreading the stage hands the chip its fields, and the chosen state is set after the
  // spread so that it takes precedence.
  return (
    <Card style={styles.order}>
      <View style={styles.head}>
        <Text variant="caption" color="mutedText" style={styles.fill}>
          {order.serialNo || 'ORDER'}
        </Text>
        <Pill label={labelOfStatus(status)} color={colorOfStatus(status)} />
      </View>
      <Text variant="strong" numberOfLines={1} style={ownDirection}>
        {order.clientName || 'Client'}
      </Text>
      {order.description !== '' && (
        <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
          {order.description}
        </Text>
      )}
      <View style={styles.facts}>
        {facts.map(
          ([label, value]) =>
            value && (
              <Text key={label} variant="note" color="mutedText" style={styles.fact}>
                {`${label}: `}
                <Text variant="label" color={value === 'Unassigned' ? 'pending' : 'text'}>
                  {value}
                </Text>
              </Text>
            ),
        )}
      </View>
      <Button
        compact
        kind="quiet"
        label={tailor ? 'Reassign Tailor' : 'Assign Tailor'}
        accessibilityLabel={`${tailor ? 'Reassign' : 'Assign'} tailor for ${order.serialNo}`}
        onPress={() => void assignTypedTailor(workspace, id)}
      />
      <RevealingRow
        accessibilityRole="radiogroup"
        chosen={boardStages.findIndex((stage) => stage.status === status)}
        style={styles.stages}
        contentContainerStyle={styles.chips}
      >
        {boardStages.map((stage) => (
          <StatusChip
            key={stage.status}
            {...stage}
            isChosen={stage.status === status}
            onPress={() => void changeOrderStatus(workspace, id, stage.status)}
          />
        ))}
      </RevealingRow>
    </Card>
  );
}

/**
 * Facts stand two on a line at 50% each, so the space between them is padding inside the fact: a
 * column gap would make the pair wider than the line and wrap it. The negative margin of the
 * stages and the padding of the chips must stay equal, or the first chip no longer lines up with
 * the text above it.
 */
const styles = StyleSheet.create({
  page: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.large },
  overview: { gap: spacing.snug, paddingTop: spacing.medium },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  card: { gap: spacing.snug },
  counts: { flexDirection: 'row', justifyContent: 'space-between' },
  column: { paddingTop: spacing.medium, paddingBottom: spacing.snug },
  order: { gap: spacing.small, marginBottom: spacing.snug },
  facts: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.tiny },
  fact: { width: '50%', paddingRight: spacing.small },
  // Reaches the card's edges, so that the chips go under them.
  stages: { marginHorizontal: -spacing.medium },
  chips: { gap: spacing.small, paddingHorizontal: spacing.medium },
});
