import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import type { ChatConversation } from '@/areas/chat';
import { ErrorBoundary } from '@/areas/chat/screens/ErrorBoundary';
import { useIsSeen } from '@/navigation/IsShown';
import { useSignal } from '@/navigation/useSignal';
import { useAppStore } from '@/store/appStore';
import { Screen } from '@/ui/Screen';
import { conversationListOf } from '../conversationList';
import { ListPage } from './ListPage';
import { MessagesHeader } from './MessagesHeader';
import { createMessagesSession } from './messagesSession';
import { OpenedChat } from './OpenedChat';
import { useLinks } from './useLinks';
import { useMessages } from './useMessages';

/** What the Chat tab gives to its Messages section; the route gives nothing. */
interface MessagesScreenProps {
  /** Leaves the tab bar alone. */
  embedded?: boolean;
  hideHeader?: boolean;
  /** Begins with the groups alone. */
  groupsOnly?: boolean;
  /** Someone whose chat is to open, once. */
  initialContact?: ChatConversation | null;
  onInitialContactConsumed?: () => void;
  /** A chat needs all the room that there is around the list. */
  onChatShown?: (isShown: boolean) => void;
  // Each change to a value other than 0 asks for one thing.
  focusSearchSignal?: number;
  openArchivedSignal?: number;
  openGroupSignal?: number;
}

/** The conversations, or the chat that was opened from them. */
export function MessagesScreen(props: MessagesScreenProps) {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  return (
    <ErrorBoundary title="Messages" message="Your messages can't be shown right now.">
      <MessagesScreenInner key={owner} owner={owner} {...props} />
    </ErrorBoundary>
  );
}

function MessagesScreenInner({ owner, ...props }: MessagesScreenProps & { owner: string }) {
  const { embedded = false, hideHeader = false, groupsOnly = false } = props;
  const { initialContact, onInitialContactConsumed, onChatShown } = props;
  const [session] = useState(() =>
    createMessagesSession(conversationListOf(owner), groupsOnly ? 'groups' : 'all'),
  );
  const searchRef = useRef<TextInput>(null);
  const opened = useMessages(session, (state) => state.opened);
  const isSeen = useIsSeen();
  const forgetLink = useLinks(session, isSeen);
  const isChatShown = opened !== null;

  useEffect(() => {
    if (isSeen) session.list.lookAround();
  }, [session, isSeen]);
  useEffect(() => session.list.follow(), [session]);
  useEffect(() => {
    if (!initialContact) return;
    session.openContact(initialContact);
    onInitialContactConsumed?.();
  }, [session, initialContact, onInitialContactConsumed]);
  // Before anything is drawn, so that the chat doesn't jump to its place.
  useLayoutEffect(() => onChatShown?.(isChatShown), [isChatShown, onChatShown]);

  useSignal(props.focusSearchSignal, () => {
    requestAnimationFrame(() => searchRef.current?.focus());
  });
  useSignal(props.openArchivedSignal, () => {
    session.setChoosing(false);
    session.set({ showsArchived: true });
  });
  useSignal(props.openGroupSignal, session.openStudio);

  if (opened) {
    const leave = () => {
      session.leaveChat();
      forgetLink();
    };
    // Out of sight a chat is closed: nothing counts as read there. It opens again where it was.
    if (!isSeen) return null;
    return (
      <OpenedChat session={session} conversation={opened} embedded={embedded} onBack={leave} />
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
