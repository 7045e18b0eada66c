import { useRef, useState } from 'react';
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';

/** How near the end counts as the end. */
const tolerance = 24;

/** Whether a scroll view has once shown the end of its content, and the properties to watch it with. */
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
    // What appears below must not push the last lines out of sight.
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
    // The throttle may swallow the last report, the one that counts.
    onScrollEndDrag: onScroll,
    onMomentumScrollEnd: onScroll,
    // Text that fits is never scrolled.
    onLayout,
    onContentSizeChange: (_width: number, height: number) => update({ content: height }),
  };
  return [hasReachedEnd, watch] as const;
}
