import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from './IconButton';
import { ownDirection, Text } from './Text';
import { sizes, spacing } from './theme';

interface ScreenHeaderProps {
  title: string;
  /** Below the title, such as whose record it is. */
  note?: string;
  /** For pages opened from another one. Shows the back arrow. */
  onBack?: () => void;
  /** For screen readers: where the arrow leads. */
  backLabel?: string;
  /** At most two icon buttons. */
  children?: ReactNode;
}

export function ScreenHeader({
  title,
  note,
  onBack,
  backLabel = 'Back',
  children,
}: ScreenHeaderProps) {
  return (
    <View style={styles.header}>
      {onBack && (
        <IconButton
          icon="arrow-back"
          label={backLabel}
          color="text"
          onPress={onBack}
          style={styles.back}
        />
      )}
      <View style={styles.words}>
        <Text variant={onBack ? 'heading' : 'title'} numberOfLines={note ? 1 : 2}>
          {title}
        </Text>
        {Boolean(note) && (
          <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
            {note}
          </Text>
        )}
      </View>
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
  words: { flex: 1 },
});
