import { useStore } from 'zustand';

import type { MessagesSession, MessagesState } from './messagesSession';

/** Selects from the screen's state; the component draws again only when the result changes. */
export const useMessages = <Slice>(
  session: MessagesSession,
  select: (state: MessagesState) => Slice,
): Slice => useStore(session.store, select);
