/*
 * Checks how messages turn into rows of the server and back. `normalizeMessage` builds a whole
 * row, `denormalizeMessage` reads one, and `patchedColumns` gives the columns for a change of some
 * fields. The tables of cases mostly compare with `toMatchObject`, which ignores fields that a
 * case doesn't name, while the sealed message and the patches need their exact columns.
 */
import { denormalizeMessage } from './fromRow';
import { patchedColumns } from './patch';
import { normalizeMessage } from './toRow';

const ann = '3b0b2f5e-1c7d-4a51-9a34-0c1f6f1d2a11';
const bob = 'a1b2c3d4-0000-4000-8000-000000000002';
const id = '9e107d9d-372b-4b0d-9a3f-25b6f0a3c001';
/**
 * Months count from 0 here, so this is the second of January: the same instant as `sentText`.
 */
const sentAt = Date.UTC(2027, 0, 2, 3, 4, 5);
const sentText = '2027-01-02T03:04:05.000Z';
/**
 * Cases are spread after it, so a case with its own `sent_at` replaces this one.
 */
const chat = { conversation_id: 'a conversation', sent_at: sentAt };

test('a sealed message leaves the phone without its words', () => {
  const secret = 'Meet me at nine';
  const { metadata, ...row } = normalizeMessage({
    ...chat,
    localId: id,
    senderOvUserId: ann,
    receiverOvUserId: bob,
    type: 'rich_text',
    text: secret,
    plain_text: secret,
    richText: secret,
    caption: secret,
    encryptedText: 'OV2.a.b',
    encryptionKeyVersion: 2,
    replyTo: { id: 'other', type: 'text', text: secret, senderName: secret },
    metadata: { plainText: secret, richDocument: secret, mention_user_ids: [bob] },
  });
  // Searches nested values too, such as the quote in `reply_to`. The partial comparison of the
  // metadata below wouldn't notice an extra field with the words.
  expect(JSON.stringify([row, metadata])).not.toContain(secret);
  expect(row).toEqual({
    id,
    conversation_id: 'a conversation',
    sender_user_id: ann,
    receiver_user_id: bob,
    group_id: null,
    encrypted_text: 'OV2.a.b',
    rich_text: null,
    body: '',
    message_type: 'rich_text',
    sent_at: sentText,
    created_at: expect.any(String),
  });
  expect(metadata).toMatchObject({
    key_version: 2,
    reply_to: { id: 'other', type: 'text' },
    mention_user_ids: [bob],
    ts: sentAt,
  });
});

// The three ids of the second case differ, or it couldn't show that `server_id` wins.
test.each([
  ['its words, when it has no cipher text', { text: 'An invoice' }, { body: 'An invoice' }],
  ['the id of the server', { server_id: bob, id, local_id: ann }, { id: bob }],
  ['no id that could not be one', { id: 'media-local-1' }, { id: undefined }],
  ['the time as it was written', { sent_at: '2027-01-02' }, { sent_at: '2027-01-02' }],
])('a row has %s', (_, message, row) => {
  expect(normalizeMessage({ ...chat, ...message })).toMatchObject(row);
});

// A size of 0 must survive, so a check for truthiness would break the first case. The version "3"
// arrives as text and leaves as a number.
test.each([
  ['a size of nothing', { sizeBytes: 0 }, { mediaSize: 0, media_size: 0 }],
  ['values under both names', { image_url: 'x' }, { imageUrl: 'x', image_url: 'x' }],
  ['each spelling before the other', { mediaUrl: 'x', media_url: 'y' }, { media_url: 'y' }],
  ['the version from its metadata', { metadata: { key_version: '3' } }, { key_version: 3 }],
  [
    'versions, when it is a document',
    { content_type: 'rich_document', schema_version: 2 },
    { content_type: 'rich_document', content_version: 1, schema_version: 2 },
  ],
])('the metadata of a row has %s', (_, message, metadata) => {
  expect(normalizeMessage({ ...chat, ...message }).metadata).toMatchObject(metadata);
});

// Columns win over metadata: "read" stays although the metadata says "sent". The old row has no
// `sent_at`, so its time is the 7 of its metadata.
test.each([
  [
    'a row alone',
    { id, sender_user_id: ann, body: 'Hello', sent_at: sentText },
    { id, supabaseId: id, serverId: id, sender: ann, text: 'Hello', ts: sentAt, status: 'sent' },
  ],
  [
    'an old row, whose metadata knows more',
    {
      sender_uid: 'old ann',
      metadata: { id, receiverOvUserId: bob, text: 'Hello', ts: 7, original_name: 'a.pdf' },
    },
    { id, supabaseId: '', sender: 'old ann', receiverUid: bob, body: 'Hello', ts: 7 },
  ],
  [
    'marks and cards',
    { status: 'read', metadata: { status: 'sent', reactions: { [bob]: '👍' }, card: 1 } },
    { status: 'read', reactions: { [bob]: '👍' }, card: 1, type: 'text' },
  ],
  [
    'a phone that writes what no other could draw',
    { body: 'Hello', metadata: { text: {}, type: [1] } },
    { text: 'Hello', type: 'text' },
  ],
])('a message comes from %s', (_, row, message) => {
  expect(denormalizeMessage(row)).toMatchObject(message);
});

test('what another phone wrote in the place of an emoji is no reaction', () => {
  // One visible sign, but 12 UTF-16 units long, so a limit on length has to leave room for it.
  const family = '👩🏽‍🤝‍👨🏿';
  const reactions = {
    [ann]: family,
    [bob]: {},
    eve: null,
    dan: 'Buy this, it is cheap today. '.repeat(2),
  };
  expect(denormalizeMessage({ metadata: { reactions } }).reactions).toEqual({ [ann]: family });
});

// Null counts as a value: it empties `encrypted_text` in the last case, whereas a reaction touches
// no column but the metadata.
test.each([
  ['a reaction', { reactions: { [ann]: '🔥' } }, {}],
  ['a new text', { text: null, plainText: 'New' }, { body: 'New' }],
  [
    'a sealed edit',
    { text: 'New', richText: 'New', encryptedText: 'OV2.a.b', type: 'rich_text' },
    { body: '', rich_text: '', encrypted_text: 'OV2.a.b', message_type: 'rich_text' },
  ],
  ['a deletion', { text: '', encrypted_text: null }, { body: '', encrypted_text: null }],
])('the columns follow %s', (_, patch, columns) => {
  const { metadata, ...others } = patchedColumns(patch);
  expect(others).toEqual(columns);
  // Compares names and their order, not values.
  expect(Object.keys(metadata as object)).toEqual(Object.keys(patch));
});
