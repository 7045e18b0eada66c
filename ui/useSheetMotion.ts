/*
 * One animated value, 0 for gone and 1 for open, drives the scrim's opacity and the sheet's place.
 * Changes of `isOpen` glide it, and a pull sets it directly. The caller passes the sheet's
 * measured height to `setHeight`, and keeps the sheet mounted until `onGone`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  Animated,
  type GestureResponderEvent,
  type GestureResponderHandlers,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native';

import { motion } from './theme';
import { glide } from './useGlide';
import { useReducedMotion } from './useReducedMotion';

interface SheetMotion {
  isOpen: boolean;
  onClose: () => void;
  /** When the sheet has left the screen. */
  onGone: () => void;
}

/** In points. */
const dismissDistance = 90;

/** Slides a sheet in and out, and lets people pull it down by its upper edge. */
export function useSheetMotion({ isOpen, onClose, onGone }: SheetMotion) {
  const isReduced = useReducedMotion();
  const { height: screenHeight } = useWindowDimensions();
  // Until it is measured, the sheet counts as tall as the window, so it starts fully below its
  // place.
  const [height, setHeight] = useState(screenHeight);
  const [shown] = useState(() => new Animated.Value(0));

  const leave = useEffectEvent(onGone);
  // Stopping reports `finished` as false, so a sheet opened again while it leaves never calls
  // `onGone`.
  useEffect(() => {
    const movement = glide(shown, isOpen ? 1 : 0, isOpen ? motion.sheet : motion.move);
    movement.start(({ finished }) => {
      if (finished && !isOpen) leave();
    });
    return movement.stop;
  }, [isOpen, shown]);

  const startY = useRef(0);
  const pulledBy = (event: GestureResponderEvent) =>
    Math.max(0, event.nativeEvent.pageY - startY.current);
  const pullHandlers: GestureResponderHandlers = {
    onStartShouldSetResponder: () => true,
    onResponderGrant: (event) => {
      startY.current = event.nativeEvent.pageY;
    },
    // With a height of 400, a pull of 100 gives 0.75, which moves the sheet down by 100.
    onResponderMove: (event) => shown.setValue(1 - pulledBy(event) / height),
    onResponderRelease: (event) => {
      // Glides back first, so the sheet returns if the caller keeps it open; otherwise the closing
      // glide takes over the value.
      glide(shown, 1, motion.quick).start();
      if (pulledBy(event) > dismissDistance) onClose();
    },
    onResponderTerminate: () => glide(shown, 1, motion.quick).start(),
  };

  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  // A second press on the choice that closed the sheet must do nothing.
  const pointerEvents: ViewStyle['pointerEvents'] = isOpen ? 'auto' : 'none';
  return {
    scrimStyle: { opacity: shown },
    sheetStyle: [
      { pointerEvents },
      isReduced ? { opacity: shown } : { transform: [{ translateY }] },
    ],
    pullHandlers,
    setHeight,
  };
}
