/*
 * Decides which stored messages date from before a relationship ended. The cutoff times are read
 * once, and the returned test compares each message with the cutoff of the other person in it.
 * Null spares the caller from filtering at all.
 */
import {
  getLocalTerminationCutoff,
  getLocalTerminationCutoffs,
  rowTimeMs,
} from '@/areas/people/relationships/terminationCutoffs';
import { firstText } from '@/base/fields';
import { directPairOf, isGroupReference } from './directConversationKey';
import type { LocalMessage } from './records';

/**
 * Returns a test for messages from before the relationship ended on this phone, or null where none
 * can be.
 */
export async function hiddenMessages(
  owner: string,
  conversation: string,
): Promise<((message: LocalMessage) => boolean) | null> {
  // Nothing is hidden in groups.
  if (isGroupReference(conversation)) return null;
  const cutoffs = await cutoffsIn(owner, conversation);
  if (!cutoffs.size) return null;
  return (message) => {
    const sender = firstText(message, 'senderOvUserId', 'senderUid', 'sender_uid', 'sender');
    const receiver = firstText(message, 'receiverOvUserId', 'receiverUid', 'receiver_uid');
    // For the owner's own messages the other person is the receiver, otherwise the sender. If no
    // sender is stored, the receiver has to do.
    const cutoff = cutoffs.get(sender === owner ? receiver : sender || receiver);
    return cutoff !== undefined && rowTimeMs(message) <= cutoff;
  };
}

async function cutoffsIn(owner: string, conversation: string): Promise<Map<string, number>> {
  const peer = directPairOf(conversation)?.find((id) => id !== owner);
  // The reference names no other person, so the cutoffs of all the owner's contacts are needed.
  if (!peer) return getLocalTerminationCutoffs(owner);
  const cutoff = await getLocalTerminationCutoff(owner, peer);
  return new Map(cutoff ? [[peer, cutoff]] : []);
}
