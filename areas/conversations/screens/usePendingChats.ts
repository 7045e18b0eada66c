import { useEffect, useSyncExternalStore } from 'react';

import { inbox } from '@/navigation/inbox';
import { useAddress } from '@/navigation/useAddress';
import { useInbox } from '@/navigation/useInbox';
import { useIsSeen } from '@/ui/IsShown';
import type { MessagesSession } from './messagesSession';

/** Handles requests to open a chat or to share content, while the list is visible. */
export function usePendingChats(session: MessagesSession): void {
  const isSeen = useIsSeen();
  useAddress(['conversationId', 'chatId', 'contactUid', 'messageId'], (asked) =>
    inbox.leave({
      pendingMessageConvId: asked.conversationId ?? asked.chatId,
      pendingMessageContactUid: asked.contactUid,
      pendingMessageId: asked.messageId,
    }),
  );
  useInbox('pendingSharedChatPayload', session.share);
  useEffect(() => {
    if (!isSeen) return undefined;
    session.openPending();
    const ends = [
      inbox.onChange(session.openPending),
      session.list.store.subscribe(session.openPending),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [session, isSeen]);
}

/** Whether a chat was asked for that isn't in the list yet. */
export const useIsChatAwaited = (): boolean =>
  useSyncExternalStore(inbox.onChange, () =>
    Boolean(
      inbox.look('pendingMessageConvId') ??
        inbox.look('pendingMessageContactUid') ??
        inbox.look('pendingMessagePerson'),
    ),
  );
