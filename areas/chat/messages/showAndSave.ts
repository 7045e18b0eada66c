import type { ChatSession } from '../chat.types';
import { refreshLists } from './refreshLists';
import { saveMessages } from './saveMessages';
import type { LocalChatMessage } from './shownMessages';

/** Shows messages at once and then stores them. Rejects where the phone can't; they still show. */
export async function showAndSave(chat: ChatSession, messages: LocalChatMessage[]): Promise<void> {
  if (!messages.length) return;
  for (const message of messages) chat.shown.add(message);
  refreshLists(chat);
  await saveMessages(chat, messages);
}
