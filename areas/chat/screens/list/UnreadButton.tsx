import { StyleSheet, View } from 'react-native';
import { type StoreApi, useStore } from 'zustand';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { elevation, radii, sizes, spacing, useColors } from '@/ui/theme';
import { useChat, useChatScreen } from '../chatContext';
import type { ListView } from './listView';

interface UnreadButtonProps {
  view: StoreApi<ListView>;
}

/** Jumps to the first unread message. Hidden once that was in view. */
export function UnreadButton({ view }: UnreadButtonProps) {
  const colors = useColors();
  const { showMessage } = useChatScreen();
  const firstUnread = useChat(({ firstUnreadId, visibleMessages }) =>
    firstUnreadId ? visibleMessages.find(({ id }) => id === firstUnreadId) : undefined,
  );
  const isAbove = useStore(
    view,
    ({ since, hasSeenUnread }) => !hasSeenUnread && (firstUnread?.ts ?? Infinity) < since,
  );
  if (!firstUnread || !isAbove) return null;
  return (
    <View style={styles.anchor}>
      <Touchable
        onPress={() => showMessage(firstUnread.id)}
        style={[styles.button, { backgroundColor: colors.raised }]}
      >
        <Icon name="chevron-up" size={18} color="accent" />
        <Text variant="label" color="accent">
          Unread
        </Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  anchor: {
    position: 'absolute',
    left: 0,
    right: 0,
    // Where it leads to. Below it would lie on the newest message.
    top: spacing.snug,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: sizes.touch,
    paddingLeft: spacing.snug,
    paddingRight: spacing.medium,
    borderRadius: radii.round,
    boxShadow: elevation.floating,
  },
});
