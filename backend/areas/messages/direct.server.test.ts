/*
 * Tests the rules that the database keeps for direct conversations, whatever a phone sends: who
 * sees a chat, who may write, edit, read or empty messages, and who may store files. Ann and Bob
 * are connected and share a conversation, while Eve is a stranger to both. The tests act through
 * each person's own client, so a forbidden change shows up as an error code, an empty result or an
 * unchanged row. Most checks then read the row again, often as the other person.
 */
import { randomUUID } from 'node:crypto';

import {
  askApi,
  createHostedClient,
  type Person,
  runDevAction,
  signUpPerson,
} from '../../testing/server';

/**
 * Sorted, so that both people arrive at the same key whoever comes first.
 */
const keyOf = (...people: Person[]) =>
  people
    .map(({ id }) => id)
    .sort()
    .join('_');

let ann: Person;
let bob: Person;
let eve: Person;
/**
 * Set anew before each test. The write helper puts its messages into this conversation unless told
 * otherwise.
 */
let conversationId: string;

beforeEach(async () => {
  [ann, bob, eve] = await Promise.all([
    signUpPerson('Ann'),
    signUpPerson('Bob'),
    signUpPerson('Eve'),
  ]);
  await runDevAction('people/connect', ann.id, bob.id);
  conversationId = await openConversation(ann, keyOf(ann, bob));
});

async function openConversation({ client }: Person, key: string): Promise<string> {
  const { data } = await client
    .from('ov_conversations')
    .insert({ conversation_key: key, created_by_user_id: null })
    .select('id')
    .single()
    .throwOnError();
  return data?.id;
}

/**
 * Sends a message as this person; the change comes last and can override any field, also the
 * sender. An id that exists already is ignored, so a repeated send returns null as data and leaves
 * the stored row alone.
 */
function write({ id, client }: Person, change: object = {}) {
  const row = { id: randomUUID(), conversation_id: conversationId, sender_user_id: id };
  return client
    .from('ov_messages')
    .upsert(
      { ...row, encrypted_text: 'OV2.a.b', ...change },
      { onConflict: 'id', ignoreDuplicates: true },
    )
    .select()
    .maybeSingle();
}

/**
 * Reads through the person's own client, so a message hidden from them comes back as null and not
 * as an error.
 */
const read = async ({ client }: Person, id: string) =>
  (await client.from('ov_messages').select().eq('id', id).maybeSingle()).data;

/**
 * Filters by the person's own id, since members also see the row of the other one.
 */
const unreadOf = async ({ id, client }: Person) =>
  (await client.from('ov_conversation_members').select('unread_count').eq('user_id', id)).data;

test('only two different people have a direct conversation, and only they see it', async () => {
  // Moves the first hyphen of each id: "12345678-9abc-" becomes "1234-56789abc-". PostgreSQL reads
  // both as the same UUID, so without a check on the written form the same two people could get a
  // second conversation.
  const otherForm = keyOf(ann, bob).replace(/(\w{4})(\w{4})-/g, '$1-$2');
  // Ann isn't one of the two in the first key, the second names her twice, and the third has a
  // separator too many.
  const strangers = [keyOf(bob, eve), keyOf(ann, ann), `${bob.id}_${ann.id}_`];
  const keys = [...strangers, otherForm, ann.id, randomUUID()];
  for (const conversation_key of keys) {
    const { error } = await ann.client.from('ov_conversations').insert({ conversation_key });
    expect(error?.message).toMatch(/security policy|two people/);
  }
  const seen = (person: Person) => person.client.from('ov_conversations').select('id');
  expect((await seen(bob)).data).toEqual([{ id: conversationId }]);
  // Reading what isn't one's own gives an empty list, not an error.
  expect((await seen(eve)).data).toEqual([]);
  const members = await bob.client.from('ov_conversation_members').select('user_id');
  expect(members.data?.map((member) => member.user_id).sort()).toEqual([ann.id, bob.id].sort());
});

