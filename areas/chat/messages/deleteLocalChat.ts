import {
  deleteLocalConversationMessages,
  loadStoredMessages,
} from '@/areas/messages/localMessages';
import { removeOwnFiles } from './storedFiles';

/** Deletes a conversation's messages from this phone, with their files. */
export async function deleteLocalChat(me: string, conversationId: string): Promise<void> {
  await removeOwnFiles({ me, conversationId }, await loadStoredMessages(me, conversationId));
  await deleteLocalConversationMessages(me, conversationId);
}
