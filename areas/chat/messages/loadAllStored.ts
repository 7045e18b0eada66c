import { openLocalMessages } from '@/areas/messages/localMessages';
import type { ChatSession } from '../chat.types';

/** Loads all of the phone's messages, if only the newest ones are loaded so far. */
export async function loadAllStored({ me, conversationId, shown }: ChatSession): Promise<void> {
  if (!shown.isWhole) shown.setStored(await openLocalMessages(me, conversationId));
}