test('a message is stored once, sealed, as oneself, and for the other person alone', async () => {
  // The phone claims that the message has been read already. The stored row starts as sent all the
  // same, and its receiver is filled in although none was given.
  const { data: sent } = await write(ann, { status: 'read', read_at: new Date() });
  expect(sent).toMatchObject({ receiver_user_id: bob.id, status: 'sent', read_at: null });
  expect((await write(ann, { id: sent.id, encrypted_text: 'again' })).data).toBeNull();
  expect(await read(bob, sent.id)).toMatchObject({ encrypted_text: 'OV2.a.b' });
  expect(await read(eve, sent.id)).toBeNull();

  const refused = [
    await write(ann, { sender_user_id: bob.id }),
    await write(eve),
    await write(ann, { body: 'Hello' }),
    await write(ann, { metadata: { caption: 'Hello' } }),
    await write(ann, { metadata: { replyTo: { text: 'Hello' } } }),
    await write(ann, { encrypted_text: 'OV2.'.repeat(2_000_000) }),
  ];
  // In the order of the attempts above: 42501 is PostgreSQL's code for missing permission, 23514
  // for a failed check constraint, and PT413 has PostgREST answer with HTTP status 413. The last
  // text has 8,000,000 characters.
  const codes = ['42501', '42501', '23514', '23514', '23514', 'PT413'];
  expect(refused.map(({ error }) => error?.code)).toEqual(codes);
  // Neither the repeated send nor the refused ones may raise the count.
  expect(await unreadOf(bob)).toEqual([{ unread_count: 1 }]);
  // Phones would take the two for one.
  const taken = 'Another message has this id.';
  // The id of Ann's message, given as the local id of one by Bob. It is refused both when he
  // inserts a message and when he edits one later.
  const metadata = { local_id: sent.id };
  expect((await write(bob, { metadata })).error?.message).toBe(taken);
  const { data: own } = await write(bob);
  const edit = bob.client.from('ov_messages').update({ metadata }).eq('id', own.id);
  expect((await edit).error?.message).toBe(taken);
});

test('a message says that it was changed, whatever the phone of its author says', async () => {
  const { data: sent } = await write(ann);
  const change = (changes: object) =>
    ann.client.from('ov_messages').update(changes).eq('id', sent.id);
  // A reaction alone doesn't count as an edit.
  await change({ metadata: { reactions: { [ann.id]: '👍' } } }).throwOnError();
  expect((await read(bob, sent.id)).metadata.edited).toBeUndefined();
  await change({ encrypted_text: 'OV2.c.d', metadata: { edited: false } }).throwOnError();
  const { metadata } = await read(bob, sent.id);
  expect(metadata).toMatchObject({ edited: true, editedAt: expect.any(Number) });
  // A new sealed file does count as one. The time sent by the phone is ignored, as the stored one
  // must be later than that of the edit before.
  await change({ metadata: { sealed_file: 'OV2.e.f', editedAt: 1 } }).throwOnError();
  expect((await read(bob, sent.id)).metadata.editedAt).toBeGreaterThan(metadata.editedAt);
});

test('nobody types in another’s name, or invents when a call began', async () => {
  // A function, because each use needs a new query.
  const typing = () => ann.client.from('typing');
  const row = { conversation_id: keyOf(ann, bob), user_id: ann.id, activity_type: 'typing' };
  await typing().insert(row).throwOnError();
  // Inserting her own row is allowed, but she can't hand it over to Bob afterwards.
  const rename = typing().update({ user_id: bob.id }).eq('user_id', ann.id);
  expect((await rename).error?.code).toBe('42501');

  const id = randomUUID();
  const sides = { call_id: id, room_name: id, caller_user_id: ann.id, receiver_user_id: bob.id };
  // None of the three may survive: a new call starts as dialing, without a connection time and
  // with a creation time other than the one sent.
  const invented = { status: 'connected', created_at: '2020-01-01', connected_at: '2020-01-01' };
  const call = ann.client
    .from('ov_calls')
    .insert({ ...sides, ...invented })
    .select()
    .single();
  expect((await call).data).toMatchObject({
    ...{ status: 'dialing', connected_at: null, created_at: expect.not.stringContaining('2020') },
  });
});

