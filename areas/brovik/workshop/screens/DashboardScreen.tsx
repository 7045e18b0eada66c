/*
 * Lays out the owner's dashboard: what needs attention, the counts and billing, shortcuts to the
 * tools, orders by stage, and a few orders and works. The screen itself reads orders and the
 * catalog only for the last two lists, which disappear when empty; the other parts subscribe to
 * the slices they need. All of it is for looking and moving on, as presses open a tab, the client
 * list or an order, and no record is edited here.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { sharedFileAddress } from '@/server/storageDownloads';
import { Card } from '@/ui/Card';
import { CountBadge } from '@/ui/CountBadge';
import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { SmallPicture } from '@/ui/SmallPicture';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import { showAllClients } from '../../clients/book/clientForm';
import { openJob } from '../../orders/beginJob';
import { titleOf } from '../../orders/orderFacts';
import { orders, ordersLoader } from '../../orders/orders';
import { OrderPill } from '../../orders/screens/OrderPill';
import type { BrovikCatalogItem } from '../../records/showcase/catalogue';
import { catalog } from '../../showcase/catalog';
import { openTab } from '../../workspace/frame';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import type { BrovikTabKey } from '../../workspace/tabs';
import { isUrgent } from '../actionCenter';
import { isGivenUp } from '../reports';
import { Billing, Counts } from './DashboardFigures';
import { ProgressBar } from './ProgressBar';
import { actionLoaders, useActionItems } from './useActionItems';

/** The business at a glance. */
export function DashboardScreen() {
  const workspace = useWorkspace();
  // The first three orders are shown in the order the slice holds them, without sorting here, so
  // what counts as latest is decided where the slice is filled. The same goes for the three works.
  const jobs = useSlice(orders, (now) => now.orders);
  const works = useSlice(catalog, (now) => now.catalog);
  // Makes a press handler for a tab. The Clients tool does not use it but goes through
  // showAllClients, so that entry depends on its tab key being 'clients'.
  const open = (tab: BrovikTabKey) => () => openTab(workspace, tab);
  return (
    <WorkspacePage>
      <View style={styles.row}>
        <View style={styles.fill}>
          <SectionLabel>Brovik Manager</SectionLabel>
          <Text variant="title">
            The{' '}
            <Text variant="title" color="pending" accessibilityRole="none">
              Atelier
            </Text>
          </Text>
          <Text variant="note" color="mutedText">
            Fashion business cockpit
          </Text>
        </View>
        <IconTile round icon="cut-outline" color="pending" size={48} />
      </View>
      <ActionRequired />
      <Counts />
      <Billing />
      <SectionLabel>Studio Tools</SectionLabel>
      <View style={styles.tools}>
        {tools.map(({ label, icon, tab }, index) => (
          <Tool
            key={label}
            label={label}
            icon={icon}
            isMain={index === 0}
            onPress={tab === 'clients' ? () => showAllClients(workspace) : open(tab)}
          />
        ))}
      </View>
      <ProductionSnapshot />
      {jobs.length > 0 && (
        <>
          <Titled title="Latest Orders" action="View All" onPress={open('businessOrders')} />
          <Card padded={false}>
            {jobs.slice(0, 3).map((order, index) => (
              <ListRow
                key={order.id}
                inset
                shortNote
                separator={index > 0}
                title={order.clientName || 'Client'}
                note={order.description || titleOf(order)}
                trailing={<OrderPill order={order} />}
                onPress={() => openJob(workspace, order)}
              />
            ))}
          </Card>
        </>
      )}
      {works.length > 0 && (
        <>
          <Titled title="Showroom Highlights" action="Open" onPress={open('catalog')} />
          <View style={styles.works}>
            {works.slice(0, 3).map((work) => (
              <Work key={work.id} {...work} />
            ))}
          </View>
        </>
      )}
    </WorkspacePage>
  );
}

interface TitledProps {
  title: string;
  action: string;
  onPress: () => void;
}

