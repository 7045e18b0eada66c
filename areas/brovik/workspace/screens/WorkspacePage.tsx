import type { ReactNode } from 'react';
import { RefreshControl, StyleSheet } from 'react-native';

import { Scroller } from '@/ui/Scroller';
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
  return (
    <Scroller
      style={styles.overBar}
      refreshControl={
        <RefreshControl
          {...pull}
          colors={[colors.accent]}
          progressBackgroundColor={colors.raised}
        />
      }
      contentContainerStyle={[styles.page, padded && styles.padded]}
    >
      {children}
    </Scroller>
  );
}

const styles = StyleSheet.create({
  // The workspace's own bar has a line already.
  overBar: { marginTop: -1 },
  page: { flexGrow: 1, gap: 14, paddingTop: spacing.medium, paddingBottom: spacing.large },
  padded: { paddingHorizontal: spacing.gutter },
});
