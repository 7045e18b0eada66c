/*
 * Compares the newest message on the phone with the last one of each conversation, and stores what
 * has arrived where the phone is behind. Being offline or unable to list the conversations gives
 * one general notice; failures in single chats are counted instead.
 */
import { storeArrived } from '@/areas/chat/messages/storeArrived';
import { messagesKeyOf } from '@/areas/conversations/records';
import { loadNewestMessages } from '@/areas/messages/localMessages';
import { listUserConversations } from '@/areas/messages/repositories/conversationsRepository';
import { hasOnlineAccess } from '@/server/access';
import type { OnProgress } from './progress';

const unknown =
  'This phone was offline. Messages that have arrived in chats since you last opened them are missing.';

/**
 * Brings what has arrived to this phone, as backups are made of what is here. Returns what is missing, in
 * words for people; "" if nothing is.
 */
export async function fetchArrivedMessages(
  owner: string,
  onProgress?: OnProgress,
): Promise<string> {
  if (!hasOnlineAccess()) return unknown;
  const conversations = await listUserConversations(owner).catch(() => null);
  if (!conversations) return unknown;
  let missing = 0;
  for (const [index, conversation] of conversations.entries()) {
    // Tells the share already done: with four chats 0, 0.25, 0.5 and 0.75.
    onProgress?.('Fetching new messages', index / conversations.length);
    const name = messagesKeyOf(conversation);
    try {
      const { messages } = await loadNewestMessages(owner, name);
      // A chat without messages here counts as 0, so any positive lastTs fetches it. With lastTs
      // 500 and a newest message of 500, nothing is fetched.
      if (conversation.lastTs > (messages.at(-1)?.ts ?? 0)) await storeArrived(owner, name);
    } catch (error) {
      console.warn('[BackupCenter] new messages could not be fetched', error);
      // One failing chat doesn't keep the others from being fetched.
      missing += 1;
    }
  }
  if (!missing) return '';
  return `New messages of ${missing === 1 ? 'one chat' : `${missing} chats`} could not be fetched, and are missing.`;
}
