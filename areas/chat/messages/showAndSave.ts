import type { ChatSession } from '../chat.types';
import { refreshLists } from './refreshLists';
import { saveMessages } from './saveMessages';
import type { LocalChatMessage } from './shownMessages';

/** Shows messages at once, then saves them. Rejects when saving fails; they still show. */
export async function showAndSave(chat: ChatSession, messages: LocalChatMessage[]): Promise<void> {
  if (!messages.length) return;
  for (const message of messages) chat.shown.add(message);
  refreshLists(chat);
  await saveMessages(chat, messages);
}
