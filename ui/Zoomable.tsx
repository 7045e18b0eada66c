/*
 * Turns touches into a scale and an offset for its children. `begin` notes the fingers and detects
 * double taps, `follow` compares each move with the one before, and `end` settles a sideways push.
 * The current zoom and the touch state live in refs and the drawn values in `Animated` values, so
 * a gesture moves the content without rendering again.
 */
import { type PropsWithChildren, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, StyleSheet, View } from 'react-native';

import { ownTouches } from '@/platform/touch/ownTouches';
import { notZoomed, type Zoom, zoomBy } from './zoom';

const doubleTapScale = 2.5;
/** In milliseconds. */
const doubleTapTime = 300;
/** In points. Further is no tap. */
const tapSlop = 4;
/** In points. */
const swipeDistance = 60;

/** One finger, or the middle between two and how far they are apart. */
function fingersOf({ nativeEvent: { touches } }: GestureResponderEvent) {
  // A single finger stands in for the second, so the middle is the finger itself and `apart` is 0.
  const [first, second = first] = touches;
  if (!first || !second) return null;
  return {
    x: (first.pageX + second.pageX) / 2,
    y: (first.pageY + second.pageY) / 2,
    apart: Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY),
    count: touches.length,
  };
}

type Fingers = NonNullable<ReturnType<typeof fingersOf>>;

interface ZoomableProps {
  /** To the next one, or back (-1). */
  onSwipe?: (step: 1 | -1) => void;
}

/** Fills its parent with something to pinch, move and double-tap. Works in the features, too. */
export function Zoomable({ children, onSwipe }: PropsWithChildren<ZoomableProps>) {
  const place = useRef<View>(null);
  const box = useRef({ left: 0, top: 0, width: 0, height: 0 });
  const zoom = useRef(notZoomed);
  const last = useRef<Fingers | null>(null);
  const tappedAt = useRef(0);
  /** How far one finger has pushed what isn't zoomed to the side. */
  const pushed = useRef(0);
  const [scale] = useState(() => new Animated.Value(1));
  // Applied before the scale in the transform, so its points aren't multiplied by the scale.
  const [offset] = useState(() => new Animated.ValueXY());

  // Touches come in page coordinates, so the measured corner of the box is subtracted.
  const inside = ({ x, y }: Fingers) => ({ x: x - box.current.left, y: y - box.current.top });
  function show(next: Zoom) {
    zoom.current = next;
    scale.setValue(next.scale);
    offset.setValue(next);
  }
  function follow(event: GestureResponderEvent) {
    const fingers = fingersOf(event);
    const before = last.current;
    // Stored before the check below, so that after a finger comes or goes the next move starts
    // from the new position instead of jumping.
    last.current = fingers;
    // Another finger has come or gone.
    if (!fingers || !before || fingers.count !== before.count) return;
    const hasMoved = Math.hypot(fingers.x - before.x, fingers.y - before.y) > tapSlop;
    // A drag must not count as the first tap of a double tap.
    if (hasMoved) tappedAt.current = 0;
    // One finger swipes only at scale 1 and if somebody listens. Otherwise it moves the content.
    if (onSwipe && fingers.count === 1 && zoom.current.scale === 1) {
      pushed.current += fingers.x - before.x;
      offset.setValue({ x: pushed.current, y: 0 });
      return;
    }
    pushed.current = 0;
    // From 100 to 150 points apart gives 1.5. One finger has a distance of 0, which can't be
    // divided by, so the scale is kept.
    const factor = before.apart ? fingers.apart / before.apart : 1;
    show(zoomBy(zoom.current, factor, inside(before), inside(fingers), box.current));
  }
  function begin(event: GestureResponderEvent) {
    last.current = fingersOf(event);
    if (!last.current || last.current.count > 1) return;
    const now = Date.now();
    const isSecond = now - tappedAt.current < doubleTapTime;
    // Taps at 1000 and 1200 ms make a pair. Resetting to 0 keeps a third tap from pairing with the
    // second.
    tappedAt.current = isSecond ? 0 : now;
    if (!isSecond) return;
    const factor = zoom.current.scale > 1 ? 0 : doubleTapScale;
    const at = inside(last.current);
    show(zoomBy(zoom.current, factor, at, at, box.current));
  }
  function end() {
    const distance = pushed.current;
    if (!distance) return;
    pushed.current = 0;
    // Returns to the offset of the current zoom, whether or not the push was long enough.
    Animated.spring(offset, { toValue: zoom.current, useNativeDriver: false }).start();
    // A push of -80 goes left and calls `onSwipe(1)`; exactly 60 either way does nothing.
    if (Math.abs(distance) > swipeDistance) onSwipe?.(distance < 0 ? 1 : -1);
  }
  return (
    <View
      ref={place}
      onLayout={() =>
        place.current?.measureInWindow((left, top, width, height) => {
          box.current = { left, top, width, height };
        })
      }
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={begin}
      onResponderMove={follow}
      onResponderRelease={end}
      style={[styles.place, ownTouches]}
    >
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          styles.content,
          { transform: [...offset.getTranslateTransform(), { scale }] },
        ]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

/**
 * The content takes no touches, so they all land on `place`, which also clips what is zoomed
 * beyond it.
 */
const styles = StyleSheet.create({
  place: { flex: 1, overflow: 'hidden' },
  content: { pointerEvents: 'none' },
});
