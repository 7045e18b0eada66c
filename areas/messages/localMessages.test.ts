/*
 * Tests the messages kept on the phone: how two copies of one message merge, how the list survives
 * restarts and broken storage, and what is hidden or deleted. Most tests write through the public
 * functions or put raw JSON under the conversation's key, then call `forget` so that the next read
 * comes from storage and not from memory. Merging is checked on both the returned list and the one
 * read again, because a result that is right in memory could still be stored wrongly.
 */
import { markLocalRelationshipTerminated } from '@/areas/people/relationships/terminationCutoffs';
import { keyValue } from '@/platform/storage/keyValue';
import {
  deleteLocalConversationMessages,
  followLocalMessages,
  listLocalMessageKeys,
  loadLocalMessages,
  loadNewestMessages,
  saveLocalMessages,
  upsertLocalMessages,
} from './localMessages';
import type { LocalMessage, MessageInput } from './records';

const ann = 'ann';
const prefix = 'orvanta:chat:messages:v1:';
const document = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'table' }] }] };

let chat = '';
let chats = 0;
// A new conversation for each test, so that neither memory nor storage carries anything over.
beforeEach(() => {
  chats += 1;
  chat = `chat ${chats}`;
});

/**
 * Goes past the module under test, so the stored text can have shapes that its own functions
 * wouldn't write.
 */
const store = (messages: unknown) =>
  keyValue.set(`${prefix}${ann}:${chat}`, JSON.stringify(messages));

/** Makes the next call read from storage, as after a restart. */
async function forget(): Promise<void> {
  // Using three other conversations pushes the tested one out of memory. This works only as long
  // as no more than three are held there.
  for (const other of ['x', 'y', 'z']) await upsertLocalMessages(ann, other, [{ id: 'any' }]);
}

type Case = [what: string, stored: MessageInput, incoming: MessageInput, result: object];

/**
 * The results name only the fields that matter, as they are compared with `toMatchObject`. Fields
 * are judged separately: a copy from before an edit can't bring back the old words, yet its status
 * 'read' still counts. If the edit itself couldn't be decrypted, the old words stay with their old
 * cipher text and `editedAt` is null, so that the edit isn't taken for done.
 */
const cases: Case[] = [
  ['how far it has come', { status: 'delivered' }, { status: 'sending' }, { status: 'delivered' }],
  ['a retry after a failure', { status: 'failed' }, { status: 'sending' }, { status: 'sending' }],
  [
    'a text that the other copy could not decrypt',
    { text: 'Hello' },
    { text: '[Unable to decrypt message]' },
    { text: 'Hello', plainText: 'Hello' },
  ],
  ['an edit', { text: 'Helo' }, { text: 'Hello', edited: true }, { text: 'Hello', edited: true }],
  [
    'an edit, though the other copy is from before',
    { text: 'At seven', editedAt: 5, encryptedText: 'OV2.new' },
    { text: 'At six', encryptedText: 'OV2.old', status: 'read' },
    { text: 'At seven', editedAt: 5, encryptedText: 'OV2.new', status: 'read' },
  ],
  [
    'the words before an edit that could not be decrypted, to be read again',
    { text: 'At six', encryptedText: 'OV2.old' },
    { text: '[Unable to decrypt message]', editedAt: 5, encryptedText: 'OV2.new' },
    { text: 'At six', editedAt: null, encryptedText: 'OV2.old' },
  ],
  [
    'a document and its cipher text',
    { richDocument: document, contentVersion: 1, text: 'Hello', encryptedText: 'OV2.a.b' },
    { text: 'Hello', contentVersion: undefined, encrypted_text: null },
    {
      richDocument: document,
      contentType: 'rich_document',
      content_version: 1,
      plainText: 'Hello',
      encrypted_text: 'OV2.a.b',
    },
  ],
  [
    'a document and its words, which the other copy could not decrypt',
    { richDocument: document, text: 'Hello', plainText: 'Hello' },
    { text: '[History unavailable]', plainText: '[History unavailable]' },
    { richDocument: document, text: 'Hello', plainText: 'Hello' },
  ],
  [
    'nothing of a message deleted for everyone',
    { text: 'Hello', encryptedText: 'OV2.a.b', richDocument: document },
    { text: '', encryptedText: null, richDocument: null, deleted: true },
    { text: '', encryptedText: null, richDocument: null, deleted: true },
  ],
  [
    'the emptiness of a deleted message, though the other copy is from before',
    { text: '', encryptedText: null, richDocument: null, deleted: true },
    { text: 'Hello', encryptedText: 'OV2.a.b', richDocument: document, supabaseId: 'row' },
    { text: '', encryptedText: null, richDocument: null, deleted: true, supabaseId: 'row' },
  ],
  [
    'a message whose deletion was refused',
    { text: '', deleted: true },
    { text: 'Hello', deleted: false },
    { text: 'Hello', deleted: false },
  ],
];

