/*
 * Holds the sections of an order's page where work is done or looked back on: status chips, staff
 * history, production notes, audit trail and the closing actions. Buttons hand the workspace and
 * the order, or its id, to functions of the order modules, and the sections draw whatever the
 * order then says. The three histories share one path: newest picks the last entries, withTime
 * writes the line below, and Entry draws both.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { type Fields, firstText, textOf } from '@/base/fields';
import { inWords } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { BrovikOrder } from '../../../records/work/orders';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { openScheduleEditor } from '../../editOrder';
import { addProductionNote, noteDrafts, notesOf, typeNote } from '../../notes';
import { canCancel, canConfirmDelivery, canReopen, waitsForReceipt } from '../../orderFacts';
import {
  changeOrderStatus,
  confirmCancelOrder,
  confirmDelivered,
  reopenOrder,
} from '../../statuses';
import { StatusChip } from '../StatusChip';

interface SectionProps {
  order: BrovikOrder;
}

/**
 * The statuses that can be set by hand here. An order with another status shows the three chips
 * with none of them chosen.
 */
const statuses = [
  { status: 'pending', label: 'Pending' },
  { status: 'in_progress', label: 'In Progress' },
  { status: 'ready', label: 'Ready' },
];

/**
 * Chosen follows the order's status and not the tap, so a chip lights up once the order itself has
 * changed. The promise of the change is dropped on purpose with void.
 */
export function UpdateStatus({ order }: SectionProps) {
  const workspace = useWorkspace();
  return (
    <Card style={styles.card}>
      <CardTitle>Update Status</CardTitle>
      <View style={styles.chips}>
        {statuses.map((chip) => (
          <StatusChip
            key={chip.status}
            {...chip}
            isWide
            isChosen={order.status === chip.status}
            onPress={() => void changeOrderStatus(workspace, order.id, chip.status)}
          />
        ))}
      </View>
    </Card>
  );
}

/** Of a list that grows at its end, the newest first. */
const newest = (list: unknown, count: number): Fields[] =>
  Array.isArray(list) ? list.slice(-count).reverse() : [];

/**
 * Both are finished text: fallbacks and times are settled by the caller.
 */
interface EntryProps {
  title: string;
  note: string;
}

/**
 * Draws an empty title as an empty line, which is why the staff and audit lists pass a fallback.
 */
const Entry = ({ title, note }: EntryProps) => (
  <View>
    <Text>{title}</Text>
    <Text variant="caption" color="mutedText">
      {note}
    </Text>
  </View>
);

/** "Production note · 2 Nov 2026, 17:40" */
const withTime = (time: unknown, ...words: string[]) =>
  [...words, formatMoment(Number(time) || null)].filter(Boolean).join(' · ');

/**
 * One entry is enough to decide. Going through newest also covers a history that isn't an array,
 * which counts as empty.
 */
export const hasAssignments = (order: BrovikOrder): boolean =>
  newest(order.assignmentHistory, 1).length > 0;

/**
 * Shows up to six entries. With eight on record, the eighth comes first and the third last. An
 * entry without an id uses its position as key.
 */
export const StaffHistory = ({ order }: SectionProps) => (
  <Card style={styles.card}>
    <CardTitle>Staff Assignment History</CardTitle>
    {newest(order.assignmentHistory, 6).map((entry, index) => (
      <Entry
        key={textOf(entry.id) || index}
        title={firstText(entry, 'tailorName', 'tailorId') || 'Assigned staff'}
        note={withTime(entry.assignedAt, 'Assignment record')}
      />
    ))}
  </Card>
);

