/*
 * Fills two cached conversations of different lengths, then has the same 600 single-message writes
 * timed on each. A ratio near 1 means that the cost of a write doesn't grow with the conversation.
 */
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import { type Rows, timeRatio } from './measure';

const owner = 'ann';
/** Enough for the whole list to be written once. */
const added = 600;

const messageAt = (ts: number) => ({
  localId: `message ${ts}`,
  senderOvUserId: ts % 2 ? owner : 'bob',
  ts,
  type: 'rich_text',
  status: 'sent' as const,
  text: 'A sentence as people write them to each other.',
  encryptedText: 'x'.repeat(400),
  metadata: { key_version: 2, content_type: 'rich_document' },
});

/** Adds messages one by one to a conversation of this length. */
async function conversationOf(length: number) {
  const name = `${length} messages`;
  // Lives outside the returned function, so that a repeated run goes on with new ids: after 1,000
  // messages with `ts` 0 to 999, the first added one gets 1,000.
  let next = length;
  await upsertLocalMessages(
    owner,
    name,
    Array.from({ length }, (_, ts) => messageAt(ts)),
  );
  return async () => {
    for (let count = 0; count < added; count++) {
      await upsertLocalMessages(owner, name, [messageAt(next++)]);
    }
  };
}

export const rows: Rows = async () => [
  {
    what: 'Adding a message to a cached conversation of 10,000',
    comparedWith: 'to one of 1,000',
    ratio: await timeRatio(await conversationOf(10_000), await conversationOf(1000)),
    limit: 2,
  },
];
