import { useCallback, useRef } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

import { type Show, ShowPart } from './ShowPart';
import { spacing } from './theme';
import { useEdge } from './useEdge';

interface ScrollerProps extends Omit<ScrollViewProps, 'onScroll'> {
  /** Off where nothing is above it, or something with an edge of its own. */
  hasEdge?: boolean;
}

/** What scrolls on a page. Its parts come into view through `ShowPart`. */
export function Scroller({ hasEdge = true, style, children, ...props }: ScrollerProps) {
  const edge = useEdge();
  const scroller = useRef<ScrollView>(null);
  const offset = useRef(0);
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
        edge.setMoved(offset.current > 0);
      }}
      style={[hasEdge && edge.style, style]}
      {...props}
    >
      <ShowPart value={showPart}>{children}</ShowPart>
    </ScrollView>
  );
}
