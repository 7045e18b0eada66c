/*
 * Shows two sheets, one of saved and one of starred messages, which differ only in their title and
 * in the record of icon, empty text and finder that each spreads into the same row component. The
 * finder gets the chat of the surrounding screen, and its result arrives through the list's store.
 * Without rows a status takes the place of the list. Pressing a row closes the sheet before the
 * chat is asked to show that message.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { ChatMessage } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { useList } from '@/store/useList';
import { Icon, type IconName } from '@/ui/Icon';
import { ListStatus } from '@/ui/ListStatus';
import { Sheet } from '@/ui/Sheet';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing } from '@/ui/theme';
import {
  type ChatSession,
  findSavedMessages,
  findStarredMessages,
  fmtDateDivider,
  senderNameOf,
} from '../..';
import { useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';

interface ListSheetProps {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * Doubles as props of MessageRows, so a further list of this kind needs only another record and a
 * sheet around it.
 */
interface FoundMessages {
  icon: IconName;
  emptyTitle: string;
  find: (chat: ChatSession) => Promise<ChatMessage[]>;
}

const saved: FoundMessages = {
  icon: 'bookmark-outline',
  emptyTitle: 'No saved messages yet',
  find: findSavedMessages,
};

const starred: FoundMessages = {
  icon: 'star-outline',
  emptyTitle: 'No starred messages yet',
  find: findStarredMessages,
};

/**
 * The sheet's own scrolling is off because the FlatList inside scrolls by itself; nested in a
 * plain vertical scroll view it would lose its windowing.
 */
export const SavedMessagesList = ({ isOpen, onClose }: ListSheetProps) => (
  <Sheet visible={isOpen} title="Saved Messages" scrolls={false} padded={false} onClose={onClose}>
    <MessageRows {...saved} onClose={onClose} />
  </Sheet>
);

export const StarredMessagesList = ({ isOpen, onClose }: ListSheetProps) => (
  <Sheet visible={isOpen} title="Starred Messages" scrolls={false} padded={false} onClose={onClose}>
    <MessageRows {...starred} onClose={onClose} />
  </Sheet>
);

/** The messages are read each time that the sheet opens. A press leads to one in the chat. */
function MessageRows({ icon, emptyTitle, find, onClose }: FoundMessages & { onClose: () => void }) {
  const { chat, showMessage } = useChatScreen();
  const list = useList({ failure: 'The messages could not be read.', load: () => find(chat) });
  const messages = useStore(list.store, ({ rows }) => rows);
  // No rows doesn't yet mean that nothing was found, so the whole list goes to ListStatus, with
  // the empty text beside it.
  if (!messages.length) {
    return (
      <View style={styles.status}>
        <ListStatus list={list} empty={{ icon, title: emptyTitle }} />
      </View>
    );
  }
  return (
    <FlatList
      data={messages}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <Touchable
          onPress={() => {
            // Closing has to come first, as afterSheet only waits for a fixed time and doesn't
            // close anything.
            onClose();
            afterSheet(() => showMessage(item.id));
          }}
          style={styles.row}
        >
          <Icon name={icon} size={20} color="accent" />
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
 * The status and the list share a minimum height of 220, so the sheet's content doesn't collapse
 * while there are no rows.
 */
const styles = StyleSheet.create({
  status: { minHeight: 220 },
  list: { minHeight: 220, paddingBottom: spacing.large },
  row: {
    flexDirection: 'row',
    gap: spacing.medium,
    paddingVertical: spacing.snug,
    paddingHorizontal: spacing.gutter,
  },
  words: { flex: 1, gap: 2 },
});
