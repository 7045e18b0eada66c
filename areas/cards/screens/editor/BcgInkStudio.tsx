/*
 * Lets a person draw strokes with a finger, choose their colour and width, and hand the result to
 * onApply. Finished strokes live in the studio as lists of points, while the stroke under the
 * finger lives in DrawingArea until the finger lifts. Colour and width are kept beside the
 * strokes, not inside them, so a new choice also changes what is already drawn. Nothing leaves the
 * sheet before "Place on card" is pressed, and onCancel passes nothing along.
 */
import { useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';

import type { InkPoint } from '@/contract/cards/document';
import { ownTouches } from '@/platform/touch/ownTouches';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { inkArea, inkColours, inkPoint, inkWidths, withPoint, withStroke } from '../../ink';

interface InkStudioProps {
  disabled?: boolean;
  onApply: (strokes: InkPoint[][], colour: string, width: number, isSignature: boolean) => void;
  onCancel: () => void;
}

/** A sheet to draw on with a finger. */
export function BcgInkStudio({ disabled = false, onApply, onCancel }: InkStudioProps) {
  const colors = useColors();
  const [strokes, setStrokes] = useState<InkPoint[][]>([]);
  // The first listed colour is the one at the start. The cast holds only while that list has at
  // least one entry.
  const [colour, setColour] = useState(inkColours[0] as string);
  // A chip shows as chosen at the start only if inkWidths contains this number.
  const [width, setWidth] = useState(4);
  const [isSignature, setSignature] = useState(false);
  // Counts finished strokes only. A first stroke still under the finger leaves erasing, clearing
  // and placing switched off until it is released.
  const isEmpty = strokes.length === 0;
  return (
    <Card style={styles.studio}>
      <Text variant="strong">E.07 / E.08 — Handwriting & Signature Studio</Text>
      <Text variant="caption" color="mutedText">
        Draw with your finger or stylus. The canvas saves editable vector ink strokes.
      </Text>
      <DrawingArea strokes={strokes} colour={colour} width={width} onChange={setStrokes} />
      <View style={styles.row}>
        {inkColours.map((one) => (
          <Touchable
            key={one}
            feedback="fade"
            accessibilityLabel={`Ink ${one}`}
            aria-pressed={one === colour}
            onPress={() => setColour(one)}
            style={[
              styles.colour,
              {
                backgroundColor: one,
                borderColor: one === colour ? colors.accent : colors.outline,
              },
            ]}
          >
            {null}
          </Touchable>
        ))}
      </View>
      <View style={styles.row}>
        {inkWidths.map((one) => (
          <Chip
            key={one}
            label={`${one}px`}
            selected={one === width}
            onPress={() => setWidth(one)}
          />
        ))}
      </View>
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Erase last stroke"
          disabled={isEmpty}
          onPress={() => setStrokes(strokes.slice(0, -1))}
        />
        <Button
          compact
          kind="quiet"
          label="Clear all"
          disabled={isEmpty}
          onPress={() => setStrokes([])}
        />
      </ButtonRow>
      <SwitchRow
        inset
        title="Decorative signature artwork"
        value={isSignature}
        onChange={setSignature}
      />
      <Text variant="caption" color="mutedText">
        A decorative signature is artwork only. It is not an electronic signature, verified identity
        or legally authenticated signature.
      </Text>
      <ButtonRow>
        <Button compact kind="quiet" label="Cancel" onPress={onCancel} />
        <Button
          compact
          label="Place on card"
          disabled={disabled || isEmpty}
          onPress={() => onApply(strokes, colour, width, isSignature)}
        />
      </ButtonRow>
    </Card>
  );
}

interface DrawingAreaProps {
  strokes: InkPoint[][];
  colour: string;
  width: number;
  /**
   * Takes a function of the earlier strokes, not a finished list, so setStrokes can be passed as
   * it is and a new stroke joins the latest state.
   */
  onChange: (change: (strokes: InkPoint[][]) => InkPoint[][]) => void;
}

/**
 * Turns one stroke into SVG path data: a move to the first point, then a straight line to each
 * later one. An empty stroke would give an empty string, and a single point gives a lone move.
 */
const lineOf = (stroke: InkPoint[]) =>
  stroke
    .map(([x, y], place) => {
      // Points are read as shares of the area, so they are scaled to its size here. On an area 300
      // wide and 200 high, [0.5, 0.25] as first point becomes "M150.00 50.00".
      const [across, down] = [x * inkArea.width, y * inkArea.height];
      return `${place ? 'L' : 'M'}${across.toFixed(2)} ${down.toFixed(2)}`;
    })
    .join('');

function DrawingArea({ strokes, colour, width, onChange }: DrawingAreaProps) {
  const [current, setCurrent] = useState<InkPoint[]>([]);
  // A touch location counts from the element that was touched. The drawing has pointerEvents
  // 'none', so that element is the area itself and not a path in it.
  const pointAt = ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) =>
    inkPoint(locationX, locationY);
  const line = {
    fill: 'none',
    stroke: colour,
    strokeWidth: width,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  } as const;
  // The area claims a touch at its start and refuses to give it up on request. If the system ends
  // the touch all the same, the unfinished stroke is dropped and the earlier ones stay.
  return (
    <View
      accessibilityLabel="Drawing area"
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={(event) => {
        setCurrent([pointAt(event)]);
        // Otherwise a phone scrolls the tools with the finger.
        return true;
      }}
      onResponderMove={(event) => {
        const point = pointAt(event);
        // Several moves can arrive before the next render. Building on the stroke handed in, not
        // on current, keeps the points of all of them.
        setCurrent((stroke) => withPoint(stroke, point));
      }}
      onResponderRelease={() => {
        onChange((others) => withStroke(others, current));
        // Cleared in the same handler that hands the stroke over. React applies both changes
        // together, so the line neither flickers nor is drawn twice.
        setCurrent([]);
      }}
      onResponderTerminate={() => setCurrent([])}
      style={styles.area}
    >
      <Svg {...inkArea} style={styles.drawing}>
        {[...strokes, current].map(
          (stroke, place) => stroke.length > 0 && <Path key={place} d={lineOf(stroke)} {...line} />,
        )}
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  studio: { gap: spacing.snug },
  area: {
    ...inkArea,
    alignSelf: 'center',
    backgroundColor: '#FFFFFF',
    borderRadius: radii.tile,
    overflow: 'hidden',
    ...ownTouches,
  },
  drawing: { pointerEvents: 'none' },
  row: { flexDirection: 'row', gap: spacing.small },
  colour: { width: sizes.touch, height: sizes.touch, borderWidth: 3, borderRadius: radii.round },
});
