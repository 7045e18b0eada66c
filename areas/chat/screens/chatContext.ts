import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import type { ChatSession, ChatState } from '..';

/** What the parts of the screen ask of each other. It stays the same as long as the chat is open. */
export interface ChatScreen {
  chat: ChatSession;
  /** Opens what can be done with a message. */
  handleLongPress: (message: ChatMessage) => void;
  /** Makes the next message answer this one, and leads to where it is written. */
  reply: (message: ChatMessage | ReplyQuote) => void;
  scrollToLatest: () => void;
  /** Brings a loaded message into view and marks it for a moment. */
  showMessage: (reference: string) => void;
}

export const ChatScreenContext = createContext<ChatScreen | null>(null);

export function useChatScreen(): ChatScreen {
  const screen = useContext(ChatScreenContext);
  if (!screen) throw new Error('This belongs into a chat.');
  return screen;
}

/** One slice of the open chat; the component draws again only when it changes. */
export function useChat<Slice>(select: (state: ChatState, chat: ChatSession) => Slice): Slice {
  const { chat } = useChatScreen();
  return useStore(chat.store, (state) => select(state, chat));
}