test.each(cases)(
  'a stored message and a newer copy keep %s',
  async (_, stored, incoming, result) => {
    // Both copies have the same id and time, so whatever differs in the result comes from the
    // case.
    await store([{ id: 'm', ts: 1, ...stored }]);
    const [merged] = await upsertLocalMessages(ann, chat, [{ id: 'm', ts: 1, ...incoming }]);
    expect(merged).toMatchObject(result);
    await forget();
    expect(await loadLocalMessages(ann, chat)).toMatchObject([result]);
  },
);

test('copies that were stored apart load as one, in whichever order', async () => {
  // Nothing but 'row' links the two: it is the `supabaseId` of one and the `id` of the other. The
  // result takes its id and status from the first and its text from the second.
  const copies = [
    { localId: 'm', supabaseId: 'row', ts: 5, status: 'read', text: '' },
    { id: 'row', ts: 5, status: 'sent', text: 'Hello' },
  ];
  for (const stored of [copies, copies.toReversed()]) {
    // The later message is stored first on purpose, so loading also has to sort by `ts`.
    await store([{ id: 'later', ts: 9 }, ...stored]);
    const expected = { id: 'm', status: 'read', text: 'Hello', conversationId: chat };
    expect(await loadLocalMessages(ann, chat)).toMatchObject([expected, { id: 'later' }]);
  }
});

test('the copy that the server returns takes the place of the one that was sent', async () => {
  const own = { senderOvUserId: ann, ts: 3 };
  // Without an `id` the message goes by its `clientMessageId`. It has to keep that id when the
  // server's copy arrives under 'row', or the chat would show it twice.
  await upsertLocalMessages(ann, chat, [
    { ...own, clientMessageId: 'c', supabaseId: 'row', text: 'Hello' },
  ]);
  const merged = await upsertLocalMessages(ann, chat, [{ ...own, id: 'row', status: 'read' }]);
  expect(merged).toMatchObject([{ id: 'c', localId: 'c', text: 'Hello', status: 'read' }]);
  await forget();
  // The merged list is passed through JSON as well, because the loaded one has been.
  expect(await loadLocalMessages(ann, chat)).toEqual(JSON.parse(JSON.stringify(merged)));
});

test("nobody's phone can change someone else's message by using its id", async () => {
  await upsertLocalMessages(ann, chat, [{ id: 'm', senderOvUserId: ann, text: 'I agree' }]);
  const forged = { senderOvUserId: 'bob', text: 'I refuse' };
  // The forged copies name the message in three ways: by its own id, as a local id and as a server
  // id. The expected list has one entry, so 'n' and 'o' may not appear as messages of their own
  // either.
  await upsertLocalMessages(ann, chat, [
    { ...forged, id: 'm' },
    { ...forged, id: 'n', metadata: { local_id: 'm' } },
    { ...forged, id: 'o', metadata: { server_id: 'm' } },
  ]);
  expect(await loadLocalMessages(ann, chat)).toMatchObject([{ id: 'm', text: 'I agree' }]);
});

