/*
 * Holds the sections of an order's page that mainly show what is recorded: details, reference
 * pictures, accepted styles and amounts, along with the notice for waiting changes and the button
 * to message the client. Each section takes just the order, and the small tests beside them tell
 * from the same order whether a section has something to show. Pictures go through lookup hooks
 * before they are drawn, and a tap on one opens it in a preview kept in local state.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { Cell, Cells } from '@/ui/records/Cells';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { MessageButton } from '../../../clients/screens/MessageButton';
import { useGarmentPicture } from '../../../garments/screens/useGarmentPicture';
import { formatAmount } from '../../../records/money/formatAmount';
import { formatDayMonthYear } from '../../../records/work/orderDates';
import type { BrovikOrder } from '../../../records/work/orders';
import type { StyleReference } from '../../../records/work/styleReferences';
import { StyleMedia } from '../../../requests/screens/StyleMedia';
import { MediaPreview } from '../../../workspace/screens/MediaPreview';
import { useShownPicture } from '../../../workspace/screens/useShownPicture';
import { WaitingNotice } from '../../../workspace/screens/WaitingNotice';
import { priorities, styleReferencesOf, titleOf } from '../../orderFacts';
import { orderChanges } from '../../orders';

/**
 * The props that OrderDetailScreen gives to a section, so a section has to get anything else from
 * hooks or from the order.
 */
interface SectionProps {
  order: BrovikOrder;
}

/**
 * Passes the kind of change and the order's id, not the order itself.
 */
export const UnsentOrder = ({ order }: SectionProps) => (
  <WaitingNotice kind={orderChanges} id={order.id} />
);

export function OrderDetails({ order }: SectionProps) {
  const { priority, assignedTailorName, assignedTailorId } = order;
  // A priority that isn't in the list is shown by its raw value: an unlisted 'rush' would read
  // RUSH in the cell below.
  const label = priorities.find(({ value }) => value === priority)?.label ?? priority;
  // The fallbacks use ||, so empty text and zero count as missing too. An order with 0 pieces
  // reads as 1 piece(s), and a tailor without a name is shown by id before 'Unassigned' is tried.
  return (
    <Cells>
      <Cell wide>
        <CardTitle>Order Details</CardTitle>
        <Text variant="note" color="mutedText">
          {`${titleOf(order)} · ${String(order.pieces || 1)} piece(s)`}
        </Text>
      </Cell>
      <Cell wide label="Description">
        <Text>{order.description || '—'}</Text>
      </Cell>
      <Cell large label="Due Date" value={formatDayMonthYear(order.dueDate) || 'Not set'} />
      <Cell large label="Fitting Date" value={formatDayMonthYear(order.fittingDate) || 'Not set'} />
      <Cell
        label="Priority"
        value={label.toUpperCase()}
        color={priority === 'urgent' ? 'urgent' : undefined}
      />
      <Cell
        label="Assigned Tailor"
        value={assignedTailorName || assignedTailorId || 'Unassigned'}
      />
    </Cells>
  );
}

/**
 * An empty clientUid marks an order whose client has no account to write to.
 */
export const isOfAccount = ({ clientUid }: BrovikOrder): boolean => clientUid !== '';

/**
 * Needs a clientUid that isn't empty, which isOfAccount tests. The name falls back to 'Client',
 * but the uid and phone are passed on as they are.
 */
export const MessageClient = ({ order: { clientUid, clientName, clientPhone } }: SectionProps) => (
  <MessageButton partner={{ uid: clientUid, name: clientName || 'Client', phone: clientPhone }} />
);

/**
 * Looks at the raw fields, before the pictures are looked up. It can therefore be true for an
 * order whose globalGarmentId leads to no picture, and References handles that case itself.
 */
export const hasReferences = (order: BrovikOrder): boolean =>
  Boolean(order.garmentImage || order.globalGarmentId || order.fabricImage);

