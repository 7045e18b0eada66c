import { StyleSheet, View } from 'react-native';

import { useOnlineAccess } from '@/server/access';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { mayParticipate } from '../../status';
import { useChat, useChatScreen } from '../chatContext';
import { useIsSlow } from '../useIsSlow';

/** Shown in place of the messages: loading, no connection, no results, or no messages. */
export function EmptyChat() {
  const { chat } = useChatScreen();
  const isOnline = useOnlineAccess();
  const isEmpty = useChat((state) => state.visibleMessages.length === 0);
  const query = useChat((state) => state.searchQuery.trim());
  const isReading = useChat((state) => !state.localLoaded);
  const mayHaveSome = useChat(
    (state) => state.hasOlderMessages && state.messageRefusal === '' && mayParticipate(chat, state),
  );
  // Most chats load at once: don't flash a placeholder.
  const isSlow = useIsSlow();
  if (!isEmpty || !isSlow) return null;
  return (
    <View style={styles.overlay}>
      {query ? (
        <EmptyState icon="search" title={`No messages match “${query}”`} />
      ) : isReading || (mayHaveSome && isOnline) ? (
        <LoadingState label="Loading messages" />
      ) : mayHaveSome ? (
        <EmptyState
          icon="cloud-offline-outline"
          title="No connection"
          note="Messages that this phone doesn’t have yet show as soon as there is one."
        />
      ) : (
        <EmptyState
          icon="lock-closed-outline"
          title="No messages yet"
          note={`Only ${chat.isGroup ? 'members' : 'the two of you'} can read what is written here.`}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'none' },
});
