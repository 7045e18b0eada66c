import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from './IconButton';
import { Text } from './Text';
import { sizes, spacing } from './theme';

interface ScreenHeaderProps {
  title: string;
  /** For pages opened from another one. Shows the back arrow. */
  onBack?: () => void;
  /** At most two icon buttons. */
  children?: ReactNode;
}

export function ScreenHeader({ title, onBack, children }: ScreenHeaderProps) {
  return (
    <View style={styles.header}>
      {onBack && (
        <IconButton
          icon="arrow-back"
          label="Back"
          color="text"
          onPress={onBack}
          style={styles.back}
        />
      )}
      <Text variant={onBack ? 'heading' : 'title'} numberOfLines={2} style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingVertical: 2,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  back: { marginLeft: -spacing.snug, marginRight: spacing.tiny },
  title: { flex: 1 },
});
