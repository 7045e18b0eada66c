import { type ReactNode, useRef } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';

import { ScrollTo } from '@/ui/Screen';
import { spacing, useColors } from '@/ui/theme';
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

  return (
    <ScrollView
      ref={scroller}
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
