import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import type { ChatSession, ChatState } from '..';

/** What the parts of the screen share. It stays the same while the chat is open. */
export interface ChatScreen {
  chat: ChatSession;
  /** Opens the message's actions. */
  handleLongPress: (message: ChatMessage) => void;
  /** Sets the reply target and focuses the composer. */
  reply: (message: ChatMessage | ReplyQuote) => void;
  /** Opens the viewer for a photo, a video or a sound: one of these items, or of all that are loaded. */
  previewMedia: (message: ChatMessage, items?: readonly ChatMessage[]) => void;
  scrollToLatest: () => void;
  /** Scrolls to a message, loads it if necessary, and highlights it for a moment. */
  showMessage: (reference: string) => void;
  /** Ends the search, and shows a match among the messages around it. */
  showHit: (message: ChatMessage) => void;
}

export const ChatScreenContext = createContext<ChatScreen | null>(null);

export function useChatScreen(): ChatScreen {
  const screen = useContext(ChatScreenContext);
  if (!screen) throw new Error('This belongs into a chat.');
  return screen;
}

/** Selects from the open chat's state; the component draws again only when the result changes. */
export function useChat<Slice>(select: (state: ChatState, chat: ChatSession) => Slice): Slice {
  const { chat } = useChatScreen();
  return useStore(chat.store, (state) => select(state, chat));
}
