/*
 * Fills a place that has no content with an icon, a title, and optionally a note and an action
 * below them. `ErrorState` builds on it and passes its retry button as the child.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { spacing } from './theme';

export interface EmptyStateProps {
  icon: IconName;
  title: string;
  note?: string;
  /** A button that helps, if there is one. */
  children?: ReactNode;
}

export function EmptyState({ icon, title, note, children }: EmptyStateProps) {
  // `Boolean(note)` matters for an empty note: `'' && …` would leave a bare string in the `View`,
  // and React Native wants strings inside a `Text`.
  return (
    // Read out when a search ends in it.
    <View accessibilityLiveRegion="polite" style={styles.state}>
      <Icon name={icon} size={32} color="mutedText" style={styles.icon} />
      <Text variant="strong" style={styles.text}>
        {title}
      </Text>
      {Boolean(note) && (
        <Text variant="note" color="mutedText" style={styles.text}>
          {note}
        </Text>
      )}
      {children && <View style={styles.action}>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  state: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.large,
  },
  icon: { marginBottom: spacing.small },
  text: { textAlign: 'center' },
  action: { marginTop: spacing.snug },
});
