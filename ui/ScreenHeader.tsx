import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from './IconButton';
import { useOwnHeader } from './OwnHeader';
import { ownDirection, Text } from './Text';
import { sizes, spacing } from './theme';
import { usePageTitle } from './usePageTitle';

interface ScreenHeaderProps {
  title: string;
  /** Below the title, such as whose record it is. */
  note?: string;
  /** For pages opened from another one. Shows the back arrow. */
  onBack?: () => void;
  /** For screen readers: where the arrow leads. */
  backLabel?: string;
  /** A record's state: beside the words, or below them where these need the room. */
  state?: ReactNode;
  /** At most two icon buttons. */
  children?: ReactNode;
}

export function ScreenHeader({
  title,
  note,
  onBack,
  backLabel = 'Back',
  state,
  children,
}: ScreenHeaderProps) {
  useOwnHeader(Boolean(onBack));
  usePageTitle(title);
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
      <View style={[styles.words, Boolean(state) && styles.wrapping]}>
        <View style={state ? styles.stated : undefined}>
          <Text variant={onBack ? 'heading' : 'title'} numberOfLines={note ? 1 : 2}>
            {title}
          </Text>
          {Boolean(note) && (
            <Text
              variant="note"
              color="mutedText"
              numberOfLines={1}
              maxFontSizeMultiplier={1.2}
              style={ownDirection}
            >
              {note}
            </Text>
          )}
        </View>
        {state}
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
    paddingVertical: 5,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  back: { marginLeft: -spacing.snug, marginRight: spacing.tiny },
  words: { flex: 1 },
  wrapping: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 10,
    rowGap: 2,
    // Up to the edge of the cards below.
    marginRight: 10,
  },
  stated: { flexGrow: 1, maxWidth: '100%' },
});
