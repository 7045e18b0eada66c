import type { ChatSession } from '../chat.types';
import { loadAllSaved } from './history';
import { refreshLists } from './refreshLists';

/** Searches everything that the phone keeps of the conversation. */
export function searchMessages(chat: ChatSession, searchQuery: string): void {
  chat.store.setState({ searchQuery });
  if (!searchQuery.trim() || chat.shown.isWhole) return;
  loadAllSaved(chat)
    .then(() => refreshLists(chat))
    .catch((error) => console.warn('[ChatView] local message load failed', error));
}

export const clearFirstUnread = ({ store }: ChatSession): void =>
  store.setState({ firstUnreadId: '' });
