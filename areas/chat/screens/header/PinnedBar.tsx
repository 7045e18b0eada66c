/*
 * Shows the chat's pinned message in one line below a pin icon's height, and nothing at all while
 * none is pinned.
 */
import { StyleSheet, View } from 'react-native';

import { compactMessagePreview } from '@/areas/richText';
import { Icon } from '@/ui/Icon';
import { ownDirection, Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { useChat } from '../chatContext';

export function PinnedBar() {
  const colors = useColors();
  const pinned = useChat((state) => state.pinnedMessage);
  // Stands after both hooks, so their order stays the same when a message is pinned or unpinned.
  if (!pinned) return null;
  return (
    <View style={[styles.bar, { backgroundColor: colors.bar, borderBottomColor: colors.border }]}>
      <Icon name="pin" size={16} color="accent" />
      <Text variant="note" color="softText" numberOfLines={1} style={[ownDirection, styles.words]}>
        {compactMessagePreview(pinned, 180) || 'Pinned message'}
      </Text>
    </View>
  );
}

/**
 * `flex: 1` gives the words the rest of the row, so a long message is cut there and not beyond the
 * edge.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 40,
    paddingHorizontal: spacing.gutter,
    borderBottomWidth: 1,
  },
  words: { flex: 1 },
});