/**
 * A section heading with a text link at its end. The spoken label joins both, as in "Latest
 * Orders: View All", because a bare "Open" would not tell a screen reader user what opens. The
 * hitSlop widens the touch area around the small text without moving the layout.
 */
const Titled = ({ title, action, onPress }: TitledProps) => (
  <View style={styles.row}>
    <SectionLabel style={styles.fill}>{title}</SectionLabel>
    <Touchable accessibilityLabel={`${title}: ${action}`} hitSlop={14} onPress={onPress}>
      <Text variant="label" color="accent">
        {action}
      </Text>
    </Touchable>
  </View>
);

/**
 * One work of the showroom, for display and not pressable. The caller spreads a whole catalogue
 * item into it, of which it uses three fields.
 */
function Work({ image, title, category }: Pick<BrovikCatalogItem, 'image' | 'title' | 'category'>) {
  const colors = useColors();
  // When this gives no address, the square shows a shirt icon on the surface colour, so the row
  // keeps its shape for works without a picture.
  const source = sharedFileAddress(image);
  return (
    <View accessible style={styles.work}>
      <View style={[styles.picture, { backgroundColor: colors.surface }]}>
        {source ? (
          <SmallPicture address={source} style={styles.picture} />
        ) : (
          <Icon name="shirt-outline" size={28} color="mutedText" />
        )}
      </View>
      <Text variant="label" numberOfLines={1}>
        {title}
      </Text>
      <Text variant="caption" color="mutedText" numberOfLines={1}>
        {category || 'General'}
      </Text>
    </View>
  );
}

/**
 * The panel that sums up open action items and leads to the notifications tab. It lists the first
 * three, while its text and badge count all of them: with five items of which two are urgent, it
 * says five, shows 2 in the badge and names three.
 */
function ActionRequired() {
  const workspace = useWorkspace();
  const colors = useColors();
  // Resolved items are dropped before anything is counted, so a list of nothing but resolved ones
  // reads as empty.
  const items = useActionItems().filter(({ lifecycleStatus }) => lifecycleStatus !== 'resolved');
  // Tells "Nothing requires attention" from "Not loaded yet" when there are no items. The hook
  // must stay on the left of the ||: on the right it would be skipped as soon as items exist, and
  // React needs the same hooks on every render.
  const isKnown = useIsKnown(actionLoaders) || items.length > 0;
  // Above zero, this also tints the whole panel with the urgent colour, even if the urgent items
  // are not among the three listed.
  const urgent = items.filter(isUrgent).length;
  const need = `${items.length} ${items.length === 1 ? 'item' : 'items'} need attention`;
  return (
    <Touchable
      onPress={() => openTab(workspace, 'notifications')}
      style={[
        styles.required,
        { backgroundColor: urgent ? translucent(colors.urgent, 0.14) : colors.surface },
      ]}
    >
      <View style={styles.row}>
        <View style={styles.fill}>
          <Text variant="strong">Action Required</Text>
          <Text variant="note" color="mutedText">
            {items.length ? need : isKnown ? 'Nothing requires attention' : 'Not loaded yet'}
          </Text>
        </View>
        <CountBadge count={urgent} color="urgent" />
      </View>
      {items.slice(0, 3).map((item) => (
        <View key={item.id} style={styles.row}>
          <View
            style={[
              styles.dot,
              { backgroundColor: isUrgent(item) ? colors.urgent : colors.accent },
            ]}
          />
          <Text variant="note" style={styles.fill}>
            {item.title}
          </Text>
          <Text variant="caption" color="mutedText">
            {item.sourceModule || 'BM'}
          </Text>
        </View>
      ))}
    </Touchable>
  );
}

/**
 * Order matters: the first tool is drawn as the main one in the accent colour. Labels serve as
 * keys and must differ, while two tools may share a tab.
 */
const tools: readonly { label: string; icon: IconName; tab: BrovikTabKey }[] = [
  { label: 'New Client', icon: 'person-add-outline', tab: 'clients' },
  { label: 'New Order', icon: 'add', tab: 'businessOrders' },
  { label: 'New Catalog', icon: 'images-outline', tab: 'catalog' },
  { label: 'Production', icon: 'construct-outline', tab: 'production' },
  { label: 'Measurements', icon: 'resize-outline', tab: 'measurements' },
  { label: 'Invoices', icon: 'receipt-outline', tab: 'invoices' },
];