test('whoever was blocked empties no old messages', async () => {
  const { data: sent } = await write(ann);
  const settings = (owner: Person, contact: Person, more: object) =>
    owner.client
      .from('ov_chat_settings')
      .upsert({ owner_uid: owner.id, contact_uid: contact.id, ...more })
      .throwOnError();
  await settings(bob, ann, { disappearing_messages: '24h' });
  // Puts the message years back, far beyond the 24 hours of the setting. Only the block then
  // differs between the two attempts to empty it.
  const earlier = { p_message_id: sent.id, p_time: '2020-01-01' };
  await ann.client.rpc('send_earlier', earlier).throwOnError();
  const empty = () =>
    bob.client
      .from('ov_messages')
      .update({ encrypted_text: null, metadata: { deleted: true, expired: true } })
      .eq('id', sent.id);
  await settings(ann, bob, { blocked: true });
  expect((await empty()).error?.code).toBe('42501');
  await settings(ann, bob, { blocked: false });
  expect((await empty()).error).toBeNull();
});

test('strangers and blocked people write nothing, but a repeated send finds its row', async () => {
  const { data: sent } = await write(ann);
  const settings = { owner_uid: bob.id, contact_uid: ann.id, blocked: true };
  await bob.client.from('ov_chat_settings').upsert(settings).throwOnError();
  // A new message is refused while the same client may repeat an old one, because the existing id
  // is skipped without a write. A phone that never got its first answer thus doesn't see a
  // failure.
  expect((await write(ann)).error?.code).toBe('42501');
  expect((await write(ann, { id: sent.id })).error).toBeNull();
  // Ann isn't shown the settings in which Bob has blocked her.
  expect((await ann.client.from('ov_chat_settings').select()).data).toEqual([]);
  const edit = ann.client.from('ov_messages').update({ encrypted_text: 'OV2.c.d' });
  expect((await edit.eq('id', sent.id)).error?.code).toBe('42501');
  const typing = { conversation_id: keyOf(ann, bob), user_id: ann.id, activity_type: 'typing' };
  expect((await ann.client.from('typing').upsert(typing)).error?.code).toBe('42501');

  // Nor does a stranger get into somebody's list before the two are connected.
  const spam = { conversation_key: keyOf(ann, eve), title: 'Buy this', last_message: 'Buy this' };
  // Eve may open the conversation, but her title and preview are emptied, and Ann gets no
  // membership yet.
  const opened = await eve.client.from('ov_conversations').insert(spam).select().single();
  expect(opened.data).toMatchObject({ title: '', last_message: '' });
  const memberships = async () =>
    (await ann.client.from('ov_conversation_members').select('id').eq('user_id', ann.id)).data;
  // The one membership is the chat with Bob. Connecting Ann and Eve adds the second, for the
  // conversation that was already open.
  expect(await memberships()).toHaveLength(1);
  await runDevAction('people/connect', ann.id, eve.id);
  expect(await memberships()).toHaveLength(2);
});

test('delivery and reading come from the receiver, and never go back', async () => {
  const written = [await write(ann), await write(ann), await write(ann)];
  const [first, second, third] = written.map(({ data }) => data);
  const mark = ({ client }: Person, status: string) =>
    client.rpc('orvanta_update_message_status', {
      p_message_id: first.id,
      p_requested_status: status,
      p_delivered_at: '2030-01-01T00:00:00.000Z',
      p_read_at: null,
    });
  // Ann wrote the message, so she can't report it as read.
  expect((await mark(ann, 'read')).error?.code).toBe('42501');
  await mark(bob, 'read');
  // Comes after the reading on purpose. The status stays at read, while the reported time of
  // delivery is still kept.
  await mark(bob, 'delivered');
  const { status, delivered_at } = await read(ann, first.id);
  expect([status, Date.parse(delivered_at)]).toEqual(['read', Date.parse('2030-01-01')]);
  expect(await unreadOf(bob)).toEqual([{ unread_count: 2 }]);

  // The reader is Bob in each call, so Ann's attempt below fails for naming somebody else. Without
  // a last message, everything in the conversation is marked.
  const markAll = ({ client }: Person, p_last_message_id = null) =>
    client.rpc('orvanta_mark_conversation_messages_read', {
      p_conversation_id: conversationId,
      p_reader_user_id: bob.id,
      p_read_at: new Date().toISOString(),
      p_last_message_id,
    });
  // The third arrived after Bob had looked.
  await markAll(bob, second.id);
  expect((await read(ann, third.id)).status).toBe('sent');
  expect(await unreadOf(bob)).toEqual([{ unread_count: 1 }]);
  expect((await markAll(ann)).error?.code).toBe('42501');
  expect((await markAll(bob)).error).toBeNull();
  expect(await unreadOf(bob)).toEqual([{ unread_count: 0 }]);
  const { data } = await ann.client.from('ov_messages').select('status');
  expect(data).toEqual(Array(3).fill({ status: 'read' }));
});