export function References({ order }: SectionProps) {
  // Keeps the whole reference that was tapped, not its position, so the preview stays on that
  // picture if the list changes meanwhile.
  const [shown, setShown] = useState<StyleReference | null>(null);
  const shownPicture = useShownPicture();
  const garment = useGarmentPicture()(order);
  const fabric = shownPicture(order.fabricImage ?? '');
  // The filter relies on '' meaning that there is no picture. With a fabric picture alone, the
  // list has one entry and that picture gets the broad shape.
  const pictures = [
    { label: 'Garment Reference', uri: garment, sequence: 'GARMENT' },
    { label: 'Fabric Reference', uri: fabric, sequence: 'FABRIC' },
  ].filter(({ uri }) => uri !== '');
  // Without this, an order that passes hasReferences but yields no picture would leave an empty
  // row.
  if (!pictures.length) return null;
  return (
    <View style={styles.pictures}>
      {pictures.map(({ label, uri, sequence }) => (
        <View key={label} style={styles.reference}>
          <Text variant="label" color="softText">
            {label}
          </Text>
          <Reference
            label={label}
            uri={uri}
            isAlone={pictures.length === 1}
            onPress={() => setShown({ type: 'image', uri, sequence })}
          />
        </View>
      ))}
      {shown && <MediaPreview media={shown} onClose={() => setShown(null)} />}
    </View>
  );
}

/**
 * The uri has been looked up already, and the picture is drawn from it as it stands.
 */
interface ReferenceProps {
  label: string;
  uri: string;
  /** Takes the whole width. */
  isAlone: boolean;
  onPress: () => void;
}

/**
 * The style array is read from left to right, so broad replaces the square ratio of picture. At a
 * width of 320, a lone picture is 180 high instead of 320.
 */
function Reference({ label, uri, isAlone, onPress }: ReferenceProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel={label}
      accessibilityRole="imagebutton"
      feedback="fade"
      onPress={onPress}
      style={[styles.picture, isAlone && styles.broad, { backgroundColor: colors.raised }]}
    >
      <Image source={uri} contentFit="cover" contentPosition="top" style={styles.fill} />
      <View style={[styles.expand, { backgroundColor: colors.raised }]}>
        <Icon name="expand-outline" size={18} />
      </View>
    </Touchable>
  );
}

/**
 * Uses the same styleReferencesOf as the section below, so the test and the content can't
 * disagree.
 */
export const hasStyles = (order: BrovikOrder): boolean => styleReferencesOf(order).length > 0;

/**
 * The references come from styleReferencesOf and not from a field of the order directly. Check
 * hasStyles first, as the card draws its title and pill even for an empty list.
 */
export const AcceptedStyles = ({ order }: SectionProps) => (
  <Card style={styles.card}>
    <View style={styles.head}>
      <CardTitle style={styles.words}>Accepted Style References</CardTitle>
      <Pill label="ACCEPTED" color="done" />
    </View>
    <Text variant="note" color="mutedText">
      Preserved from the client’s accepted request.
    </Text>
    <StyleMedia isCounted references={styleReferencesOf(order)} />
  </Card>
);

/**
 * Balance is the order's own field and isn't worked out here from total and deposit. Code that
 * changes one of the three must keep the others in step.
 */
export const Financials = ({ order }: SectionProps) => (
  <Cells>
    <Cell wide large label="Total" value={formatAmount(order.totalAmount)} />
    <Cell label="Deposit" value={formatAmount(order.depositPaid)} />
    <Cell label="Balance" value={formatAmount(order.balance)} />
  </Cells>
);

/**
 * The reference style has flex 1, so two pictures share the row evenly and one takes its whole
 * width. The picture style hides overflow so that the image follows the rounded corners.
 */
const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', gap: spacing.medium },
  reference: { flex: 1, gap: spacing.small },
  picture: { aspectRatio: 1, borderRadius: radii.large, overflow: 'hidden' },
  broad: { aspectRatio: 16 / 9 },
  fill: { width: '100%', height: '100%' },
  expand: { position: 'absolute', right: 10, bottom: 10, padding: 8, borderRadius: radii.tile },
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  words: { flex: 1 },
});
