import { useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import type { ChatConversation } from '@/areas/chat';
import { dismissChatNotices } from '@/areas/chat/dismissNotices';
import { ChatView } from '@/areas/chat/screens/ChatView';
import { onPageInSight } from '@/navigation/pageInSight';
import { orvantaTabBarStyle } from '@/navigation/tabBarStyle';
import { ClearAbove } from '@/ui/ClearAbove';
import { identityOf } from '../conversationList';
import type { MessagesSession } from './messagesSession';

interface OpenedChatProps {
  session: MessagesSession;
  conversation: ChatConversation;
  /** The surrounding screen already leaves room for the status bar. */
  embedded: boolean;
  onBack: () => void;
}

export function OpenedChat({ session, conversation, embedded, onBack }: OpenedChatProps) {
  const row = useStore(session.list.store, ({ rows }) =>
    rows.find((one) => identityOf(one) === identityOf(conversation)),
  );
  // They may change while the chat is open.
  const current = row && { name: row.name, avatar: row.avatar };
  useEffect(() => session.list.enterChat(conversation), [session, conversation]);
  useEffect(() => {
    const dismiss = () =>
      void dismissChatNotices(conversation).catch((error) =>
        console.warn('[Notifications] notices of an open chat stay', error),
      );
    dismiss();
    return onPageInSight(dismiss);
  }, [conversation]);
  return (
    <ClearAbove isClear={embedded}>
      <HiddenTabBar />
      <ChatView contact={{ ...conversation, ...current }} onBack={onBack} />
    </ClearAbove>
  );
}

/** Hides the tab bar while it is mounted. */
function HiddenTabBar() {
  const navigation = useNavigation();
  const { bottom } = useSafeAreaInsets();
  useLayoutEffect(() => {
    const tabBarStyle = orvantaTabBarStyle(bottom);
    navigation.setOptions({ tabBarStyle: { ...tabBarStyle, display: 'none' } });
    return () => navigation.setOptions({ tabBarStyle });
  }, [navigation, bottom]);
  return null;
}
