import { FlashList } from '@shopify/flash-list';
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { useHasLostAccess, useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { dragDismissal } from '@/ui/dragDismissal';
import { ListStatus } from '@/ui/ListStatus';
import { SpokenCount } from '@/ui/SpokenCount';
import { useFromTop } from '@/ui/useFromTop';
import { type ConversationListRow, identityOf } from '../conversationList';
import { visibleRows } from '../visibleRows';
import { ConversationRow, RowSeparator } from './ConversationRow';
import { emptyWords, notListedYet } from './emptyWords';
import { InvitationRows } from './InvitationRows';
import type { MessagesSession } from './messagesSession';
import { useMessages } from './useMessages';

export function RowList({ session }: { session: MessagesSession }) {
  const { store } = session.list;
  const rows = useStore(store, (state) => state.rows);
  const pending = useStore(store, (state) => state.invitations);
  const privateNews = useStore(store, (state) => state.privateNews);
  const filter = useMessages(session, (state) => state.filter);
  const text = useMessages(session, (state) => state.text);
  const showsArchived = useMessages(session, (state) => state.showsArchived);
  const isChoosing = useMessages(session, (state) => state.isChoosing);
  const shown = useMemo(
    () => visibleRows(rows, { filter, text, showsArchived, isChoosing }),
    [rows, filter, text, showsArchived, isChoosing],
  );
  const invitations = isChoosing || filter === 'unread' ? [] : pending;
  const list = useFromTop<ConversationListRow>([filter, showsArchived, isChoosing, text].join(' '));
  const isOnline = useOnlineAccess();
  const hasNetwork = useAppStore((state) => state.networkAvailable);
  const hasLostAccess = useHasLostAccess();
  const [firstRow] = useState(() => session.store.getState().firstRow);
  const open = useCallback(
    (row: ConversationListRow) => session.choose(row, list.current?.getFirstVisibleIndex()),
    [session, list],
  );
  const renderItem = useCallback(
    ({ item }: { item: ConversationListRow }) => (
      <ConversationRow
        row={item}
        hasPrivateNews={privateNews.includes(identityOf(item))}
        onPress={open}
      />
    ),
    [open, privateNews],
  );

  if (!shown.length && (text || !invitations.length)) {
    const hasArchived = rows.some(({ archived }) => archived);
    const choice = { text, filter, isChoosing };
    return (
      <ListStatus
        list={session.list}
        shown={0}
        empty={
          isOnline || rows.length || text || isChoosing
            ? emptyWords(choice, hasArchived ? session.showArchived : undefined)
            : notListedYet(hasNetwork, hasLostAccess)
        }
      />
    );
  }
  return (
    <>
      <SpokenCount query={text} count={shown.length} />
      <FlashList
        ref={list}
        // Restores the scroll position after a chat.
        initialScrollIndex={firstRow > 0 ? Math.min(firstRow, shown.length - 1) : undefined}
        data={shown}
        extraData={privateNews}
        keyExtractor={identityOf}
        renderItem={renderItem}
        ItemSeparatorComponent={RowSeparator}
        maintainVisibleContentPosition={newestOnTop}
        ListHeaderComponent={<InvitationRows invitations={invitations} />}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={dragDismissal}
        contentContainerStyle={styles.content}
      />
    </>
  );
}

/** Otherwise the list keeps its first row in place, and new rows appear out of view above it. */
const newestOnTop = { disabled: true };

const styles = StyleSheet.create({
  // The last row can be moved out from under the floating button.
  content: { paddingBottom: 88 },
});
