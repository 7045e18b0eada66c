/*
 * Checks how a conversation gets its preview line. The first test gives message lists straight to
 * `endOf`. The other two first store messages under one person and key, then read them back
 * through `takeListing` or `withLocalPreview`, so the local message store is the state that both
 * sides share.
 */
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import type { Conversation } from '@/areas/messages/repositories/conversationRecords';
import { takeListing } from './online/listing';
import { endOf, withLocalPreview } from './onPhone/localPreviews';
import type { ListedConversation } from './records';

const me = 'me';
/**
 * `messagesKeyOf` takes `conversation_key` first for a direct chat, so records with this key find
 * the messages stored under it.
 */
const key = 'ann_me';

/**
 * The fallback: a case that expects "Older" shows that the newest message was passed over.
 */
const older = { ts: 1, sender: 'ann', text: 'Older' };

test.each<[string, object, string | undefined]>([
  ['words', { text: 'Hello\n  there' }, 'Hello there'],
  ['a picture', { type: 'image' }, '📷 Image'],
  ['what was deleted for everyone', { text: 'A secret', deleted: true }, '🚫 Message deleted'],
  ['what was deleted here', { text: 'Hello', deletedFor: [me] }, 'Older'],
  ['what has disappeared', { text: 'Hello', expired: true }, 'Older'],
  ['news of the group', { text: 'Ann joined', type: 'system' }, 'Older'],
  ['what this phone can’t read', { text: '[Unable to decrypt message]' }, undefined],
])('the preview after %s', (_, newest, preview) => {
  // The newest message has time 2 and follows the older one at time 1, so it decides the preview
  // unless it is one that doesn't show.
  const messages = [older, { ts: 2, sender: 'ann', ...newest }] as LocalMessage[];
  // An unreadable message gives undefined and not "Older": the search stops there instead of
  // presenting an earlier message as the last one.
  expect(endOf(me, messages, false)?.lastMessage).toBe(preview);
});

test('a listing gets its words from the phone, wherever the phone knows them', async () => {
  const message: MessageInput = { localId: 'm1', sender: 'ann', ts: 20, text: 'Hello' };
  await upsertLocalMessages(me, key, [message]);
  const listed = (lastTs: number) =>
    ({
      conversation_key: key,
      participants: ['ann', me],
      lastMessage: 'New message',
      lastTs,
    }) as Conversation;
  // Runs one listing with a single conversation against the given known records, and keeps only
  // the words and the time of each result.
  const take = async (before: Partial<ListedConversation>[], lastTs: number) => {
    const records = await takeListing(me, before as ListedConversation[], [listed(lastTs)]);
    return records.map((record) => [record.lastMessage, record.lastTs]);
  };

  // Unsent messages count as well.
  expect(await take([], 10)).toEqual([['Hello', 20]]);
  // On equal times the phone's words win over the server's placeholder.
  expect(await take([], 20)).toEqual([['Hello', 20]]);
  // The server's message at 30 is later than the phone's at 20, so the old words must not stand in
  // for it.
  expect(await take([], 30)).toEqual([['New message', 30]]);
  // Nothing is read again if nothing is new.
  const known = { ...listed(30), lastMessage: 'Read before', listedTs: 30 };
  // The stored "Hello" doesn't matter here: `listedTs` is 30 on both sides and neither has an
  // edit, so the known words are kept.
  expect(await take([known], 30)).toEqual([['Read before', 30]]);
  // Conversations that only this phone has stay in the list.
  const unsent = { participants: ['bob', me], lastMessage: 'Hi', lastTs: 5, isLocal: true };
  // This local record has the same counterpart as the listed conversation, so it must give way, or
  // Ann would be in the list twice.
  const replaced = { ...unsent, participants: ['ann', me] };
  expect(await take([unsent, replaced], 30)).toEqual([
    ['New message', 30],
    ['Hi', 5],
  ]);
});

test('the words are found behind many messages that do not show', async () => {
  // Their times run from 2 to 100, so all 99 are newer than "Hello" at time 1.
  const news = Array.from({ length: 99 }, (_, index) => ({
    localId: `n${index}`,
    ts: index + 2,
    type: 'system',
  }));
  await upsertLocalMessages(me, key, [{ localId: 'm1', ts: 1, text: 'Hello' }, ...news]);
  // Pushes it out of memory.
  for (const other of ['x', 'y', 'z']) await upsertLocalMessages(me, other, [{ localId: 'm2' }]);
  const record = { conversation_key: key, participants: ['ann', me] } as ListedConversation;
  expect(await withLocalPreview(me, record)).toMatchObject({ lastMessage: 'Hello', lastTs: 1 });
});
