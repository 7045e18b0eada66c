import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { spacing } from './theme';
import { useIsCramped } from './useIsCramped';

/** The buttons below a page that scrolls. While one types on a small phone, its fields have their room. */
export function PageFooter({ children }: PropsWithChildren) {
  if (useIsCramped()) return null;
  return <View style={styles.footer}>{children}</View>;
}

const styles = StyleSheet.create({
  footer: { gap: spacing.small, paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