test('only what never left can be marked as failed', async () => {
  const statuses = ['sending', 'queued', 'sent', 'read'] as const;
  // The position serves as `ts`, which keeps the results in the order of `statuses`.
  await store(statuses.map((status, ts) => ({ id: status, ts, status })));
  const failure = statuses.map((id, ts) => ({ id, ts, status: 'failed', failed: true }) as const);
  const marked = await upsertLocalMessages(ann, chat, failure, { marksFailure: true });
  expect(marked.map(({ status }) => status)).toEqual(['failed', 'failed', 'sent', 'read']);
  // Keeping the status isn't enough: the `failed` flag must not slip in either.
  expect(marked[2]).not.toHaveProperty('failed');
});

test('messages that arrive together are all kept, in a long conversation too', async () => {
  const count = 700;
  // 9 and 700 have no common factor, so `(index * 9) % count` gives each time from 0 to 699 once,
  // but out of order.
  const texts = Array.from({ length: count }, (_, index) => `Message ${index}`);
  const writes = jest.spyOn(keyValue, 'set');
  // The calls start without waiting for each other. If each read the list and wrote it back on its
  // own, they would overwrite one another's messages.
  await Promise.all(
    texts.map((text, index) =>
      upsertLocalMessages(ann, chat, [
        { id: `m${index}`, ts: (index * 9) % count, text, status: index === 7 ? 'queued' : 'sent' },
      ]),
    ),
  );
  const written = writes.mock.calls.reduce((sum, [, text]) => sum + text.length, 0);
  writes.mockRestore();
  // Message 5 has the time 5 * 9 = 45, far from the newest, so the edit has to reach an old part
  // of the list.
  await upsertLocalMessages(ann, chat, [{ id: 'm5', ts: 45, text: 'Edited' }]);
  await forget();

  const newest = await loadNewestMessages(ann, chat);
  const loaded = await loadLocalMessages(ann, chat);
  // What waits to be sent belongs to the first screen.
  const waiting = loaded.filter(({ status }) => status === 'queued');
  expect(waiting).toHaveLength(1);
  // The queued message has the time 7 * 9 = 63 and lies outside the newest 40, so the first screen
  // holds 41.
  const messages = [...waiting, ...loaded.slice(-40)];
  expect(newest).toEqual({ messages, isWhole: false, mayHide: false });
  const expected = texts.map((text, index) => [(index * 9) % count, index === 5 ? 'Edited' : text]);
  expect(loaded.map(({ ts, text }) => [ts, text])).toEqual(
    expected.sort(([one], [other]) => Number(one) - Number(other)),
  );
  // Writing the whole list each time would be 350 times its size.
  expect(written).toBeLessThan(JSON.stringify(loaded).length * 60);

  // Saving replaces the whole list, so the message that was left out has to be gone after a
  // restart.
  await saveLocalMessages(ann, chat, loaded.slice(1));
  await forget();
  expect(await loadLocalMessages(ann, chat)).toHaveLength(count - 1);
  await deleteLocalConversationMessages(ann, chat);
  expect(await loadNewestMessages(ann, chat)).toMatchObject({ messages: [], isWhole: true });
});

test('what is deleted from an open chat stays deleted', async () => {
  const messages = Array.from({ length: 100 }, (_, ts) => ({ id: `m${ts}`, ts }));
  await saveLocalMessages(ann, chat, messages);
  await forget();
  const close = followLocalMessages(ann, chat, () => {});
  // Only the newest messages are loaded here while the chat is being followed. The older ones,
  // still unread in storage, must not return with the next upsert after the deletion.
  await loadNewestMessages(ann, chat);
  await deleteLocalConversationMessages(ann, chat);
  expect(await upsertLocalMessages(ann, chat, [{ id: 'next' }])).toMatchObject([{ id: 'next' }]);
  close();
});

