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
import { sidewaysScroll } from '@/ui/sidewaysScroll';
import { motion } from '@/ui/theme';
import { glide } from '@/ui/useGlide';

interface SwipeToReplyProps {
  onReply: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** In points: where a swipe starts, and where it counts as a reply. */
const startDistance = 24;
const replyDistance = 55;
const maxSlant = 16;
const maxOffset = 72;

/** Swiping a message to the right replies to it. */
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
        if (sidewaysScroll.isHeld) return false;
        return x > startDistance && Math.abs(y) < maxSlant;
      }}
      onResponderGrant={() => setPulled(true)}
      onResponderMove={(event) => {
        const { x } = distance(event);
        shift.setValue(Math.min(Math.max(0, x - startDistance), maxOffset));
      }}
      onResponderRelease={(event) => {
        letGo();
        if (distance(event).x > replyDistance) onReply();
      }}
      onResponderTerminationRequest={() => false}
      onResponderTerminate={letGo}
    >
      {isPulled && (
        <Animated.View
          style={[styles.sign, { opacity: Animated.divide(shift, replyDistance - startDistance) }]}
        >
          <Icon name="arrow-undo" size={20} color="accent" />
        </Animated.View>
      )}
      {/* Transform only while swiping: otherwise each row costs a layer. */}
      <Animated.View style={isPulled && { transform: [{ translateX: shift }] }}>
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { position: 'absolute', left: 0, top: 0, bottom: 0, justifyContent: 'center' },
});
