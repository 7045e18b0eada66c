import { messageOfRow } from '@/areas/chat/messages/messageRows';
import { conversationOfKey, listLocalMessageKeys } from '@/areas/messages/localMessages';
import type { MessageInput } from '@/areas/messages/records';
import {
  type Conversation,
  denormalizeConversation,
} from '@/areas/messages/repositories/conversationRecords';
import { listUserConversations } from '@/areas/messages/repositories/conversationsRepository';
import { findExistingPeople } from '@/areas/people/contacts/contactIdentity';
import { withDeadline } from '@/base/async';
import { isoTime, timeOf } from '@/base/fields';
import { listConversationChanges } from '@/contract/conversations';
import { runProcedure } from '@/server/runProcedure';
import type { Listing } from '../listSession';
import { deletedMessage, withLocalPreview } from '../onPhone/localPreviews';
import {
  counterpartOf,
  isGroup,
  type ListedConversation,
  lastEditOf,
  lastMessageNameOf,
  messagesKeyOf,
} from '../records';
import type { LastMessages } from './sealedPreviews';

const listingDeadline = 20_000;

interface Fetched {
  conversations: Conversation[];
  /** The last messages that the server has sent along. */
  lastMessages?: LastMessages;
  /** Keep it once the list has taken the conversations: the next changes are those since then. */
  listed: Listing;
}

/** All conversations. They take a megabyte for each thousand, so ask for changes where possible. */
export async function fetchListing(owner: string): Promise<Fetched> {
  const conversations = await withDeadline(
    listUserConversations(owner),
    listingDeadline,
    'The conversations took too long to list',
  );
  // An expired session gets an empty list, which must not empty the phone's: this throws then.
  if (!conversations.length) await findExistingPeople(owner, []);
  return {
    conversations,
    listed: {
      ids: new Set(conversations.map(({ supabaseId }) => supabaseId)),
      count: conversations.length,
      changedAt: Math.max(0, ...conversations.map(({ updated_at }) => timeOf(updated_at) || 0)),
    },
  };
}

/**
 * The conversations that have changed since a listing. Null where only a new listing tells what has
 * become of them.
 */
export async function fetchChanges(owner: string, before: Listing): Promise<Fetched | null> {
  const { count, conversations } = await withDeadline(
    runProcedure(listConversationChanges, { p_since: isoTime(before.changedAt) }),
    listingDeadline,
    'The conversations took too long to list',
  );
  const ids = new Set([...before.ids, ...conversations.map(({ id }) => id)]);
  const newOnes = ids.size - before.ids.size;
  // One has gone.
  if (count < before.count + newOnes) return null;
  const lastMessages = new Map<string, MessageInput>();
  return {
    conversations: conversations.map(({ last_unread, ...row }) => {
      const conversation = denormalizeConversation(row, { ...row, user_id: owner });
      if (last_unread) lastMessages.set(lastMessageNameOf(conversation), messageOfRow(last_unread));
      return { ...conversation, ...(row.type === 'group' && { isGroup: true }) };
    }),
    lastMessages,
    listed: {
      ids,
      count,
      changedAt: Math.max(
        before.changedAt,
        ...conversations.map(({ changed_at }) => timeOf(changed_at)),
      ),
    },
  };
}

/** Adds to a listed conversation what only the phone knows of it. */
async function takeListed(
  owner: string,
  listed: Conversation,
  known: ListedConversation | undefined,
  mayHaveMessages = true,
): Promise<ListedConversation> {
  const record: ListedConversation = {
    ...listed,
    listedTs: listed.lastTs,
    contactName: known?.contactName,
    contactAvatar: known?.contactAvatar,
  };
  // The last message is gone: this phone may still have its words, and learns of it only later.
  const isGone = listed.lastMessage === '' || listed.lastMessage === deletedMessage;
  // The phone's messages are read only where there may be new ones, or new words.
  const isSame = known?.listedTs === listed.lastTs && lastEditOf(known) === lastEditOf(listed);
  if (isSame && !isGone) {
    return { ...record, lastMessage: known.lastMessage, lastTs: known.lastTs };
  }
  const shown = mayHaveMessages ? await withLocalPreview(owner, record) : record;
  return isGone && shown.lastTs <= listed.lastTs ? record : shown;
}

const byKey = (records: readonly ListedConversation[]) =>
  new Map(records.map((record) => [messagesKeyOf(record), record]));

/** Replaces the known records of conversations that have changed. */
export async function takeChanges(
  owner: string,
  before: readonly ListedConversation[],
  changes: readonly Conversation[],
): Promise<ListedConversation[]> {
  const records = byKey(before);
  for (const listed of changes) {
    const key = messagesKeyOf(listed);
    records.set(key, await takeListed(owner, listed, records.get(key)));
  }
  return [...records.values()];
}

/** Replaces the known records with a new listing. */
export async function takeListing(
  owner: string,
  before: readonly ListedConversation[],
  listing: readonly Conversation[],
): Promise<ListedConversation[]> {
  const known = byKey(before);
  const stored = new Set((await listLocalMessageKeys(owner)).map(conversationOfKey));
  const records: ListedConversation[] = [];
  for (const listed of listing) {
    const key = messagesKeyOf(listed);
    records.push(await takeListed(owner, listed, known.get(key), stored.has(key)));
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
