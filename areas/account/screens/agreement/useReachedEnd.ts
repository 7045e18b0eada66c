import { useRef, useState } from 'react';
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';

/** Points from the end that still count as the end. */
const tolerance = 24;

/** Whether a scroll view has reached the end of its content, and the props that watch it. */
export function useReachedEnd() {
  const [hasReachedEnd, setReachedEnd] = useState(false);
  const heights = useRef({ visible: 0, content: 0, offset: 0 });
  const ref = useRef<ScrollView>(null);

  function isAtEnd() {
    const { visible, content, offset } = heights.current;
    return visible > 0 && content > 0 && content - visible - offset <= tolerance;
  }

  function update(changes: Partial<typeof heights.current>) {
    Object.assign(heights.current, changes);
    if (isAtEnd()) setReachedEnd(true);
  }

  function onLayout({ nativeEvent }: LayoutChangeEvent) {
    // The button that appears below must not hide the last lines.
    if (isAtEnd()) ref.current?.scrollToEnd({ animated: false });
    update({ visible: nativeEvent.layout.height });
  }

  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    update({
      visible: nativeEvent.layoutMeasurement.height,
      content: nativeEvent.contentSize.height,
      offset: nativeEvent.contentOffset.y,
    });
  }

  const watch = {
    ref,
    onScroll,
    scrollEventThrottle: 80,
    // The throttle may drop the last event.
    onScrollEndDrag: onScroll,
    onMomentumScrollEnd: onScroll,
    // A text that fits is never scrolled.
    onLayout,
    onContentSizeChange: (_width: number, height: number) => update({ content: height }),
  };
  return [hasReachedEnd, watch] as const;
}
