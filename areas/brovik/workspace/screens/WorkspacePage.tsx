import { type ReactNode, type RefObject, useRef } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';

import { ScrollTo } from '@/ui/Screen';
import { spacing, useColors } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import { useWorkspace } from './useWorkspace';

interface WorkspacePageProps {
  /** Off for rows from edge to edge. */
  padded?: boolean;
  /** Keeps how far down the person was, for when the page shows again. */
  placeRef?: RefObject<number>;
  children: ReactNode;
}

/** What a tab shows, unless it is a long list. Pulled down, the workspace loads everything anew. */
export function WorkspacePage({ padded = true, placeRef, children }: WorkspacePageProps) {
  const workspace = useWorkspace();
  const colors = useColors();
  const pull = usePull(workspace.refresh);
  const scroller = useRef<ScrollView>(null);
  const hasReturned = useRef(false);

  function returnToPlace() {
    if (placeRef?.current && !hasReturned.current) {
      scroller.current?.scrollTo({ y: placeRef.current, animated: false });
    }
    hasReturned.current = true;
  }

  return (
    <ScrollView
      ref={scroller}
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => {
        if (placeRef) placeRef.current = nativeEvent.contentOffset.y;
      }}
      onContentSizeChange={returnToPlace}
      keyboardShouldPersistTaps="handled"
      refreshControl={
        <RefreshControl
          {...pull}
          colors={[colors.accent]}
          progressBackgroundColor={colors.raised}
        />
      }
      contentContainerStyle={[styles.page, padded && styles.padded]}
    >
      <ScrollTo value={(y) => scroller.current?.scrollTo({ y })}>{children}</ScrollTo>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, gap: 14, paddingTop: spacing.medium, paddingBottom: spacing.large },
  padded: { paddingHorizontal: spacing.gutter },
});
