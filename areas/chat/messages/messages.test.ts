/*
 * Checks the parts of chat messages that work without a server: decoding, cleaning other people's
 * rows, visibility, search, order and paging. Keys, texts and lists are made in memory, so each
 * test stands alone. The paging test is the exception in style: its steps build on one list, and
 * their order matters.
 */
import { MessageList } from '@/areas/messages/messageList';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { serializeOrvantaRichEnvelope } from '@/areas/richText';
import { encryptGroupText, encryptText, generateGroupKey } from '@/base/crypto';
import type { KeyRing } from '../keys/keyRing';
import { decodeStoredMessageContent } from './decode';
import { cleanMessage } from './messageRows';
import { ShownMessages } from './shownMessages';
import { visibleMessagesOf, visibleToMember } from './visibility';

const firstKey = 'ab'.repeat(32);
const key = generateGroupKey();
/**
 * Version 4 is the sole key here, so a message that names version 3 has none to be read with.
 */
const ring: KeyRing = { current: 4, keys: new Map([[4, key]]), misses: new Map() };
const directRing: KeyRing = { ...ring, keys: new Map([...ring.keys, [1, firstKey]]) };

/**
 * The document has no words of its own, so the "Hi" expected below must come from the envelope's
 * plain text.
 */
const document = { type: 'doc', content: [{ type: 'horizontal_rule' }] };
const envelope = serializeOrvantaRichEnvelope({ document, plainText: 'Hi' });
const rich = { content_type: 'rich_document' };

type Case = [what: string, cipherText: string, metadata: object, isGroup: boolean, result: object];

/**
 * Results are matched in part: a field that a case doesn't name is not checked.
 */
const cases: Case[] = [
  [
    'a rich message',
    encryptGroupText(envelope, key),
    rich,
    true,
    { text: 'Hi', richDocument: document },
  ],
  [
    'an envelope that is not announced',
    encryptText(envelope, firstKey),
    { key_version: 1 },
    false,
    { text: 'Hi' },
  ],
  [
    'a plain text',
    encryptGroupText('{Hi}', key),
    {},
    true,
    { text: '{Hi}', contentType: 'plain_text' },
  ],
  [
    'a form of the future',
    encryptGroupText(envelope.replace('"schemaVersion":1', '"schemaVersion":2'), key),
    rich,
    true,
    { text: 'Rich message unavailable' },
  ],
  [
    'a damaged text',
    `${encryptGroupText(envelope, generateGroupKey())}`,
    rich,
    false,
    { text: '[Unable to decrypt message]' },
  ],
  [
    'an earlier key of a group',
    'OV2.a.b',
    { ...rich, key_version: 3 },
    true,
    { text: '[History unavailable]' },
  ],
  [
    'a direct key that is missing',
    'OV2.a.b',
    { ...rich, key_version: 3 },
    false,
    { text: '[Unable to decrypt message]' },
  ],
];

test.each(cases)('%s is read', (_, cipherText, metadata, isGroup, result) => {
  // A case's own metadata comes last, so its key_version of 1 or 3 replaces the 4.
  const message = { metadata: { key_version: 4, ...metadata } } as MessageInput;
  const keys = isGroup ? ring : directRing;
  expect(decodeStoredMessageContent(cipherText, message, isGroup, keys)).toMatchObject(result);
});

test("other people's rows name no files of this phone, only web addresses, and speak for nobody", () => {
  // Each address fails for its own reason: localUri by its name, although its value is a web
  // address, imageUrl and the nested image_url by their schemes. mediaUrl passes both checks.
  const given = {
    sender: 'bob',
    type: 'system',
    localId: 'm1',
    mediaUrl: 'https://example.com/a.jpg',
    localUri: 'https://example.com/a.jpg',
    imageUrl: 'file:///data/secret',
    metadata: { image_url: 'javascript:alert(1)', card: { name: 'Bob' } },
  };
  const { sender, localId, mediaUrl } = given;
  const kept = { sender, type: 'text', localId, mediaUrl, metadata: { card: { name: 'Bob' } } };
  expect(cleanMessage('ann', given)).toEqual(kept);
  // The sender's own message comes back as the same object, with its type and local paths
  // untouched.
  expect(cleanMessage('bob', given)).toBe(given);
});

