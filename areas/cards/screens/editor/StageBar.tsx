/*
 * Holds the actions for the side in view: switching sides, undo and redo, selecting several,
 * preview, zoom and copying to the other side. Zoom belongs to the parent and comes back through
 * onZoom, while the preview's visibility is kept here. Changes to the design go through
 * runEditorOperation, and copying first asks for consent. Those wait while the studio is busy;
 * zoom, preview and the choice of side do not.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { otherSide } from '@/contract/cards/document';
import { IconButton } from '@/ui/IconButton';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { runEditorOperation } from '../../studio/editing';
import { showSide } from '../../studio/library';
import { type Studio } from '../../studio/studio';
import { useIsBusy, useStudio, useStudioState } from '../studioContext';
import { FullScreenPreview } from './FullScreenPreview';

interface StageBarProps {
  zoom: number;
  onZoom: (zoom: number) => void;
}

const leastZoom = 0.75;
const mostZoom = 2;
/**
 * Quarters are exact in binary, so the steps from 0.75 to 2 add up without rounding errors and the
 * percentage shows as a whole number. A step such as 0.1 would not keep that.
 */
const zoomStep = 0.25;

/** What is done with the whole side that shows. */
export function StageBar({ zoom, onZoom }: StageBarProps) {
  const studio = useStudio();
  const colors = useColors();
  const side = useStudioState((state) => state.side);
  const isMulti = useStudioState((state) => state.isMulti);
  const disabled = useIsBusy();
  // The cursor is a place in the history, and 0 is its earliest state. With three states and the
  // cursor at 1, both undo and redo are possible; at 2 only undo is. Without a session neither is.
  const canUndo = useStudioState(({ session }) => (session?.cursor ?? 0) > 0);
  const canRedo = useStudioState(
    ({ session }) => session !== null && session.cursor < session.history.length - 1,
  );
  // The preview is mounted only while this is true, so it takes no part in renders when closed.
  const [isPreviewed, setPreviewed] = useState(false);
  // The actions scroll sideways beside the fixed side switch, so they stay within reach on a
  // narrow screen.
  return (
    <View style={[styles.bar, { borderColor: colors.border }]}>
      <View style={styles.sides}>
        <Segments
          selected={side}
          onSelect={(chosen) => showSide(studio, chosen)}
          segments={[
            { value: 'front', label: 'Front' },
            { value: 'back', label: 'Back' },
          ]}
        />
      </View>
      <ScrollView horizontal showsHorizontalScrollIndicator={false}>
        <View style={styles.actions}>
          <IconButton
            icon="arrow-undo-outline"
            label="Undo"
            disabled={disabled || !canUndo}
            onPress={() => void runEditorOperation(studio, { action: 'undo' })}
          />
          <IconButton
            icon="arrow-redo-outline"
            label="Redo"
            disabled={disabled || !canRedo}
            onPress={() => void runEditorOperation(studio, { action: 'redo' })}
          />
          <IconButton
            icon={isMulti ? 'layers' : 'layers-outline'}
            label="Multi"
            hint="A touch adds to the selection"
            color={isMulti ? 'accent' : 'softText'}
            onPress={() => studio.store.setState({ isMulti: !isMulti })}
          />
          <IconButton
            icon="expand"
            label="Full-screen preview"
            onPress={() => setPreviewed(true)}
          />
          <IconButton
            icon="remove"
            label="Zoom −"
            disabled={zoom <= leastZoom}
            onPress={() => onZoom(Math.max(leastZoom, zoom - zoomStep))}
          />
          <Text variant="caption" color="softText" style={styles.zoom}>
            {zoom * 100}%
          </Text>
          <IconButton
            icon="add"
            label="Zoom +"
            disabled={zoom >= mostZoom}
            onPress={() => onZoom(Math.min(mostZoom, zoom + zoomStep))}
          />
          <IconButton
            icon="copy-outline"
            label={`Copy ${side} to ${otherSide(side)}`}
            disabled={disabled}
            onPress={() => duplicateOppositeSide(studio)}
          />
        </View>
      </ScrollView>
      {isPreviewed && <FullScreenPreview onClose={() => setPreviewed(false)} />}
    </View>
  );
}

/**
 * Asks before it replaces a whole side. Copying from 'front' names 'back' as the side that is
 * lost, both in the question and on the button.
 */
function duplicateOppositeSide(studio: Studio): void {
  // Read once, when the button is pressed. The question and the operation then speak of the same
  // two sides, even if another side is shown before the answer.
  const { side } = studio.store.getState();
  const destination = otherSide(side);
  brovikAlertAlert(
    `Replace ${destination} design?`,
    `Copy ${side} over ${destination}. Existing destination content will be replaced. The source side remains unchanged.`,
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: `Replace ${destination}`,
        style: 'destructive',
        // Here side is the one written to and fromSide the one read. Swapping them would overwrite
        // the design that was meant to be kept.
        onPress: () =>
          void runEditorOperation(studio, {
            action: 'duplicate-side',
            side: destination,
            fromSide: side,
            confirmReplace: true,
          }),
      },
    ],
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.tiny,
    marginTop: spacing.small,
    paddingLeft: spacing.snug,
    paddingBottom: spacing.small,
    borderBottomWidth: 1,
  },
  sides: { width: 132 },
  actions: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.small },
  zoom: { minWidth: 36, textAlign: 'center' },
});
