import type { ChatSession } from '../chat.types';
import { loadAllStored } from './loadAllStored';
import { refreshLists } from './refreshLists';

/** Searches all messages of the conversation that are on the phone. */
export function searchMessages(chat: ChatSession, searchQuery: string): void {
  chat.store.setState({ searchQuery });
  if (!searchQuery.trim() || chat.shown.isWhole) return;
  loadAllStored(chat)
    .then(() => refreshLists(chat))
    .catch((error) => console.warn('[ChatView] local message load failed', error));
}

export function clearFirstUnread({ store }: ChatSession): void {
  // Each change of the state has all rows look at it.
  if (store.getState().firstUnreadId) store.setState({ firstUnreadId: '' });
}
