import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import type { MessagesSession } from './messagesSession';

type LinkParams = Partial<
  Record<'conversationId' | 'chatId' | 'contactUid' | 'messageId' | 'share', string>
>;

const noLink = {
  conversationId: undefined,
  chatId: undefined,
  contactUid: undefined,
  messageId: undefined,
};

/**
 * Opens the chats that the route and notifications name, and takes up what was shared, but only
 * where it is seen. Returns what makes the route forget its chat.
 */
export function useLinks(session: MessagesSession, isSeen: boolean): () => void {
  const router = useRouter();
  const { conversationId, chatId, contactUid, messageId, share } =
    useLocalSearchParams() as LinkParams;
  const forget = () => router.setParams(noLink);

  const follow = useEffectEvent(() => {
    const link = {
      conversation: (conversationId || chatId || '').trim(),
      person: (contactUid ?? '').trim(),
      message: (messageId ?? '').trim(),
    };
    if (session.followLink(link)) forget();
  });
  useEffect(() => {
    if (!isSeen) return undefined;
    follow();
    // What isn't listed yet opens as soon as it is.
    return session.list.store.subscribe(() => follow());
  }, [isSeen, session, conversationId, chatId, contactUid, messageId]);

  useEffect(() => {
    if (isSeen && share) session.takeShared(share);
  }, [isSeen, session, share]);

  return forget;
}
