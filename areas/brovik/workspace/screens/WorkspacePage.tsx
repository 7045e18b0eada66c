import type { ReactNode } from 'react';
import { RefreshControl, StyleSheet } from 'react-native';

import { Scroller } from '@/ui/Scroller';
import { spacing, useColors } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import { useWorkspace } from './useWorkspace';

interface WorkspacePageProps {
  /** Off where the content has room around it, as above a list. */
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
      hasLowerEdge
      style={styles.overBars}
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
  // The bars above and below have lines of their own.
  overBars: { marginVertical: -1 },
  page: { flexGrow: 1, gap: 14, paddingBottom: spacing.large },
  padded: { paddingTop: spacing.medium, paddingHorizontal: spacing.gutter },
});