test('who terminates a relationship has nothing left to read in its hidden chat', async () => {
  await write(ann);
  await write(bob);
  const body = { counterpartUserId: bob.id };
  await askApi('/push/relationship/terminate', { token: ann.token, body });
  // Each had one unread message from the other. Only the count of Ann, who ended the relationship,
  // is cleared.
  expect(await unreadOf(ann)).toEqual([{ unread_count: 0 }]);
  expect(await unreadOf(bob)).toEqual([{ unread_count: 1 }]);
});

test('others react and star, while content belongs to its author', async () => {
  // Entries in Eve's name, which Ann tries to store both with the new message and by a later
  // change.
  const forged = { reactions: { [eve.id]: '😢' }, starredBy: [eve.id] };
  const { data: sent } = await write(ann, { metadata: { mood: 'fine', ...forged } });
  const patch = ({ client }: Person, change: object) =>
    client.from('ov_messages').update(change).eq('id', sent.id);
  await patch(ann, { metadata: forged });
  // Both phones save the copy that they read before.
  await patch(bob, { metadata: { reactions: { [bob.id]: '👍', [ann.id]: '😢' }, mood: 'bad' } });
  // Ann's copy lacks Bob's reaction, and his held a wrong one for her. The result below has the
  // reaction each chose for themselves, so a patch must be merged by person and not replace the
  // whole.
  await patch(ann, { metadata: { reactions: { [ann.id]: '😂' }, starredBy: [ann.id] } });
  await patch(bob, { metadata: { starredBy: [bob.id, eve.id] }, media_saved_at: new Date() });
  // The list of stars is compared as a whole, so a star in Eve's name would fail here. The mood is
  // still that of the author, as Bob's change to it doesn't count.
  expect(await read(ann, sent.id)).toMatchObject({
    media_saved_at: expect.any(String),
    metadata: {
      mood: 'fine',
      key_version: 1,
      reactions: { [ann.id]: '😂', [bob.id]: '👍' },
      starredBy: [ann.id, bob.id],
    },
  });

  expect((await patch(bob, { encrypted_text: 'changed' })).error?.code).toBe('42501');
  // Even the author can't set the status through a plain update.
  expect((await patch(ann, { status: 'read' })).error?.code).toBe('42501');
  await patch(ann, { encrypted_text: null, metadata: { deleted: true } });
  // Deleting is final: this attempt to bring the text back leaves the message empty and deleted.
  await patch(ann, { encrypted_text: 'OV2.a.b', metadata: { deleted: false } });
  expect(await read(bob, sent.id)).toMatchObject({
    encrypted_text: null,
    metadata: { deleted: true },
  });
});

