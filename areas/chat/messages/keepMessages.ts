import type { ChatSession } from '../chat.types';
import { refreshLists } from './refreshLists';
import type { KeptMessage } from './shownMessages';
import { storeMessages } from './storeMessages';

/** Shows messages at once and then stores them. Rejects where the phone can't; they still show. */
export async function keepMessages(chat: ChatSession, messages: KeptMessage[]): Promise<void> {
  if (!messages.length) return;
  for (const message of messages) chat.shown.add(message);
  refreshLists(chat);
  await storeMessages(chat, messages);
}
