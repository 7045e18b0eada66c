/*
 * Shows the card on a stage of limited height and turns touches into either a drag of objects or a
 * shift of the enlarged card. Each touch is first given to touchCard, whose answer says whether it
 * drags; if not, the movement changes the local offset. The stage keeps its size at every zoom and
 * cuts off what lies beyond it. How far objects have moved is read from the studio state by two
 * small components, so that the stage itself need not select it.
 */
import { type PropsWithChildren, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, useWindowDimensions, View } from 'react-native';

import { ownTouches } from '@/platform/touch/ownTouches';
import { Text } from '@/ui/Text';
import { column, radii, spacing, useColors } from '@/ui/theme';
import { currentDocument } from '../../studio/studio';
import { type CardTouch, touchCard } from '../../studio/touch';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';
import { useStudio, useStudioState } from '../studioContext';

/** The most of the screen's height that the card takes. */
const heightShare = 0.4;

interface Offset {
  x: number;
  y: number;
}

/** The card under the finger. What is enlarged beyond the stage moves with a drag beside objects. */
export function CardStage({ zoom }: { zoom: number }) {
  const studio = useStudio();
  const colors = useColors();
  const window = useWindowDimensions();
  const document = useStudioState(currentDocument);
  const side = useStudioState((state) => state.side);
  const selection = useStudioState((state) => state.selection);
  const moving = useStudioState((state) => state.moving);
  const imageUris = useStudioState((state) => state.imageUris);
  const [offset, setOffset] = useState<Offset>({ x: 0, y: 0 });
  // A ref, because a touch changes nothing on screen by itself. It holds what touchCard returned,
  // where the finger began on the page and where the card lay then.
  const touch = useRef<(CardTouch & { startX: number; startY: number; from: Offset }) | null>(null);
  if (!document) return null;

  const room = Math.min(window.width, column.maxWidth) - 2 * spacing.snug;
  // The width at which the card just fills its share of the height. With a window 800 high and a
  // room of 360 in which the card would be 480 high, it is 800 * 0.4 * 360 / 480 = 240, which is
  // less than the room and so becomes the stage's width.
  const fitting = (window.height * heightShare * room) / heightFor(room, document);
  const stageWidth = Math.min(room, fitting);
  const stage = { width: stageWidth, height: heightFor(stageWidth, document) };
  const card = { width: stage.width * zoom, height: stage.height * zoom };
  /** No edge of an enlarged card comes into the stage; a smaller one stays in the middle. */
  const clamp = (value: number, cardLength: number, stageLength: number) => {
    // On a stage of 300, a card of 600 leaves -300: a value of 40 becomes 0 and -450 becomes -300.
    // A card of 225 leaves 75 and is put at 37.5, whatever the value.
    const free = stageLength - cardLength;
    return free >= 0 ? free / 2 : Math.min(0, Math.max(free, value));
  };
  const at = (from: Offset): Offset => ({
    x: clamp(from.x, card.width, stage.width),
    y: clamp(from.y, card.height, stage.height),
  });
  // Held within bounds again at each render, because an offset stored at a larger zoom may lie too
  // far out after zooming back.
  const place = at(offset);

  function begin({ nativeEvent }: GestureResponderEvent) {
    const { locationX, locationY, pageX, pageY } = nativeEvent;
    const started = touchCard(studio, locationX, locationY, card);
    // Starts from the place that is shown, not from the stored offset, so the card does not jump
    // when the two differ.
    touch.current = { ...started, startX: pageX, startY: pageY, from: place };
  }

  // Measured on the page, because the card moves under the finger and a location within it would
  // shift along. Without a touch the way is 0, 0.
  const wayOf = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    dx: pageX - (touch.current?.startX ?? pageX),
    dy: pageY - (touch.current?.startY ?? pageY),
  });

  function follow(event: GestureResponderEvent) {
    const { dx, dy } = wayOf(event);
    const current = touch.current;
    if (current?.isDragging) current.move(dx, dy);
    else if (current) setOffset(at({ x: current.from.x + dx, y: current.from.y + dy }));
  }

  function end(event: GestureResponderEvent) {
    const { dx, dy } = wayOf(event);
    void touch.current?.end(dx, dy);
    touch.current = null;
  }

  return (
    <View style={[styles.stage, stage, { backgroundColor: colors.surface }]}>
      <View
        onStartShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={begin}
        onResponderMove={follow}
        onResponderRelease={end}
        onResponderTerminate={() => touch.current?.cancel()}
        style={[styles.card, card, { left: place.x, top: place.y }]}
      >
        <BcgCardCanvas
          document={document}
          side={side}
          width={card.width}
          imageUris={imageUris}
          selected={selection}
          moving={moving}
          Mover={FingerFollower}
        />
      </View>
      <MovingHint />
    </View>
  );
}

/** Only this is drawn again while the finger moves. */
function FingerFollower({ children }: PropsWithChildren) {
  // The shift is a transform around the children, so objects follow the finger without a change to
  // the document.
  const { dx, dy } = useStudioState((state) => state.moved);
  return <View style={{ transform: [{ translateX: dx }, { translateY: dy }] }}>{children}</View>;
}

function MovingHint() {
  const colors = useColors();
  const isMoving = useStudioState((state) => state.moving.length > 0);
  // Rounded for reading only; the objects follow the exact values.
  const { dx, dy } = useStudioState((state) => state.moved);
  if (!isMoving) return null;
  return (
    <View style={[styles.hint, { backgroundColor: colors.badge }]}>
      <Text variant="caption" color="onBadge">
        Moving · {Math.round(dx)}, {Math.round(dy)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { alignSelf: 'center', borderRadius: radii.small, overflow: 'hidden' },
  card: {
    position: 'absolute',
    ...ownTouches,
  },
  hint: {
    position: 'absolute',
    top: 6,
    alignSelf: 'center',
    paddingHorizontal: 10,
    paddingVertical: 2,
    borderRadius: radii.round,
    pointerEvents: 'none',
  },
});
