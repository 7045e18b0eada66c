import { listLocalMessageKeys } from '@/areas/messages/localMessages';
import type { Conversation } from '@/areas/messages/repositories/conversationRecords';
import { listUserConversations } from '@/areas/messages/repositories/conversationsRepository';
import { findExistingPeople } from '@/areas/people/contacts/contactIdentity';
import { withDeadline } from '@/base/async';
import { withLocalPreview } from '../onPhone/localPreviews';
import { counterpartOf, isGroup, type ListedConversation, messagesKeyOf } from '../records';

const listingDeadline = 20_000;

export async function fetchListing(owner: string): Promise<Conversation[]> {
  const listed = await withDeadline(
    listUserConversations(owner),
    listingDeadline,
    'The conversations took too long to list',
  );
  // An expired session gets an empty list, which must not empty the phone's: this throws then.
  if (!listed.length) await findExistingPeople(owner, []);
  return listed;
}

/**
 * Replaces the known records with a new listing. The phone's messages are read only for
 * conversations that have changed.
 */
export async function takeListing(
  owner: string,
  before: readonly ListedConversation[],
  listing: readonly Conversation[],
): Promise<ListedConversation[]> {
  const knownByKey = new Map(before.map((record) => [messagesKeyOf(record), record]));
  const stored = new Set((await listLocalMessageKeys(owner)).map((key) => key.split(':').at(-1)));
  const records: ListedConversation[] = [];
  for (const listed of listing) {
    const key = messagesKeyOf(listed);
    const known = knownByKey.get(key);
    const record: ListedConversation = {
      ...listed,
      listedTs: listed.lastTs,
      contactName: known?.contactName,
      contactAvatar: known?.contactAvatar,
    };
    if (known?.listedTs === listed.lastTs) {
      const { lastMessage, lastTs } = known;
      records.push({ ...record, lastMessage, lastTs });
    } else {
      records.push(stored.has(key) ? await withLocalPreview(owner, record) : record);
    }
  }
  const direct = records.filter((record) => !isGroup(record));
  const people = new Set(direct.map((record) => counterpartOf(owner, record)));
  const unsent = before.filter((record) => record.isLocal && !isGroup(record));
  return [
    ...records,
    ...unsent.filter((record) => !people.has(counterpartOf(owner, record))),
    ...formerGroups(before, listing, stored),
  ];
}

/**
 * Groups that the person has left or that were deleted. Their messages stay readable until the
 * person deletes them from the phone.
 */
function formerGroups(
  before: readonly ListedConversation[],
  listing: readonly Conversation[],
  stored: ReadonlySet<string | undefined>,
): ListedConversation[] {
  const listed = new Set(listing.map(messagesKeyOf));
  return before
    .filter((record) => isGroup(record) && !listed.has(messagesKeyOf(record)))
    .filter((record) => stored.has(messagesKeyOf(record)))
    .map((record) => ({ ...record, unread: {}, unreadCount: {}, isLocal: true }));
}
