/*
 * Shows the studio's current message as a bar across the screen. The text comes from the shared
 * studio state, and a touch clears it there through `tell`, after which the bar renders nothing.
 */
import { StyleSheet } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { tell } from '../studio/studio';
import { useStudio, useStudioState } from './studioContext';

/** What happened last. A touch puts it away. */
export function StudioMessage() {
  const colors = useColors();
  const studio = useStudio();
  const message = useStudioState((state) => state.message);
  // This has to stay below the hooks, since React needs the same hooks to run in every render,
  // with or without a message.
  if (!message) return null;
  return (
    <Touchable
      accessibilityLiveRegion="polite"
      accessibilityLabel={message}
      accessibilityHint="Closes this message"
      onPress={() => tell(studio, '')}
      style={[styles.message, { backgroundColor: colors.raised }]}
    >
      <Text variant="label" style={styles.words}>
        {message}
      </Text>
      <Icon name="close" size={18} color="mutedText" />
    </Touchable>
  );
}

/**
 * The words take the width that is left, so a long message wraps and the icon keeps its place at
 * the end.
 */
const styles = StyleSheet.create({
  message: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    marginHorizontal: spacing.gutter,
    marginBottom: spacing.small,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radii.medium,
  },
  words: { flex: 1 },
});
