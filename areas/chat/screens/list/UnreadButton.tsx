import { StyleSheet, View } from 'react-native';
import { type StoreApi, useStore } from 'zustand';

import { inbox } from '@/navigation/inbox';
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
  const { conversationId } = useChatScreen().chat;
  const messageId = useChat(({ firstUnreadId, searchQuery }) => (searchQuery ? '' : firstUnreadId));
  // One that isn't loaded yet is older than the list.
  const time = useChat(({ messages }) => messages.find(({ id }) => id === messageId)?.ts ?? 0);
  const isAbove = useStore(view, ({ since, hasSeenUnread }) => !hasSeenUnread && time < since);
  if (!messageId || !isAbove) return null;
  return (
    <View style={styles.anchor}>
      <Touchable
        onPress={() => inbox.leave({ pendingChatTarget: { conversationId, messageId } })}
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
