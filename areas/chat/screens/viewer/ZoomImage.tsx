/*
 * Fills its parent with one photo and lets pinch, pan and double-tap change it through shared
 * values, without a React render. Three of these hold the scale and offset on screen, three more
 * what the last gesture left. Pinch and pan count from the saved ones, so each has to save at its
 * end or the next would start with a jump.
 */
import { Image } from 'expo-image';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

const maxScale = 5;
const doubleTapScale = 2.5;

interface ZoomImageProps {
  address: string;
  onReady: () => void;
  onError: () => void;
}

/** A photo to pinch, move and double-tap. Give it a key that changes with the address. */
export function ZoomImage({ address, onReady, onError }: ZoomImageProps) {
  const { width, height } = useWindowDimensions();
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  // Where the last gesture has left the photo.
  const savedScale = useSharedValue(1);
  const savedX = useSharedValue(0);
  const savedY = useSharedValue(0);

  /** The photo's edges stay within reach. */
  const hold = (offset: number, side: number) => {
    'worklet';
    // The photo grows from its centre, so half of the added size lies beyond each side. A side of
    // 400 at scale 2.5 gives 400 * 1.5 / 2 = 300 either way. At scale 1 it gives 0, so a pan can't
    // move the photo.
    const reach = (side * (scale.value - 1)) / 2;
    return Math.min(Math.max(offset, -reach), reach);
  };
  const move = (toX: number, toY: number) => {
    'worklet';
    x.value = hold(toX, width);
    y.value = hold(toY, height);
  };
  const save = () => {
    'worklet';
    savedScale.value = scale.value;
    savedX.value = x.value;
    savedY.value = y.value;
  };

  const pinch = Gesture.Pinch()
    .onUpdate((event) => {
      scale.value = Math.min(Math.max(savedScale.value * event.scale, 1), maxScale);
    })
    .onEnd(() => {
      // A smaller scale has a smaller reach, so the offset is held again before it is saved.
      move(x.value, y.value);
      save();
    });
  const pan = Gesture.Pan()
    .maxPointers(1)
    .onUpdate(({ translationX, translationY }) => {
      move(savedX.value + translationX, savedY.value + translationY);
    })
    .onEnd(save);
  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .onEnd(() => {
      const target = scale.value > 1 ? 1 : doubleTapScale;
      scale.value = withTiming(target);
      x.value = withTiming(0);
      y.value = withTiming(0);
      // The targets are saved directly, because save() would store values from the start of the
      // animation.
      savedScale.value = target;
      savedX.value = 0;
      savedY.value = 0;
    });

  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: x.value }, { translateY: y.value }, { scale: scale.value }],
  }));
  return (
    <GestureDetector gesture={Gesture.Simultaneous(pinch, pan, doubleTap)}>
      <Animated.View style={[StyleSheet.absoluteFill, place]}>
        <Image
          source={address}
          contentFit="contain"
          accessibilityLabel="Photo"
          onLoad={onReady}
          onError={onError}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
    </GestureDetector>
  );
}
