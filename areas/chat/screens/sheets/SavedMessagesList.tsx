/*
 * Shows the saved messages of the current chat in a sheet. The inner component reads them when it
 * mounts and again when the chat changes, and goes from a loading state to a list that brings its
 * own empty state. Pressing a row closes the sheet and then leads to the message in the chat.
 */
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { LoadingState } from '@/ui/LoadingState';
import { Sheet } from '@/ui/Sheet';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing } from '@/ui/theme';
import { fmtDateDivider, senderNameOf } from '../..';
import { findSavedMessages } from '../../messages/savedMessages';
import { useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';

interface SavedMessagesListProps {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * The FlatList does the scrolling, so the sheet's own is turned off.
 */
export const SavedMessagesList = ({ isOpen, onClose }: SavedMessagesListProps) => (
  <Sheet visible={isOpen} title="Saved Messages" scrolls={false} padded={false} onClose={onClose}>
    <SavedMessages onClose={onClose} />
  </Sheet>
);

/** They are read each time that the sheet opens. */
function SavedMessages({ onClose }: { onClose: () => void }) {
  const { chat, showMessage } = useChatScreen();
  // Null means that nothing has been read yet, whereas an empty array is a finished result.
  // Starting with an empty array would flash the empty text before the messages arrive.
  const [messages, setMessages] = useState<ChatMessage[] | null>(null);
  useEffect(() => {
    findSavedMessages(chat).then(setMessages, (error) => {
      console.warn('[ChatView] saved messages could not be read', error);
      // Ends the loading state, which would otherwise stay for as long as the sheet is open.
      setMessages([]);
    });
  }, [chat]);
  if (!messages) return <LoadingState />;
  return (
    <FlatList
      data={messages}
      keyExtractor={({ id }) => id}
      ListEmptyComponent={<EmptyState icon="bookmark-outline" title="No saved messages yet" />}
      renderItem={({ item }) => (
        <Touchable
          onPress={() => {
            // The sheet has to begin closing before the wait in afterSheet starts, or the jump
            // would come while it is still open.
            onClose();
            afterSheet(() => showMessage(item.id));
          }}
          style={styles.row}
        >
          <Icon name="bookmark" size={20} color="accent" />
          <View style={styles.words}>
            <Text numberOfLines={3} style={ownDirection}>
              {compactMessagePreview(item)}
            </Text>
            <Text variant="caption" color="mutedText" numberOfLines={1}>
              {senderNameOf(chat, item)} · {fmtDateDivider(item.ts)}
            </Text>
          </View>
        </Touchable>
      )}
      contentContainerStyle={styles.list}
    />
  );
}

/**
 * The minimum height also gives the empty state room, as it is drawn inside the list.
 */
const styles = StyleSheet.create({
  list: { minHeight: 220, paddingBottom: spacing.large },
  row: {
    flexDirection: 'row',
    gap: spacing.medium,
    paddingVertical: spacing.snug,
    paddingHorizontal: spacing.gutter,
  },
  words: { flex: 1, gap: 2 },
});