export function ProductionNotes({ order }: SectionProps) {
  const workspace = useWorkspace();
  // Drafts are kept by order id, so text typed for one order doesn't turn up under another, and it
  // outlives this component. An order without a draft starts with ''.
  const typed = useSlice(noteDrafts, (now) => now.byOrder[order.id] ?? '');
  // slice makes a copy before reverse turns it round, so the order's own notes keep their
  // sequence.
  const notes = newest(notesOf(order), 6);
  // The button stays disabled while the draft is blank: '   ' trims to ''. Adding passes just the
  // order's id, so the text is taken from the draft slice and not from this component.
  return (
    <Card style={styles.card}>
      <CardTitle>Production Notes</CardTitle>
      <TextField
        multiline
        hidesLabel
        label="Production note"
        placeholder="Add cutting, fitting, embroidery, sewing or delivery note..."
        value={typed}
        onChangeText={(text) => typeNote(workspace, order.id, text)}
      />
      <Button
        compact
        kind="quiet"
        label="Add Production Note"
        disabled={!typed.trim()}
        onPress={() => void addProductionNote(workspace, order.id)}
      />
      {notes.map((note, index) => (
        <Entry
          key={textOf(note.id) || index}
          title={textOf(note.note)}
          note={withTime(note.createdAt, 'Production note')}
        />
      ))}
      {!notes.length && (
        <Text variant="note" color="mutedText">
          No production notes yet.
        </Text>
      )}
    </Card>
  );
}

/**
 * Reads the length directly, so timeline must be an array here, while the trail below would also
 * put up with something else.
 */
export const hasTimeline = ({ timeline }: BrovikOrder): boolean => timeline.length > 0;

/**
 * Shows up to eight entries. An entry without a type reads as 'activity', and one without an
 * actorName simply loses that part, because withTime drops empty words together with their
 * separator.
 */
export const AuditTrail = ({ order }: SectionProps) => (
  <Card style={styles.card}>
    <CardTitle>Order Audit Trail</CardTitle>
    {newest(order.timeline, 8).map((entry, index) => (
      <Entry
        key={textOf(entry.id) || index}
        title={textOf(entry.title) || 'Order activity'}
        note={withTime(
          entry.createdAt,
          `${inWords(textOf(entry.type) || 'activity')} · audit record`,
          textOf(entry.actorName),
        )}
      />
    ))}
  </Card>
);

/**
 * Editing is offered for any order, while the other actions each wait for their own test from
 * orderFacts. Keep those rules there and not in this layout. The edit button just fills the editor
 * slice, and EditOrder then appears by itself. Cancelling gets the whole order, where the other
 * changes get its id.
 */
export function OrderActions({ order }: SectionProps) {
  const workspace = useWorkspace();
  return (
    <View style={styles.card}>
      <Button
        kind="quiet"
        icon="create-outline"
        label="Edit Order"
        onPress={() => openScheduleEditor(workspace, order)}
      />
      {canReopen(order) && (
        <Button
          kind="quiet"
          icon="refresh"
          label="Reopen Order"
          onPress={() => void reopenOrder(workspace, order.id)}
        />
      )}
      {canConfirmDelivery(order) && (
        <Button
          icon="checkmark-done"
          label="Confirm Delivered"
          onPress={() => void confirmDelivered(workspace, order.id)}
        />
      )}
      {waitsForReceipt(order) && (
        <View style={styles.notice}>
          <Text variant="overline" color="mutedText">
            I/C RECEIPT CONTROLS DELIVERY COMPLETION
          </Text>
          <Text variant="note" color="mutedText">
            After governed Dispatch/Pickup Handover, the T/B waits. The Job becomes Delivered only
            when the I/C records the required opening/receipt evidence and confirms receipt from My
            Orders.
          </Text>
        </View>
      )}
      {canCancel(order) && (
        <Button
          kind="dangerLink"
          label="Cancel Order"
          onPress={() => confirmCancelOrder(workspace, order)}
        />
      )}
    </View>
  );
}

/**
 * The card style also spaces the actions, which stand in a plain View, so a change to its gap
 * moves those buttons too.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  chips: { flexDirection: 'row', gap: spacing.small },
  notice: { gap: spacing.tiny },
});
