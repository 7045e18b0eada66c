import { createContext, type ReactNode, useCallback, useContext, useEffect, useRef } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { Banner } from '@/ui/Banner';
import { spacing } from '@/ui/theme';

/** Scrolls back to a part of the page that is above what is visible. */
const ScrollBackTo = createContext<(part: View) => void>(() => {});

interface ScrollingPageProps {
  contentStyle: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function ScrollingPage({ contentStyle, children }: ScrollingPageProps) {
  const scroller = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const top = useRef(0);
  const scrollBackTo = useCallback((part: View) => {
    if (!content.current) return;
    part.measureLayout(content.current, (_left, y) => {
      if (y < top.current) scroller.current?.scrollTo({ y: Math.max(0, y - spacing.small) });
    });
  }, []);
  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => {
        top.current = nativeEvent.contentOffset.y;
      }}
      style={styles.fill}
    >
      <View ref={content} style={contentStyle}>
        <ScrollBackTo value={scrollBackTo}>{children}</ScrollBackTo>
      </View>
    </ScrollView>
  );
}

/** What has come of a step. The button for it may be so far below that nobody would see this. */
export function StepMessage({ message }: { message: string }) {
  const scrollBackTo = useContext(ScrollBackTo);
  const line = useRef<View>(null);
  useEffect(() => {
    if (message && line.current) scrollBackTo(line.current);
  }, [message, scrollBackTo]);
  return (
    message !== '' && (
      <View ref={line} collapsable={false}>
        <Banner kind="info" message={message} />
      </View>
    )
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
