import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, type GestureResponderHandlers } from 'react-native';

/** How far something may be moved from its first position, in points. */
interface DragLimits {
  left: number;
  right: number;
  up: number;
  down: number;
}

/** Less is a press. */
const minDistance = 4;

const clamp = (value: number, min: number, max: number) =>
  Math.max(min, Math.min(Math.max(min, max), value));

interface Offset {
  x: number;
  y: number;
}

/** Where it starts, and what notes where it comes to rest, for something that mounts again. */
interface KeptOffset {
  offset: Offset;
  keep: (offset: Offset) => void;
}

/** Lets people move something that floats. Beyond its limits, it springs back. */
export function useDrag({ left, right, up, down }: DragLimits, kept?: KeptOffset) {
  const resting = useRef(kept?.offset ?? { x: 0, y: 0 });
  const [offset] = useState(() => new Animated.ValueXY(kept?.offset));
  const start = useRef({ x: 0, y: 0 });
  const wasDragged = useRef(false);

  const movedBy = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    x: pageX - start.current.x,
    y: pageY - start.current.y,
  });
  const settle = (x: number, y: number) => {
    resting.current = { x: clamp(x, -left, right), y: clamp(y, -up, down) };
    kept?.keep(resting.current);
    Animated.spring(offset, {
      toValue: resting.current,
      friction: 8,
      useNativeDriver: false,
    }).start();
  };
  const rest = (event: GestureResponderEvent) => {
    const moved = movedBy(event);
    settle(resting.current.x + moved.x, resting.current.y + moved.y);
  };
  const stayInside = useEffectEvent(() => settle(resting.current.x, resting.current.y));
  // The window may be smaller than before.
  useEffect(() => stayInside(), [left, right, up, down]);

  const handlers: GestureResponderHandlers = {
    onStartShouldSetResponderCapture: ({ nativeEvent: { pageX, pageY } }) => {
      start.current = { x: pageX, y: pageY };
      wasDragged.current = false;
      return false;
    },
    // Takes the touch from the buttons inside.
    onMoveShouldSetResponderCapture: (event) => {
      const { x, y } = movedBy(event);
      return Math.abs(x) > minDistance || Math.abs(y) > minDistance;
    },
    onResponderGrant: () => {
      wasDragged.current = true;
    },
    onResponderMove: (event) => {
      const { x, y } = movedBy(event);
      offset.setValue({ x: resting.current.x + x, y: resting.current.y + y });
    },
    onResponderRelease: rest,
    onResponderTerminate: rest,
  };
  /** Browsers report a press also at the end of a drag with the mouse. */
  const unlessDragged = (act: () => void) => () => {
    if (!wasDragged.current) act();
  };
  return { style: { transform: offset.getTranslateTransform() }, handlers, unlessDragged };
}
