import { useStore } from 'zustand';

import type { MessagesSession, MessagesState } from './messagesSession';

/** One slice of what a place with the list shows; the component draws again only when it changes. */
export const useMessages = <Slice>(
  session: MessagesSession,
  select: (state: MessagesState) => Slice,
): Slice => useStore(session.store, select);
