import { createContext, type ReactNode, useCallback, useContext, useEffect, useRef } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { Banner } from '@/ui/Banner';
import { spacing } from '@/ui/theme';

/** Scrolls as far as needed to show a part of the page. */
const ShowPart = createContext<(part: View) => void>(() => {});

interface ScrollingPageProps {
  contentStyle: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function ScrollingPage({ contentStyle, children }: ScrollingPageProps) {
  const scroller = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const visible = useRef({ top: 0, height: 0 });
  const showPart = useCallback((part: View) => {
    if (!content.current) return;
    part.measureLayout(content.current, (_left, partTop, _width, partHeight) => {
      const { top, height } = visible.current;
      const highest = Math.max(0, partTop - spacing.small);
      const lowest = partTop + partHeight + spacing.small - height;
      if (partTop < top) scroller.current?.scrollTo({ y: highest });
      else if (lowest > top) scroller.current?.scrollTo({ y: lowest });
    });
  }, []);
  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => {
        visible.current.top = nativeEvent.contentOffset.y;
      }}
      onLayout={({ nativeEvent }) => {
        visible.current.height = nativeEvent.layout.height;
      }}
      style={styles.fill}
    >
      <View ref={content} style={contentStyle}>
        <ShowPart value={showPart}>{children}</ShowPart>
      </View>
    </ScrollView>
  );
}

interface StepMessageProps {
  message: string;
  kind?: 'info' | 'success' | 'error';
}

/** What has come of a step. The button for it may be too far away for anybody to see this. */
export function StepMessage({ message, kind = 'info' }: StepMessageProps) {
  const showPart = useContext(ShowPart);
  const line = useRef<View>(null);
  useEffect(() => {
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
