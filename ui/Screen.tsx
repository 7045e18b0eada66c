import { createContext, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { KeyboardSpace } from './KeyboardSpace';
import { Scroller } from './Scroller';
import { column, spacing, useColors } from './theme';
import { useEdge } from './useEdge';

/** For lists that scroll themselves: whether their rows go under the screen's header. */
export const ReportMoved = createContext<(isMoved: boolean) => void>(() => {});

interface ScreenProps {
  /** Above the scrolling content: a ScreenHeader, filters. */
  header?: ReactNode;
  /** Below the scrolling content, above the keyboard. */
  footer?: ReactNode;
  /** Off for screens with a list, which scrolls itself. */
  scrolls?: boolean;
  /** Off where what scrolls has bars with edges of their own above it. */
  hasEdge?: boolean;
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
  hasEdge = true,
  padded = scrolls,
  aboveTabs = false,
  style,
  children,
}: ScreenProps) {
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const bottom = aboveTabs ? 0 : insets.bottom;
  const edge = useEdge();
  const ownBottom = StyleSheet.flatten(style)?.paddingBottom;
  const showsEdge = Boolean(header) && hasEdge;
  return (
    <KeyboardSpace style={[styles.fill, { backgroundColor: colors.background }]}>
      <View
        style={[
          styles.column,
          { paddingTop: insets.top, paddingLeft: insets.left, paddingRight: insets.right },
        ]}
      >
        {header}
        {scrolls ? (
          <Scroller
            hasEdge={showsEdge}
            hasLowerEdge={Boolean(footer)}
            style={styles.fill}
            contentContainerStyle={[
              styles.content,
              padded && styles.padded,
              { paddingBottom: Math.max(spacing.large, footer ? 0 : bottom + spacing.snug) },
              style,
              // A page's own distance begins above the navigation bar, too.
              !footer && typeof ownBottom === 'number' && { paddingBottom: ownBottom + bottom },
            ]}
          >
            {children}
          </Scroller>
        ) : (
          <View
            style={[
              styles.fill,
              showsEdge && edge.style,
              padded && styles.padded,
              !footer && { paddingBottom: bottom },
              style,
            ]}
          >
            <ReportMoved value={edge.setMoved}>{children}</ReportMoved>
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