test('the receiver empties old messages where they disappear', async () => {
  const [old, fresh] = [await write(ann), await write(ann)];
  // 25 hours ago, one hour past the 24 that are set below.
  const yesterday = new Date(Date.now() - 25 * 3_600_000);
  await ann.client.rpc('send_earlier', { p_message_id: old.data.id, p_time: yesterday });
  const expire = (message: typeof old) =>
    bob.client
      .from('ov_messages')
      .update({ encrypted_text: null, metadata: { expired: true, deleted: true, text: '', a: 1 } })
      .eq('id', message.data.id);
  // Age alone isn't enough: before anyone has chosen that messages disappear, the same request is
  // refused.
  expect((await expire(old)).error?.code).toBe('42501');

  const settings = { owner_uid: ann.id, contact_uid: bob.id, disappearing_messages: '24h' };
  await ann.client.from('ov_chat_settings').upsert(settings).throwOnError();
  // Ann's choice is copied into the conversation under her id, where Bob can see it although the
  // settings are hers.
  const { data } = await bob.client.from('ov_conversations').select('metadata').single();
  expect(data?.metadata.disappearingMessages).toEqual({ [ann.id]: '24h' });
  expect((await expire(old)).error).toBeNull();
  // The setting is now in force, but this message is younger than 24 hours.
  expect((await expire(fresh)).error?.code).toBe('42501');
  // The message is marked as expired, while the extra field that Bob's phone sent along is
  // dropped.
  const { encrypted_text, metadata } = await read(ann, old.data.id);
  expect([encrypted_text, metadata.expired, metadata.a]).toEqual([null, true, undefined]);
});

test('nobody empties the chat of a person who has blocked him, or moves it up', async () => {
  const sent = await write(bob);
  const timeOfChat = async () =>
    (await ann.client.from('ov_conversations').select('last_message_at').single()).data;
  const before = await timeOfChat();
  const body = { counterpartUserId: bob.id, durationMinutes: 5 };
  await askApi('/push/relationship/block', { token: ann.token, body });
  const settings = { owner_uid: bob.id, contact_uid: ann.id, disappearing_messages: '24h' };
  const { error } = await bob.client.from('ov_chat_settings').upsert(settings);
  expect(error?.message).toBe('Messages can disappear only while the two are in contact.');
  // The outcome isn't checked here but through Ann's copy below, which must still have its text.
  await bob.client
    .from('ov_messages')
    .update({ encrypted_text: null, metadata: { deleted: true } })
    .eq('id', sent.data.id);
  expect(await read(ann, sent.data.id)).toMatchObject({ encrypted_text: 'OV2.a.b' });
  const moved = { last_message_at: new Date() };
  // Must not fail, yet has no effect: the time that Ann sees stays the same.
  await bob.client.from('ov_conversations').update(moved).eq('id', conversationId).throwOnError();
  expect(await timeOfChat()).toEqual(before);
});

test('texts that others load have an end', async () => {
  const endless = 'x'.repeat(30_000);
  const own = { user_id: ann.id };
  // Taken off its client, the method would lose the "this" it works with, so it is bound again.
  const from = ann.client.from.bind(ann.client);
  const answers = await Promise.all([
    from('ov_presence').upsert({ ...own, status: endless }),
    from('typing').upsert({ ...own, conversation_id: keyOf(ann, bob), activity_type: endless }),
    from('ov_chat_settings').upsert({ owner_uid: ann.id, contact_uid: bob.id, theme: endless }),
    from('ov_users')
      .update({ metadata: { mood: endless } })
      .eq('id', ann.id),
    write(ann, { message_type: endless }),
  ]);
  // Each of the five texts of 30,000 characters must fail at a check constraint, also those in
  // rows that the person owns.
  expect(answers.map(({ error }) => error?.code)).toEqual(Array(5).fill('23514'));
});