interface ToolProps {
  label: string;
  icon: IconName;
  /**
   * Selects the accent background with its matching text colour, and a press feedback that fades
   * instead of changing the surface.
   */
  isMain: boolean;
  onPress: () => void;
}

function Tool({ label, icon, isMain, onPress }: ToolProps) {
  const colors = useColors();
  const color = isMain ? 'onAccent' : 'text';
  // Two checks with the same limit of 340 control different things. This one tightens the gap and
  // padding, while the window width below decides whether the button may grow beyond its half of
  // the line.
  const isNarrow = useIsNarrow(340);
  const { width } = useWindowDimensions();
  return (
    <Touchable
      feedback={isMain ? 'fade' : 'surface'}
      onPress={onPress}
      style={[
        styles.tool,
        isNarrow && styles.tight,
        width < 340 && styles.asWideAsNeeded,
        { backgroundColor: isMain ? colors.accent : colors.surface },
      ]}
    >
      <Icon name={icon} size={20} color={color} />
      <Text variant="label" color={color} maxFontSizeMultiplier={1.15} style={styles.label}>
        {label}
      </Text>
    </Touchable>
  );
}

/**
 * Pairs of the status stored in an order and the label shown for it, in the order the work passes
 * through them. An order with a status not listed here is counted in no row, though it still
 * belongs to the total.
 */
const stages = [
  ['pending', 'Pending'],
  ['in_progress', 'In Progress'],
  ['ready', 'Ready'],
  ['delivered', 'Delivered'],
] as const;

/**
 * Shows how many orders stand at each stage, as a number and as a bar. It reads the orders itself,
 * so it needs nothing from the screen around it.
 */
function ProductionSnapshot() {
  const jobs = useSlice(orders, (now) => now.orders);
  const isKnown = useIsKnown([ordersLoader], jobs);
  return (
    <>
      <SectionLabel>Production Snapshot</SectionLabel>
      <Card style={styles.stages}>
        {stages.map(([stage, label]) => {
          // Orders given up are left out of the count but stay in the total the bar is measured
          // against. With ten orders, two of them given up and four pending, the pending bar
          // stands at 4 / 10 * 100 = 40, and the four bars together reach at most 80. The check
          // for an empty list below prevents 0 / 0, which would hand the bar NaN.
          const count = jobs.filter((job) => job.status === stage && !isGivenUp(job)).length;
          return (
            <View key={stage} accessible style={styles.stage}>
              <View style={styles.row}>
                <Text variant="note" style={styles.fill}>
                  {label}
                </Text>
                <Text variant="label">{isKnown ? count : '—'}</Text>
              </View>
              <ProgressBar percent={jobs.length ? (count / jobs.length) * 100 : 0} />
            </View>
          );
        })}
      </Card>
    </>
  );
}

/**
 * Tools have a basis of 45%, so two fit on a line and a third wraps. A work is at most 33% wide,
 * which keeps a single one from stretching over the row. The picture style serves both the frame
 * and the image inside it, and its hidden overflow cuts the content to the rounded corners.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  required: { gap: spacing.snug, padding: spacing.medium, borderRadius: radii.large },
  dot: { width: 8, height: 8, borderRadius: 4 },
  tools: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  tool: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 52,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.medium,
  },
  tight: { gap: spacing.small, paddingHorizontal: spacing.snug },
  // Half a line is too little for a long word.
  asWideAsNeeded: { flexBasis: 'auto', minWidth: '45%' },
  label: { flexShrink: 1 },
  works: { flexDirection: 'row', gap: spacing.snug },
  work: { flex: 1, maxWidth: '33%', minWidth: 0, gap: 2 },
  picture: {
    width: '100%',
    aspectRatio: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.medium,
    overflow: 'hidden',
  },
  stages: { gap: spacing.snug },
  stage: { gap: 6 },
});
