import { type Ref, useCallback, useImperativeHandle, useMemo, useRef, useState } from 'react';
import {
  FlatList,
  type ListRenderItem,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { dragDismissal } from '@/ui/dragDismissal';
import { spacing } from '@/ui/theme';
import { chatAccentThemes, fmtDateDivider, loadOlderMessages } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { Arrivals } from './Arrivals';
import { ArrivingRows } from './ArrivingRows';
import { EmptyChat } from './EmptyChat';
import { JumpToLatest } from './JumpToLatest';
import { ListCell } from './ListCell';
import { createListView } from './listView';
import { MessageRow } from './MessageRow';
import { isSameDay, isSameRun } from './runs';
import { TypingIndicator } from './TypingIndicator';
import { UnreadableNotice } from './UnreadableNotice';
import { UnreadButton } from './UnreadButton';
import { useJump } from './useJump';
import { useReadingOrder } from './useReadingOrder';

export interface MessageListHandle {
  scrollToLatest: () => void;
  show: (reference: string) => void;
}

/** Scroll distance from the newest message, in points. */
const jumpButtonDistance = 180;
const followsWithin = 120;

export function MessageList({ ref }: { ref: Ref<MessageListHandle> }) {
  const { chat } = useChatScreen();
  const visibleMessages = useChat((state) => state.visibleMessages);
  const firstUnreadId = useChat((state) => state.firstUnreadId);
  const query = useChat((state) => state.searchQuery);
  const isRevealed = useChat((state) => state.listRevealed);
  const isTyping = useChat((state) => state.peerTyping);
  const accentId = useChat((state) => state.chatAccentId);
  const ownColor = chatAccentThemes[accentId].outgoing;
  const newestFirst = useMemo(() => [...visibleMessages].reverse(), [visibleMessages]);

  const [view] = useState(() => createListView(chat));
  const list = useRef<FlatList<ChatMessage>>(null);
  const [showJumpToLatest, setShowJumpToLatest] = useState(false);
  const jump = useJump(list, newestFirst);
  useReadingOrder(list, jump.listKey);
  const { start, highlightedMessageId } = jump;
  const rows = useMemo(() => newestFirst.slice(start), [newestFirst, start]);

  function scrollToLatest() {
    // The remounted list reports no scroll event.
    if (start) setShowJumpToLatest(false);
    jump.showLatest();
  }
  useImperativeHandle(ref, () => ({ scrollToLatest, show: jump.show }));

  const renderItem: ListRenderItem<ChatMessage> = useCallback(
    ({ item, index }) => {
      const older = rows[index + 1];
      const isRunStart = !isSameRun(older, item) || item.id === firstUnreadId;
      return (
        <MessageRow
          message={item}
          day={isSameDay(older?.ts, item.ts) ? '' : fmtDateDivider(item.ts)}
          isFirstUnread={item.id === firstUnreadId}
          isRunStart={isRunStart}
          hasName={chat.isGroup && isRunStart && item.sender !== chat.me}
          ownColor={ownColor}
          query={query}
          isTarget={item.id === highlightedMessageId}
        />
      );
    },
    [chat, rows, firstUnreadId, ownColor, query, highlightedMessageId],
  );

  return (
    <View style={styles.area}>
      <UnreadableNotice />
      <ArrivingRows
        list={list}
        newest={`${newestFirst[0]?.id} ${isTyping}`}
        followsWithin={followsWithin}
      >
        <FlatList
          key={jump.listKey}
          ref={list}
          inverted
          data={rows}
          keyExtractor={idOf}
          renderItem={renderItem}
          CellRendererComponent={ListCell}
          ListHeaderComponent={isTyping && !start ? <TypingIndicator /> : null}
          initialNumToRender={jump.firstRows}
          maxToRenderPerBatch={8}
          windowSize={9}
          maintainVisibleContentPosition={keepPosition}
          onEndReached={() => void loadOlderMessages(chat)}
          onEndReachedThreshold={1.5}
          onScroll={({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
            const { contentOffset, layoutMeasurement } = nativeEvent;
            setShowJumpToLatest(contentOffset.y > jumpButtonDistance);
            if (start && contentOffset.y < layoutMeasurement.height / 2) jump.showNewer();
          }}
          scrollEventThrottle={16}
          onViewableItemsChanged={view.update}
          onScrollToIndexFailed={jump.goOn}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={dragDismissal}
          style={!isRevealed && styles.unseen}
          contentContainerStyle={styles.content}
        />
      </ArrivingRows>
      <EmptyChat />
      <Arrivals />
      <UnreadButton view={view.store} />
      {(showJumpToLatest || start > 0) && <JumpToLatest onPress={scrollToLatest} />}
    </View>
  );
}

const idOf = ({ id }: ChatMessage) => id;

/** New messages don't move what is being read, except near the newest one. */
const keepPosition = { minIndexForVisible: 0, autoscrollToTopThreshold: followsWithin };

const styles = StyleSheet.create({
  area: { flex: 1 },
  unseen: { opacity: 0 },
  // The list stands upside down: its top is the newest end.
  content: { paddingTop: spacing.snug, paddingBottom: spacing.small },
});
