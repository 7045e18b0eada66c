import { conversationIdOf } from '@/areas/chat';
import { isGroupReference } from '@/areas/messages/directConversationKey';
import type { ConversationListRow } from './mergeRows';

/** Identifies a chat by one id or both. Empty texts count as missing. */
interface ChatLink {
  /** A group's id, or the key of a direct conversation. */
  conversation: string;
  person: string;
}

/**
 * The row that a link leads to. A group's notification also names the sender: until the group is
 * listed, the sender's direct chat must not open instead.
 */
export function findLinkedRow(
  owner: string,
  rows: readonly ConversationListRow[],
  { conversation, person }: ChatLink,
): ConversationListRow | undefined {
  const named = conversation
    ? rows.find((row) => conversationIdOf(owner, row) === conversation)
    : undefined;
  if (named || isGroupReference(conversation) || !person) return named;
  return rows.find(({ isGroup, ovUserId }) => !isGroup && ovUserId === person);
}