test('phones move a conversation up, and change nothing that the other one shows', async () => {
  // A time far in the future, which would otherwise keep this message at the end of the chat. The
  // stored time has to be near the present.
  await write(bob, { sent_at: '2999-01-01' });
  const update = (change: object) =>
    ann.client.from('ov_conversations').update(change).eq('id', conversationId).select().single();
  const forged = { title: 'The bank', last_message: 'Call me', last_sender_user_id: ann.id };
  // Tries one time far ahead and then one far back. After both, the conversation must carry a time
  // within 70 seconds of now.
  await update({ ...forged, last_message_at: '2999-01-01', metadata: { authority: 1 } });
  const moved = await update({ last_message_at: '2001-01-01' });
  // The preview is a neutral text with the real sender, so the forged title, message and metadata
  // have left no trace.
  expect(moved.data).toMatchObject({
    title: '',
    last_message: 'New message',
    last_sender_user_id: bob.id,
    metadata: {},
  });
  const { data: messages } = await ann.client.from('ov_messages').select('sent_at');
  for (const time of [moved.data?.last_message_at, messages?.[0]?.sent_at]) {
    expect(Math.abs(Date.parse(time) - Date.now())).toBeLessThan(70_000);
  }
  expect((await update({ type: 'group' })).error?.code).toBe('42501');
  // Nor can people set their own unread count directly.
  const members = ann.client.from('ov_conversation_members').update({ unread_count: 5 });
  expect((await members.eq('user_id', ann.id)).error?.code).toBe('42501');
});

test('both people see who is typing, and nobody types for the other', async () => {
  const type = ({ client }: Person, user: Person) =>
    client
      .from('typing')
      .upsert({ conversation_id: keyOf(ann, bob), user_id: user.id, activity_type: 'typing' });
  expect((await type(ann, ann)).error).toBeNull();
  // Typing again meets the existing row, so the upsert has to be allowed to update it as well as
  // insert it.
  expect((await type(ann, ann)).error).toBeNull();
  expect((await type(ann, bob)).error?.code).toBe('42501');
  expect((await type(eve, eve)).error?.code).toBe('42501');
  expect((await bob.client.from('typing').select('user_id')).data).toEqual([{ user_id: ann.id }]);
  // Nor may anyone move their own row to someone else's conversation.
  const moved = { conversation_id: keyOf(bob, eve) };
  const { error } = await ann.client.from('typing').update(moved).eq('user_id', ann.id);
  expect(error?.code).toBe('42501');
  expect((await eve.client.from('typing').select()).data).toEqual([]);
});

test('shared files open for everyone, and change only through who stored them', async () => {
  const folder = `chat/${keyOf(ann, bob)}/image`;
  const path = `${folder}/5.jpg`;
  for (const bucket of ['chat-media', 'avatars']) {
    // With upsert set, Ann may replace her own file, while Bob gets a conflict for the same path.
    // The client made without a sign-up can't upload at all.
    const upload = ({ client }: Pick<Person, 'client'>, upsert: boolean) =>
      client.storage.from(bucket).upload(path, 'picture', { upsert });
    expect((await upload(ann, true)).error).toBeNull();
    expect((await upload(ann, true)).error).toBeNull();
    expect((await upload(bob, true)).error).toMatchObject({ statusCode: '409' });
    expect((await upload({ client: createHostedClient() }, false)).error).not.toBeNull();
    const files = bob.client.storage.from(bucket);
    // Bob can neither list nor remove the file. Removing reports no error, only an empty list of
    // removed files, so the download below proves that the file is still there.
    expect((await files.list(folder)).data).toEqual([]);
    expect((await files.remove([path])).data).toEqual([]);
    const { publicUrl } = files.getPublicUrl(path).data;
    expect(await (await fetch(publicUrl)).text()).toBe('picture');
  }
});

test('only who may write in a chat adds files to it', async () => {
  const upload = async ({ client }: Person, path: string) =>
    (await client.storage.from('chat-media').upload(path, 'file')).error;
  // The time in the name keeps a later run from meeting the file of an earlier one.
  const name = `rich-inline/${Date.now()}.ovm`;
  expect(await upload(bob, `chat/${keyOf(ann, bob)}/${name}`)).toBeNull();
  // Eve is refused in a chat of others, in one that names her but where she isn't connected to
  // Bob, and under names that are no chat. The last path, added in the loop, lies outside the chat
  // folder altogether.
  const elsewhere = [keyOf(ann, bob), keyOf(bob, eve), 'any', ''].map(
    (chat) => `chat/${chat}/${name}`,
  );
  for (const path of [...elsewhere, name]) {
    expect(await upload(eve, path)).toMatchObject({ statusCode: '403' });
  }
});