test('a member sees what was written since joining, and what was granted', () => {
  // Takes two-digit minutes only, as nothing is padded.
  const at = (minute: number) => `2026-01-01T00:${minute}:00Z`;
  const membership = {
    joined_at: at(30),
    approved_history_ranges: [{ from: at(10), to: at(20) }],
  } as Parameters<typeof visibleToMember>[1];
  // A granted range includes its start but not its end: 10 is seen, 20 isn't. Minute 29 lies
  // between the range and the joining, and 30 is the moment of joining itself, which counts.
  const seen = [10, 20, 29, 30].filter((minute) =>
    visibleToMember(true, membership)({ id: 'm', ts: Date.parse(at(minute)) }),
  );
  expect(seen).toEqual([10, 30]);
  // Minute 29 was hidden above; the mark of an earlier account alone makes it visible.
  const restored = { id: 'm', ts: Date.parse(at(29)), isFromEarlierAccount: true };
  expect(visibleToMember(true, membership)(restored)).toBe(true);
  expect(visibleToMember(true, null)({ id: 'm', ts: 1 })).toBe(false);
});

test('a search finds words however their accents were typed', () => {
  const messages = [
    { id: 'a', text: 'Ọjà Balógun' },
    { id: 'b', text: 'Ikeja' },
  ];
  const found = (words: string) => visibleMessagesOf('me', messages, words).map(({ id }) => id);
  // Accents are ignored on both sides, in the message and in the search, and a blank search leaves
  // every message in.
  expect([found('balogun'), found('ikejà'), found(' ')]).toEqual([['a'], ['b'], ['a', 'b']]);
});

test('messages of the same millisecond stand in one order, whichever comes first', () => {
  const messages = ['a', 'b'].map((id): LocalMessage => ({ id, conversationId: 'chat', ts: 1 }));
  // The stored and the shown list must agree for both arrivals, or messages would change places
  // once the chat is reopened.
  for (const arrivals of [messages, messages.toReversed()]) {
    const [stored, shown] = [new MessageList(), new ShownMessages()];
    for (const message of arrivals) {
      stored.add(message, (earlier) => earlier);
      shown.add(message);
    }
    expect([stored.messages, shown.loaded()]).toEqual([messages, messages]);
  }
});

test('a chat loads page by page, and no further than its messages follow on each other', () => {
  const minute = 60_000;
  const messageAt = (index: number, knownFrom?: number): LocalMessage => {
    return {
      id: `m${index}`,
      conversationId: 'chat',
      supabaseId: 's',
      ts: index * minute,
      knownFrom,
    };
  };
  const stored = Array.from({ length: 100 }, (_, index) => messageAt(index));
  // Two pages that meet, and what was known before a long absence.
  stored[99] = messageAt(99, 60 * minute);
  stored[60] = messageAt(60, 30 * minute);
  stored[29] = messageAt(29, 0);
  const shown = new ShownMessages();
  shown.setStored(stored);
  const firstMinute = () => Number(shown.loaded()[0]?.ts) / minute;
  // The newest 40 messages, minutes 60 to 99, are loaded first.
  expect(firstMinute()).toBe(60);
  expect([shown.extend(), firstMinute()]).toEqual([true, 30]);
  // The gap before minute 30 stops the list although older messages are stored; passing true
  // crosses it.
  expect([shown.extend(), shown.hasOlder()]).toEqual([false, true]);
  expect([shown.extend(true), firstMinute()]).toEqual([true, 0]);
  // Following the links from 99 by way of 60 gives 30, so what lies beyond the gap is unloaded
  // again.
  shown.unloadBefore(shown.knownSince(99 * minute));
  expect(firstMinute()).toBe(30);

  const failed: LocalMessage = { ...messageAt(99), status: 'failed' };
  const added = shown.add(failed);
  shown.add({ ...failed, id: 'new', ts: 50 * minute });
  expect(shown.loaded().at(-1)?.status).toBe('failed');
  // Minutes 30 to 50 fill places 0 to 20, so the new message of minute 50 comes right after the
  // stored one.
  expect(shown.loaded()[21]?.id).toBe('new');
  // The failed copy covers the stored message of the same id until it is marked as stored; then
  // the stored object shows again.
  if (added) shown.markStored(added);
  expect(shown.loaded().at(-1)).toBe(stored.at(-1));

  // A message that still waits to be sent shows even when its time, minute 7, is before the loaded
  // part.
  const waiting: LocalMessage = { ...messageAt(7), supabaseId: '', status: 'queued' };
  shown.add(waiting);
  expect(shown.loaded().slice(0, 2)).toEqual([waiting, stored[30]]);
  const reopened = new ShownMessages();
  reopened.setStored([waiting, ...stored.slice(-40)], false);
  expect(reopened.loaded()[0]).toBe(waiting);
  // Paging must start from a sent message, so the waiting one at the front is passed over.
  expect(reopened.oldestSent()).toBe(stored[60]);
});
