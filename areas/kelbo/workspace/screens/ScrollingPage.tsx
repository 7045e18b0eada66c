/*
 * Wraps a page's content in a scroll view and lets anything inside ask to be brought into sight.
 * The page passes `showPart` down through the `ShowPart` context. A step's message picks it up
 * there and calls it once its banner is on screen.
 */
import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { Banner } from '@/ui/Banner';
import { ShowPart, useShowPart } from '@/ui/ShowPart';
import { useEdge } from '@/ui/useEdge';

interface ScrollingPageProps {
  contentStyle: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function ScrollingPage({ contentStyle, children }: ScrollingPageProps) {
  const edge = useEdge();
  const scroller = useRef<ScrollView>(null);
  const { showPart, onScroll } = useShowPart(scroller);
  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={(event) => {
        onScroll(event);
        // True only below the top: an offset of 12 gives true, while 0 or a negative offset from
        // an overscroll bounce gives false.
        edge.setMoved(event.nativeEvent.contentOffset.y > 0);
      }}
      style={[styles.fill, edge.style]}
      contentContainerStyle={contentStyle}
    >
      <ShowPart value={showPart}>{children}</ShowPart>
    </ScrollView>
  );
}

interface StepMessageProps {
  message: string;
  kind?: 'info' | 'success' | 'warning' | 'error';
}

/** What has come of a step. The button for it may be too far away for anybody to see this. */
export function StepMessage({ message, kind = 'info' }: StepMessageProps) {
  const showPart = useContext(ShowPart);
  const line = useRef<View>(null);
  useEffect(() => {
    // An empty message renders no view, so there is nothing to scroll to. Setting the same text
    // again doesn't rerun this effect, so the page stays where it is.
    if (message && line.current) showPart(line.current);
  }, [message, showPart]);
  return (
    message !== '' && (
      <View ref={line} collapsable={false}>
        <Banner kind={kind} message={message} />
      </View>
    )
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
