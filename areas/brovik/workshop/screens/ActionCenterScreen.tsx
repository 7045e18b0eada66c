/*
 * Lists the action items of the workspace as cards, under a row of figures, and below them the
 * latest state of alerts sent to clients. The items come from useActionItems, and each figure is
 * counted from them on every render. A card changes nothing itself: it hands its item to
 * setActionItemLifecycle or openActionItem, and shows whatever status the items then carry.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { Note } from '../../proof/screens/Note';
import { Figures } from '../../workspace/screens/Figures';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { notifications } from '../../workspace/telling/notifications';
import {
  isUrgent,
  type ListedActionItem,
  openActionItem,
  setActionItemLifecycle,
} from '../actionCenter';
import { isForClients } from '../clientNotices';
import { actionLoaders, useActionItems } from './useActionItems';

/** What needs the business now, and where each thing is done. */
export function ActionCenterScreen() {
  const items = useActionItems();
  // Items that are already here make the figures known, even while the loaders haven't finished.
  // With no items, the figures wait for the loaders, so that a zero isn't shown too early.
  const isKnown = useIsKnown(actionLoaders) || items.length > 0;
  // Not what the person has told tailors as a client.
  const deliveries = useSlice(notifications, (now) => now.notificationDeliveryQueue).filter(
    (delivery) => isForClients({ ...delivery }),
  );
  // Resolved items leave this list but stay in the cards below and in the counts by type.
  const open = items.filter(({ lifecycleStatus }) => lifecycleStatus !== 'resolved');
  // Counts resolved items too. With three ready orders, one of them resolved, and nothing else,
  // Open Actions says 2 and Order Ready says 3.
  const countOf = (wanted: string) => items.filter(({ type }) => type === wanted).length;
  const inStatus = (status: string) =>
    items.filter(({ lifecycleStatus }) => lifecycleStatus === status).length;
  // The figures and RecordsStatus get the same items as the cards, so they agree with each other.
  // The delivery card appears only if there is something to list, and stops at eight rows; any
  // status other than delivered_inside_orvanta reads as Waiting.
  return (
    <WorkspacePage>
      <View style={styles.head}>
        <View style={styles.fill}>
          <Text variant="title">T/B Action Center</Text>
          <Text variant="note" color="mutedText">
            What needs attention, why it matters, and where to act
          </Text>
        </View>
        {isKnown && <Pill label={`${inStatus('new')} New`} color="accent" />}
      </View>
      <Figures
        isKnown={isKnown}
        figures={[
          { label: 'Open Actions', value: open.length },
          {
            label: 'High Priority',
            value: open.filter(({ priority }) => priority === 'high').length,
          },
          { label: 'Order Ready', value: countOf('order_ready') },
          { label: 'Payments', value: countOf('payment_reminder') },
          { label: 'Fittings', value: countOf('fitting_reminder') },
          { label: 'Actioned', value: inStatus('actioned') },
        ]}
      />
      <Note
        title="Action Center Rule"
        text="Action Center does not own the work. It identifies attention, priority and source, then routes the T/B to the module that owns the action."
      />
      <RecordsStatus
        loader={actionLoaders}
        records={items}
        empty={{
          icon: 'checkmark-done-outline',
          title: 'No action items',
          note: 'Action items will appear when Orders, Invoices, Funds, Sublet or other active T/B modules require attention.',
        }}
      />
      {items.map((item) => (
        <ActionCard key={item.id} item={item} />
      ))}
      {deliveries.length > 0 && (
        <Card style={styles.deliveries}>
          <SectionLabel>Client Alert Delivery</SectionLabel>
          {deliveries.slice(0, 8).map(({ id, title, status }) => (
            <View key={id} style={styles.head}>
              <Text variant="note" style={styles.fill}>
                {title}
              </Text>
              <Text variant="caption" color="mutedText">
                {status === 'delivered_inside_orvanta' ? 'Delivered' : 'Waiting'}
              </Text>
            </View>
          ))}
        </Card>
      )}
    </WorkspacePage>
  );
}

/**
 * The first pattern that matches wins, and a type that matches none gets the plain bell icon. The
 * sublet pattern has no end mark, so it takes every type that starts with sublet_. Without the g
 * flag, test keeps no position between calls, which lets all cards share these patterns.
 */
const icons: readonly [RegExp, IconName][] = [
  [/^order_ready$/, 'checkmark-done-outline'],
  [/^payment_reminder$/, 'wallet-outline'],
  [/^fitting_reminder$/, 'calendar-outline'],
  [/^delivery_reminder$/, 'bag-check-outline'],
  [/^business_alert$/, 'bulb-outline'],
  [/^sublet_/, 'git-network-outline'],
];

/**
 * One item with two separate touch areas. Pressing the upper part marks a new item as seen; in any
 * other state it passes the same status again, so an actioned or resolved item never falls back to
 * seen. The buttons lie outside that area, so pressing them doesn't trigger it as well.
 */
function ActionCard({ item }: { item: ListedActionItem }) {
  const workspace = useWorkspace();
  const colors = useColors();
  const { id, lifecycleStatus: status, clientName, clientPhone } = item;
  // Empty parts are dropped, so a client without a number gets no stray dot. The line is shown
  // only if there is a name; a number alone doesn't bring it up.
  const client = [clientName, groupNumber(clientPhone ?? '')].filter(Boolean).join(' • ');
  // Resolving takes the urgency away, which turns the tile back to slate. The status pill is
  // stricter: it is urgent only while the item is also new.
  const urgent = isUrgent(item) && status !== 'resolved';
  return (
    <View style={[styles.card, { backgroundColor: colors.surface }]}>
      <Touchable
        onPress={() => setActionItemLifecycle(workspace, id, status === 'new' ? 'seen' : status)}
        style={styles.head}
      >
        <IconTile
          icon={icons.find(([types]) => types.test(item.type))?.[1] ?? 'notifications-outline'}
          tint={urgent ? 'rose' : 'slate'}
        />
        <View style={styles.fill}>
          <Text variant="strong" color={status === 'new' ? 'text' : 'softText'}>
            {item.title}
          </Text>
          <Text variant="note" color="mutedText">
            {item.message}
          </Text>
          {Boolean(clientName) && (
            <Text variant="caption" color="mutedText">{`Client: ${client}`}</Text>
          )}
        </View>
        <View style={styles.state}>
          <Pill label={status} color={status === 'new' && urgent ? 'urgent' : 'mutedText'} />
          <Text variant="caption" color="mutedText">
            {item.sourceModule}
          </Text>
        </View>
      </Touchable>
      <View style={styles.actions}>
        <Button
          compact
          kind="quiet"
          label={item.actionLabel || 'Open'}
          onPress={() => openActionItem(workspace, item)}
          style={styles.fill}
        />
        {status !== 'resolved' && (
          <Button
            compact
            kind="link"
            label="Resolve"
            onPress={() => setActionItemLifecycle(workspace, id, 'resolved')}
          />
        )}
      </View>
    </View>
  );
}

/**
 * head is shared by the page title, the cards and the delivery rows. fill takes the width that is
 * left, which pushes the pill or status to the far edge and makes long texts wrap.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  card: { gap: spacing.snug, padding: spacing.medium, borderRadius: radii.large },
  state: { alignItems: 'flex-end', gap: spacing.tiny },
  actions: { flexDirection: 'row', gap: spacing.small },
  deliveries: { gap: spacing.small },
});
