import { type ReactNode, useRef } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';

import { ShowPart, useShowPart } from '@/ui/ShowPart';
import { spacing, useColors } from '@/ui/theme';
import { useEdge } from '@/ui/useEdge';
import { usePull } from '@/ui/usePull';
import { useWorkspace } from './useWorkspace';

interface WorkspacePageProps {
  /** Off for rows from edge to edge. */
  padded?: boolean;
  children: ReactNode;
}

/** What a tab shows, unless it is a long list. Pulled down, the workspace loads everything anew. */
export function WorkspacePage({ padded = true, children }: WorkspacePageProps) {
  const workspace = useWorkspace();
  const colors = useColors();
  const pull = usePull(workspace.refresh);
  const scroller = useRef<ScrollView>(null);
  const { showPart, onScroll } = useShowPart(scroller);
  const edge = useEdge();

  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onScroll={(event) => {
        onScroll(event);
        edge.setMoved(event.nativeEvent.contentOffset.y > 0);
      }}
      style={[edge.style, styles.overBar]}
      refreshControl={
        <RefreshControl
          {...pull}
          colors={[colors.accent]}
          progressBackgroundColor={colors.raised}
        />
      }
      contentContainerStyle={[styles.page, padded && styles.padded]}
    >
      <ShowPart value={showPart}>{children}</ShowPart>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  // The workspace's own bar has a line already.
  overBar: { marginTop: -1 },
  page: { flexGrow: 1, gap: 14, paddingTop: spacing.medium, paddingBottom: spacing.large },
  padded: { paddingHorizontal: spacing.gutter },
});
