/*
 * Shows how far an order has come on its way out of the house and offers the buttons for what
 * comes next. The list of stages is drawn from the order's own fields, while handoverSteps decides
 * which of preparing, filming and handing over can be pressed now. The buttons pass the order to
 * the handover functions and keep no state here, so the card changes when the order or the film
 * store does.
 */
import { StyleSheet, View } from 'react-native';

import { shortIds } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { hasLeft, isOver, isRefunded } from '../../orders/orderFacts';
import type { BrovikOrder } from '../../records/work/orders';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  handoverSteps,
  packagingKey,
  packagingVideoRequired,
  prepareHandover,
  recordHandover,
  recordPackagingEvidence,
} from '../handover';
import { FilmStatus, FilmSteps } from './FilmSteps';
import { Note } from './Note';

/**
 * The order of the rows matters, because most stages count as done by their index. The first entry
 * of a row is compared with handoverStatus; the empty label of the last is filled in by the way of
 * delivery.
 */
const stages = [
  ['production', 'Production'],
  ['ready', 'Ready'],
  ['prepare_handover', 'Prepare Handover'],
  ['recording', 'Record Packaging Video'],
  ['evidence_complete', 'Evidence Complete'],
  ['left', ''],
] as const;

/** Packing an order and giving it out of the house. */
export function Handover({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const isPickup = order.deliveryMethod === 'pickup';
  const steps = handoverSteps(order, packagingVideoRequired(workspace, order));
  // Delivered counts as gone too, whatever hasLeft says of it.
  const left = hasLeft(order) || order.status === 'delivered';
  // Orders that are gone get 6, past the last index. Otherwise 'prepare_handover' gives 2, so
  // stages 0 to 2 are ticked, the current one included. A status that isn't in the list gives -1,
  // and then nothing is ticked by index.
  const reached = left ? stages.length : stages.findIndex(([key]) => key === order.handoverStatus);
  // FilmSteps and FilmStatus share this key. The status stands outside the film step, so its text
  // can still be read once that step is gone.
  const key = packagingKey('order', order.id);
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>Job Handover & Dispatch Evidence</CardTitle>
        <Text variant="note" color="mutedText">
          Production and dispatch controls belong to this Existing Job. Required packaging evidence
          must be recorded inside Orvanta and stored before governed handover.
        </Text>
      </View>
      <View style={styles.stages}>
        {stages.map(([stage, label], index) => {
          const isFilm = stage === 'recording' || stage === 'evidence_complete';
          // The two film stages go by the saved evidence, not by progress: an order that left
          // without a film shows them as not yet done, though the stages around them are ticked.
          const isDone = isFilm ? Boolean(order.packagingEvidenceId) : index <= reached;
          return (
            <View
              key={stage}
              accessible
              aria-label={`${label || 'Handed over'}: ${isDone ? 'done' : 'not yet'}`}
              style={styles.stage}
            >
              <Icon
                name={isDone ? 'checkmark-circle' : 'ellipse-outline'}
                size={20}
                color={isDone ? 'ready' : 'disabledText'}
              />
              <Text variant="note" color={isDone ? 'text' : 'mutedText'} style={styles.label}>
                {label || (isPickup ? 'Pickup Handover' : 'Dispatch')}
              </Text>
            </View>
          );
        })}
      </View>
      {isRefunded(order) && !left && (
        <Note text="The client has got the money back. This order isn’t packed or sent any more." />
      )}
      {order.status !== 'ready' && !isOver(order) && !isRefunded(order) && (
        <Text variant="note" color="softText">
          Mark the Job Ready before starting governed handover.
        </Text>
      )}
      {steps.includes('prepare') && (
        <Button label="Prepare Handover" onPress={() => void prepareHandover(workspace, order)} />
      )}
      {steps.includes('film') && (
        <FilmSteps
          filmKey={key}
          label="Record Packaging Video"
          retryLabel="Retry Retained Video Upload"
          onRecord={() => void recordPackagingEvidence(workspace, 'order', order)}
          onRetry={() => void recordPackagingEvidence(workspace, 'order', order, true)}
        />
      )}
      <FilmStatus filmKey={key} />
      {order.packagingEvidenceId && (
        <Note
          isDone
          title="Packaging evidence saved · immutable"
          text={`Evidence ID ${shortIds(order.packagingEvidenceId)}`}
        />
      )}
      {steps.includes('handOver') && (
        <Button
          kind={steps.length > 1 ? 'quiet' : 'filled'}
          label={isPickup ? 'Record Pickup Handover' : 'Record Dispatch'}
          onPress={() => void recordHandover(workspace, order, isPickup ? 'pickup' : 'dispatch')}
        />
      )}
      {left && (
        <Text variant="label" color="ready">
          {order.status === 'delivered'
            ? 'Delivery completed'
            : order.handoverStatus === 'pickup_handover'
              ? 'Pickup handover recorded'
              : 'Dispatch recorded'}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  stages: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.snug },
  stage: { flexDirection: 'row', alignItems: 'center', width: '50%', gap: 6, paddingRight: 6 },
  label: { flex: 1 },
});
