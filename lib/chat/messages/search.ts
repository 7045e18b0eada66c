import type { ChatSession } from '../chat.types';

/** Searches everything that the phone keeps of the conversation. */
export const searchMessages = ({ store }: ChatSession, searchQuery: string): void =>
  store.setState({ searchQuery });

export const clearFirstUnread = ({ store }: ChatSession): void =>
  store.setState({ firstUnreadId: '' });
