import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { useInbox } from '@/navigation/useInbox';
import { useAppStore } from '@/store/appStore';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { FailedScreen } from '@/ui/FailedScreen';
import { useIsSeen } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { conversationListOf } from '../conversationList';
import { ListPage } from './ListPage';
import { MessagesHeader } from './MessagesHeader';
import { createMessagesSession } from './messagesSession';
import { OpenedChat } from './OpenedChat';
import { useMessages } from './useMessages';
import { useIsChatAwaited, usePendingChats } from './usePendingChats';

/** Set by the Chat tab; the route passes none of these. */
interface MessagesScreenProps {
  /** The Chat tab already has the header's space and the tab bar. */
  embedded?: boolean;
  hideHeader?: boolean;
  /** Starts with the filter for groups. */
  groupsOnly?: boolean;
  /** Lets the tab hide its own header while a chat is open. */
  onChatShown?: (isShown: boolean) => void;
}

export function MessagesScreen(props: MessagesScreenProps) {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  return (
    <ErrorBoundary
      instead={(retry) => (
        <FailedScreen
          title="Messages"
          message="Your messages can't be shown right now."
          onRetry={retry}
        />
      )}
    >
      <MessagesScreenInner key={owner} owner={owner} {...props} />
    </ErrorBoundary>
  );
}

function MessagesScreenInner({ owner, ...props }: MessagesScreenProps & { owner: string }) {
  const { embedded = false, hideHeader = false, groupsOnly = false, onChatShown } = props;
  const [session] = useState(() =>
    createMessagesSession(conversationListOf(owner), groupsOnly ? 'groups' : 'all'),
  );
  const searchRef = useRef<TextInput>(null);
  const opened = useMessages(session, (state) => state.opened);
  const isSeen = useIsSeen();
  const isChatShown = opened !== null;

  useEffect(() => {
    if (isSeen) session.list.refreshOnView();
  }, [session, isSeen]);
  useEffect(() => session.list.follow(), [session]);
  // Nobody sees the list behind a chat. It is needed when another chat is to open.
  const isAwaited = useIsChatAwaited();
  const isListNeeded = isSeen && (!isChatShown || isAwaited);
  useEffect(() => (isListNeeded ? undefined : session.list.pause()), [session, isListNeeded]);
  // Before the first paint: otherwise the chat jumps.
  useLayoutEffect(() => onChatShown?.(isChatShown), [isChatShown, onChatShown]);

  usePendingChats(session);
  useInbox('pendingSearch', () => {
    requestAnimationFrame(() => searchRef.current?.focus());
  });
  useInbox('pendingShowArchived', session.showArchived);
  useInbox('pendingNewGroup', () => {
    session.set({ filter: 'groups' });
    session.openStudio();
  });

  if (opened) {
    // Close the chat while it is hidden, so that nothing there is marked as read.
    if (!isSeen) return null;
    return (
      <OpenedChat
        session={session}
        conversation={opened}
        embedded={embedded}
        onBack={session.leaveChat}
      />
    );
  }
  const list = <ListPage session={session} hasHeader={!hideHeader} searchRef={searchRef} />;
  if (embedded) return list;
  return (
    <Screen aboveTabs scrolls={false} header={!hideHeader && <MessagesHeader session={session} />}>
      {list}
    </Screen>
  );
}
