import { useCallback, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

import { type Show, ShowPart } from './ShowPart';
import { spacing, useColors } from './theme';
import { useEdge } from './useEdge';

interface ScrollerProps extends Omit<ScrollViewProps, 'onScroll'> {
  /** Off where nothing is above it, or something with an edge of its own. */
  hasEdge?: boolean;
  /** The same line at the bottom, above buttons that stay. */
  hasLowerEdge?: boolean;
  /** Where it stood before, for a page that comes back. */
  startsAt?: number;
  onMoved?: (offset: number) => void;
}

/** What scrolls on a page. Its parts come into view through `ShowPart`. */
export function Scroller({
  hasEdge = true,
  hasLowerEdge = false,
  startsAt = 0,
  onMoved,
  style,
  children,
  ...props
}: ScrollerProps) {
  const colors = useColors();
  const edge = useEdge();
  const [goesOn, setGoesOn] = useState(false);
  const scroller = useRef<ScrollView>(null);
  const offset = useRef(0);
  /** Until the content is long enough for it, or the person scrolls. */
  const wanted = useRef(startsAt);
  const heights = useRef({ shown: 0, content: 0 });
  function measure(changes: Partial<typeof heights.current> = {}) {
    const { shown, content } = Object.assign(heights.current, changes);
    // The end of a page is blank.
    setGoesOn(content - shown - offset.current > spacing.large);
    if (!wanted.current || !shown || content - shown < wanted.current) return;
    scroller.current?.scrollTo({ y: wanted.current, animated: false });
    wanted.current = 0;
  }
  const showPart = useCallback<Show>(
    (part, atTop = false) =>
      scroller.current
        ?.getNativeScrollRef()
        ?.measureInWindow((_left, pageTop, _width, pageHeight) =>
          part.measureInWindow((_partLeft, partTop, _partWidth, partHeight) => {
            const above = partTop - spacing.small - pageTop;
            const below = partTop + partHeight + spacing.small - pageTop - pageHeight;
            // Of what is longer than the page, the beginning shows.
            const distance = atTop || above < 0 ? above : Math.max(0, Math.min(above, below));
            if (distance) scroller.current?.scrollTo({ y: Math.max(0, offset.current + distance) });
          }),
        ),
    [],
  );
  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.y;
        onMoved?.(offset.current);
        edge.setMoved(offset.current > 0);
        measure();
      }}
      onLayout={({ nativeEvent }) => measure({ shown: nativeEvent.layout.height })}
      onContentSizeChange={(_width, content) => measure({ content })}
      style={[
        hasEdge && edge.style,
        hasLowerEdge && {
          borderBottomWidth: 1,
          borderBottomColor: goesOn ? colors.border : 'transparent',
        },
        style,
      ]}
      {...props}
    >
      <ShowPart value={showPart}>{children}</ShowPart>
    </ScrollView>
  );
}