test('an app that ends while it writes brings back nothing older', async () => {
  const ids = Array.from({ length: 100 }, (_, ts) => `m${ts}`);
  const edit = (edited: string[], text: string) =>
    upsertLocalMessages(
      ann,
      chat,
      edited.map((id) => ({ id, ts: ids.indexOf(id), text })),
    );
  await edit(ids, '0');
  const { remove } = keyValue;
  let removed = 0;
  // Failing while old keys are removed leaves storage half changed, as if the app had ended there.
  // Every second removal fails if its key is the conversation's own.
  const ending = jest.spyOn(keyValue, 'remove').mockImplementation(async (key) => {
    removed += 1;
    if (key.endsWith(chat) && removed % 2 === 0) throw new Error('The app has ended');
    return remove(key);
  });
  const texts = ids.map(() => 0);
  for (let count = 1; count < 400; count += 1) {
    // 37 and 100 have no common factor, so 100 rounds touch each message once, in a scattered
    // order.
    const index = (count * 37) % ids.length;
    const isWritten = await edit([`m${index}`], `${count}`).catch(() => null);
    // Only confirmed writes are recorded. After a failed one memory can't be relied on, so the
    // next read starts from storage.
    if (isWritten) texts[index] = count;
    else await forget();
    const loaded = await loadLocalMessages(ann, chat);
    // A message may be newer than its last confirmed text, since a failed write may have been
    // stored after all, but never older. `at` fits the index because `ts` is the index.
    expect(loaded.filter(({ text }, at) => Number(text) < (texts[at] ?? 0))).toEqual([]);
  }
  ending.mockRestore();
});

test('what came before a relationship ended is hidden, and leaves with the next change', async () => {
  // The cutoff of 1.5e12 lies between the old messages and the new one. The old answer is the
  // owner's own, so only its receiver links it to bob.
  const messages = [
    { id: 'old', ts: 1e12, senderOvUserId: 'bob' },
    { id: 'old answer', ts: 1e12 + 1, senderOvUserId: ann, receiverOvUserId: 'bob' },
    { id: 'new', ts: 2e12, senderOvUserId: 'bob' },
  ];
  const group = '3b0b2f5e-1c7d-4a51-9a34-0c1f6f1d2a11';
  for (const reference of [chat, group]) await saveLocalMessages(ann, reference, messages);
  await markLocalRelationshipTerminated(ann, 'bob', '', 1.5e12);
  const idsOf = (list: readonly LocalMessage[]) => list.map(({ id }) => id);

  expect(idsOf(await loadLocalMessages(ann, chat))).toEqual(['new']);
  expect(await loadLocalMessages(ann, group)).toHaveLength(3);
  // Even an upsert of nothing writes the list again, and this is when the hidden messages leave
  // storage.
  await upsertLocalMessages(ann, chat, []);
  expect(JSON.parse((await keyValue.get(`${prefix}${ann}:${chat}`)) ?? '')).toHaveLength(1);
});

test('a text that cannot be read is set aside, and the list goes on', async () => {
  // JSON that breaks off in the middle. It is kept under another key instead of being lost when
  // the new list is written.
  await keyValue.set(`${prefix}${ann}:${chat}`, '[{"id":');
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  expect(await upsertLocalMessages(ann, chat, [{ id: 'm' }, { text: 'No id' }])).toHaveLength(1);
  expect(await keyValue.get(`unreadable:${prefix}${ann}:${chat}`)).toBe('[{"id":');
  await forget();
  // The text is valid JSON here, but two entries are no messages. They are dropped without giving
  // up the third.
  await store([null, 'm', { id: 'm' }]);
  expect(await loadLocalMessages(ann, chat)).toHaveLength(1);
  warn.mockRestore();
});

test('keys are those of one owner only', async () => {
  // 'anna' begins with 'ann', so a search that left out the colon after the owner would return her
  // keys too.
  await upsertLocalMessages('anna', chat, [{ id: 'm' }]);
  // Many messages may arrive at once.
  const many = Array.from({ length: 100 }, (_, ts) => ({ id: `m${ts}`, ts }));
  await upsertLocalMessages(ann, chat, many);
  const keys = await listLocalMessageKeys(ann);
  expect(keys).toContain(`${prefix}${ann}:${chat}`);
  expect(keys.filter((key) => !key.startsWith(`${prefix}${ann}:`))).toEqual([]);
});
