import { createContext, type ReactNode, useRef, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { KeyboardSpace } from './KeyboardSpace';
import { column, spacing, useColors } from './theme';

/** Scrolls to a height within the content of the surrounding screen. */
export const ScrollTo = createContext<(y: number) => void>(() => {});

/** Whether the content of the surrounding screen has been scrolled, so that it goes under the header. */
export const IsMoved = createContext(false);

interface ScreenProps {
  /** Above the scrolling content: a ScreenHeader, filters. */
  header?: ReactNode;
  /** Below the scrolling content, above the keyboard. */
  footer?: ReactNode;
  /** Off for screens with a list, which scrolls itself. */
  scrolls?: boolean;
  /** Off for rows from edge to edge. */
  padded?: boolean;
  /** For screens of tabs: the tab bar already leaves room at the lower edge. */
  aboveTabs?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A whole screen, clear of the phone's bars and the keyboard. */
export function Screen({
  header,
  footer,
  scrolls = true,
  padded = scrolls,
  aboveTabs = false,
  style,
  children,
}: ScreenProps) {
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const bottom = aboveTabs ? 0 : insets.bottom;
  const scroller = useRef<ScrollView>(null);
  const [isMoved, setMoved] = useState(false);
  return (
    <KeyboardSpace style={[styles.fill, { backgroundColor: colors.background }]}>
      <View
        style={[
          styles.column,
          { paddingTop: insets.top, paddingLeft: insets.left, paddingRight: insets.right },
        ]}
      >
        <IsMoved value={isMoved}>{header}</IsMoved>
        {scrolls ? (
          <ScrollView
            ref={scroller}
            keyboardShouldPersistTaps="handled"
            scrollEventThrottle={100}
            onScroll={({ nativeEvent }) => setMoved(nativeEvent.contentOffset.y > 0)}
            style={styles.fill}
            contentContainerStyle={[
              styles.content,
              padded && styles.padded,
              { paddingBottom: Math.max(spacing.large, footer ? 0 : bottom + spacing.snug) },
              style,
            ]}
          >
            <ScrollTo value={(y) => scroller.current?.scrollTo({ y })}>{children}</ScrollTo>
          </ScrollView>
        ) : (
          <View
            style={[
              styles.fill,
              padded && styles.padded,
              !footer && { paddingBottom: bottom },
              style,
            ]}
          >
            {children}
          </View>
        )}
        {footer && <View style={{ paddingBottom: bottom }}>{footer}</View>}
      </View>
    </KeyboardSpace>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, ...column },
  fill: { flex: 1 },
  content: { flexGrow: 1, gap: spacing.medium },
  padded: { paddingHorizontal: spacing.gutter },
});
