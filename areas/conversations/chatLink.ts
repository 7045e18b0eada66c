import { convId } from '@/areas/messages/directConversationKey';
import { isCanonicalUserId } from '@/server/access';
import type { ConversationListRow } from './mergeRows';

/** Where a notification, a link or a call leads. Empty texts say nothing. */
export interface ChatLink {
  /** A group's id, or the key of a direct conversation. */
  conversation: string;
  person: string;
  /** A message to show there. */
  message: string;
}

/**
 * The row that a link means. A group's notification also names who has written: the chat with that
 * person alone must not open in the group's place, so a group that isn't listed yet is waited for.
 */
export function findLinkedRow(
  owner: string,
  rows: readonly ConversationListRow[],
  { conversation, person }: ChatLink,
): ConversationListRow | undefined {
  const isNamed = ({ isGroup, uid, ovUserId = '' }: ConversationListRow) =>
    conversation === (isGroup ? uid : convId(owner, ovUserId));
  const named = conversation ? rows.find(isNamed) : undefined;
  if (named || isCanonicalUserId(conversation) || !person) return named;
  return rows.find(({ isGroup, ovUserId }) => !isGroup && ovUserId === person);
}
