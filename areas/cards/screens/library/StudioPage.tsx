import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Screen } from '@/ui/Screen';
import { spacing, useColors } from '@/ui/theme';
import { StudioHeader } from '../StudioHeader';
import { StudioMessage } from '../StudioMessage';

interface StudioPageProps {
  /** In place of the studio's own, on pages that lead back to another one. */
  header?: ReactNode;
  /** Where the page leads on. */
  footer?: ReactNode;
  children: ReactNode;
}

export function StudioPage({ header, footer, children }: StudioPageProps) {
  const colors = useColors();
  return (
    <Screen
      header={
        <>
          {header || <StudioHeader />}
          <StudioMessage />
        </>
      }
      footer={
        footer && <View style={[styles.footer, { borderColor: colors.border }]}>{footer}</View>
      }
    >
      {children}
    </Screen>
  );
}

const styles = StyleSheet.create({
  footer: {
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.snug,
    borderTopWidth: 1,
  },
});
