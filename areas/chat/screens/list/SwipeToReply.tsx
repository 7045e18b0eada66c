import { type ReactNode, useRef, useState } from 'react';
import {
  Animated,
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';

import { Icon } from '@/ui/Icon';
import { motion } from '@/ui/theme';
import { glide } from '@/ui/useGlide';

interface SwipeToReplyProps {
  onReply: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** How far a finger goes before the swipe begins, and how far until it counts. In points. */
const begins = 24;
const counts = 55;
const maxSlant = 16;
const maxOffset = 72;

/** A pull to the right answers what it pulls. */
export function SwipeToReply({ onReply, style, children }: SwipeToReplyProps) {
  const [shift] = useState(() => new Animated.Value(0));
  const [isPulled, setPulled] = useState(false);
  const start = useRef({ x: 0, y: 0 });

  const distance = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    x: pageX - start.current.x,
    y: pageY - start.current.y,
  });
  const letGo = () =>
    glide(shift, 0, motion.quick).start(({ finished }) => {
      if (finished) setPulled(false);
    });

  return (
    <View
      style={style}
      onStartShouldSetResponderCapture={({ nativeEvent: { pageX, pageY } }) => {
        start.current = { x: pageX, y: pageY };
        return false;
      }}
      onMoveShouldSetResponderCapture={(event) => {
        const { x, y } = distance(event);
        return x > begins && Math.abs(y) < maxSlant;
      }}
      onResponderGrant={() => setPulled(true)}
      onResponderMove={(event) => {
        const { x } = distance(event);
        shift.setValue(Math.min(Math.max(0, x - begins), maxOffset));
      }}
      onResponderRelease={(event) => {
        letGo();
        if (distance(event).x > counts) onReply();
      }}
      onResponderTerminationRequest={() => false}
      onResponderTerminate={letGo}
    >
      {isPulled && (
        <Animated.View style={[styles.sign, { opacity: Animated.divide(shift, counts - begins) }]}>
          <Icon name="arrow-undo" size={20} color="accent" />
        </Animated.View>
      )}
      {/* Rows at rest are not prepared to move: that would cost each of them a layer. */}
      <Animated.View style={isPulled && { transform: [{ translateX: shift }] }}>
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { position: 'absolute', left: 0, top: 0, bottom: 0, justifyContent: 'center' },
});
