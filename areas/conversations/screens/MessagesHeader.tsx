/*
 * Offers the actions of the messages screen in its header: founding a group, showing the archive,
 * and switching between conversations and contacts. It reads two stores, the conversation list for
 * the number of archived rows and the session for the current mode, and its buttons change only
 * the session.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { ignoreLiftedFinger } from '@/platform/touch/longPress';
import { Button } from '@/ui/Button';
import { CountBadge } from '@/ui/CountBadge';
import { IconButton } from '@/ui/IconButton';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { useIsNarrow } from '@/ui/useIsNarrow';
import type { MessagesSession } from './messagesSession';
import { useMessages } from './useMessages';

/** The header where the list isn't embedded. */
export function MessagesHeader({ session }: { session: MessagesSession }) {
  // The selector returns a number and not the filtered array: a new array each time would count as
  // a change at every update of the store.
  const archived = useStore(
    session.list.store,
    (state) => state.rows.filter((row) => row.archived).length,
  );
  const showsArchived = useMessages(session, (state) => state.showsArchived);
  const isChoosing = useMessages(session, (state) => state.isChoosing);
  // `shared` is null unless something is being shared, in which case the title asks for the
  // recipient.
  const isSharing = useMessages(session, (state) => state.shared !== null);
  // Below this width the labelled button gives way to an icon with the same label and action.
  const isNarrow = useIsNarrow(360);
  return (
    <ScreenHeader title={isSharing ? 'Share to…' : 'Messages'}>
      {isNarrow ? (
        <IconButton icon="people-outline" label="GROUP CHAT" onPress={session.openStudio} />
      ) : (
        <Button
          compact
          kind="quiet"
          label="GROUP CHAT"
          onPress={session.openStudio}
          style={styles.group}
        />
      )}
      <View>
        <IconButton
          icon={showsArchived ? 'archive' : 'archive-outline'}
          label={showsArchived ? 'Hide archived' : 'Show archived'}
          onPress={() =>
            showsArchived ? session.set({ showsArchived: false }) : session.showArchived()
          }
        />
        <View style={styles.count}>
          <CountBadge count={archived} />
        </View>
      </View>
      <IconButton
        icon={isChoosing ? 'chatbubbles-outline' : 'create-outline'}
        label={isChoosing ? 'Show conversations' : 'New message'}
        onPress={() => session.setChoosing(!isChoosing)}
        onLongPress={() => {
          // A long press fires while the finger is still down, so this comes before the studio
          // opens under it.
          ignoreLiftedFinger();
          session.openStudio();
        }}
      />
    </ScreenHeader>
  );
}

/**
 * The badge lies over the archive button's corner and takes no touches, so the button beneath can
 * be pressed there as well.
 */
const styles = StyleSheet.create({
  // Narrow phones have little room beside the title.
  group: { paddingHorizontal: 10 },
  count: { position: 'absolute', top: 0, right: 0, pointerEvents: 'none' },
});
