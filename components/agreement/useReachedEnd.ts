import { useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** How near the end counts as the end. */
const tolerance = 24;

/** Whether a scroll view has once shown the end of its content, and the properties to watch it with. */
export function useReachedEnd() {
  const [hasReachedEnd, setReachedEnd] = useState(false);
  const heights = useRef({ visible: 0, content: 0, offset: 0 });

  function update(changes: Partial<typeof heights.current>) {
    const { visible, content, offset } = Object.assign(heights.current, changes);
    const isMeasured = visible > 0 && content > 0;
    if (isMeasured && content - visible - offset <= tolerance) setReachedEnd(true);
  }

  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    update({
      visible: nativeEvent.layoutMeasurement.height,
      content: nativeEvent.contentSize.height,
      offset: nativeEvent.contentOffset.y,
    });
  }

  const watch = {
    onScroll,
    scrollEventThrottle: 80,
    // The throttle may swallow the last report, the one that counts.
    onScrollEndDrag: onScroll,
    onMomentumScrollEnd: onScroll,
    // Text that fits is never scrolled.
    onLayout: ({ nativeEvent }: LayoutChangeEvent) =>
      update({ visible: nativeEvent.layout.height }),
    onContentSizeChange: (_width: number, height: number) => update({ content: height }),
  };
  return [hasReachedEnd, watch] as const;
}
