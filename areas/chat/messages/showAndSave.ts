import { upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { refreshLists } from './refreshLists';

/** Shows messages at once, then stores them. Rejects when storing fails; they still show. */
export async function showAndSave(chat: ChatSession, messages: LocalMessage[]): Promise<void> {
  const changed = messages
    .map((message) => chat.shown.add(message))
    .filter((message) => message !== null);
  if (!changed.length) return;
  refreshLists(chat);
  await upsertLocalMessages(chat.me, chat.conversationId, changed);
}
