import type { GroupMembershipState } from '@/areas/groups/records';
import type { ChatMessage } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { fieldsOf, firstOf, timeOf } from '@/base/fields';
import { plainLetters } from '@/base/plainLetters';
import type { ChatState } from '../chat.types';

type Test = (message: ChatMessage) => boolean;

const everything: Test = () => true;
const nothing: Test = () => false;

/**
 * A group's member sees messages since joining, and from the periods that were granted. What came with a
 * backup of an earlier account stays in sight, whether this one has joined or not.
 */
export function visibleToMember(isGroup: boolean, membership: GroupMembershipState | null): Test {
  if (!isGroup) return everything;
  if (!membership) return nothing;
  if (!membership.joined_at) return everything;
  const joined = timeOf(membership.joined_at);
  const ranges = (membership.approved_history_ranges ?? []).map(({ from, to }) => [
    timeOf(from),
    timeOf(to),
  ]);
  return (message) => {
    if (message.isFromEarlierAccount) return true;
    const time = timeOf(firstOf(message, 'ts', 'sent_at', 'created_at', 'createdAt'));
    if (!(time > 0)) return false;
    return time >= joined || ranges.some(([from = NaN, to = NaN]) => from <= time && time < to);
  };
}

/** Cached, as each letter typed searches all texts again. */
const searchTexts = new WeakMap<ChatMessage, string>();

function searchTextOf(message: ChatMessage): string {
  const known = searchTexts.get(message);
  if (known !== undefined) return known;
  const text = plainLetters(compactMessagePreview(message, 100_000));
  searchTexts.set(message, text);
  return text;
}

export function visibleMessagesOf(
  me: string,
  messages: ChatMessage[],
  searchQuery: ChatState['searchQuery'],
): ChatMessage[] {
  const wanted = searchQuery.trim() ? plainLetters(searchQuery) : '';
  return messages.filter((message) => {
    const deletedFor = message.deletedFor ?? fieldsOf(message).deleted_for;
    if (Array.isArray(deletedFor) && deletedFor.includes(me)) return false;
    return !wanted || searchTextOf(message).includes(wanted);
  });
}
