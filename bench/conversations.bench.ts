/*
 * Checks three things about the conversation list: how many rows a refresh replaces, how its time
 * grows with the list, and how finding a preview grows with the conversation. Generated listings
 * pass through `mergeRows` and are then matched with the earlier rows by `keepSameRows`. The first
 * result is a plain count of new objects, the other two are ratios of times.
 */
import { keepSameRows, mergeRows } from '@/areas/conversations/mergeRows';
import { withLocalPreview } from '@/areas/conversations/onPhone/localPreviews';
import type { ListedConversation } from '@/areas/conversations/records';
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import { type Rows, timeRatio } from './measure';

/**
 * Listings count back from here by a millisecond per row: index 3 gets `start - 3`. A changed row
 * gets `start + length`, which makes it the newest.
 */
const start = Date.UTC(2027, 0);

/** A list from the server, with a new message in one conversation. */
const listingOf = (length: number, changed = -1) =>
  Array.from({ length }, (_, index) => ({
    conversation_key: `me_person ${index}`,
    participants: ['me', `person ${index}`],
    lastMessage: index === changed ? 'News' : 'A sentence as people write them to each other.',
    lastTs: start + (index === changed ? length : -index),
    unread: { me: index % 3 },
    metadata: { unread: { me: index % 3 } },
  })) as unknown as ListedConversation[];

const rowsOf = (records: ListedConversation[]) => mergeRows('me', { contacts: [], records });

function refreshOf(length: number) {
  const before = rowsOf(listingOf(length));
  // Built ahead, so that only merging is timed. Listing 0 has news in conversation 0, listing 1 in
  // conversation 1, and so on; one task is 20 refreshes of the same `before`.
  const listings = Array.from({ length: 20 }, (_, index) => listingOf(length, index));
  return () => listings.map((records) => keepSameRows(before, rowsOf(records)));
}

/** The number of rows that the screen draws again, being different objects. */
function redrawnRows(length: number): number {
  const before = rowsOf(listingOf(length));
  // The news is in conversation 500, so `length` has to be greater than that.
  const after = keepSameRows(before, rowsOf(listingOf(length, 500)));
  // `includes` compares objects by identity, so a row with equal contents still counts if it is a
  // new object.
  return after.filter((row) => !before.includes(row)).length;
}

const store = (name: string, length: number) =>
  upsertLocalMessages(
    'me',
    name,
    Array.from({ length }, (_, ts) => ({ id: `message ${ts}`, ts, text: 'Some words' })),
  );

/** Finds the preview of a conversation of this length. */
function previewOf(length: number) {
  // The key is the length as text, the name under which `previewRatio` has stored the messages.
  const record = { conversation_key: `${length}`, participants: ['me'] } as ListedConversation;
  return () => withLocalPreview('me', record);
}

async function previewRatio(): Promise<number> {
  // The last ones push the first two out of memory.
  for (const length of [10_000, 100, 1, 2, 3]) await store(`${length}`, length);
  return timeRatio(previewOf(10_000), previewOf(100));
}

export const rows: Rows = async () => [
  {
    what: 'Rows drawn again by a refresh of 1,000 conversations',
    comparedWith: 'those that have changed',
    ratio: redrawnRows(1000),
    limit: 1,
  },
  {
    what: 'Refreshing a list of 1,000 conversations',
    comparedWith: 'one of 100',
    ratio: await timeRatio(refreshOf(1000), refreshOf(100)),
    limit: 15,
  },
  {
    what: 'Finding the last words of a conversation of 10,000 messages',
    comparedWith: 'those of one of 100',
    ratio: await previewRatio(),
    limit: 2,
  },
];
