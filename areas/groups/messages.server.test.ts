/*
 * Follows group messages from sending to taking back: storing them once, receipts and unread
 * counts, who may read what, reactions, typing and the updates that other phones hear of. Before
 * each test new phones are opened and `group` is set to a new group, which the helpers below read
 * when they are called. The texts are never opened here, so a fixed string in sealed form is
 * enough. A change of members puts the key out of use, which is why some tests publish a new
 * version before they send again.
 */
import { randomUUID } from 'node:crypto';

import {
  foundGroup,
  invite,
  join,
  openPhone,
  type Phone,
  publishKey,
  refusal,
} from '@/backend/testing/groupPhones';
import { createHostedClient } from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';

let ann: Phone;
let bob: Phone;
let eve: Phone;
let group: string;

beforeEach(async () => {
  [ann, bob, eve] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Eve')]);
  group = await foundGroup(ann, bob, eve);
});

/**
 * Counts on through all tests, so that no message gets an earlier one's id by accident.
 */
let lastId = 0;
/**
 * Fields in `more` replace those above them, so a test can choose its own id, text or even another
 * conversation.
 */
const send = ({ groups }: Phone, more: object = {}) =>
  groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: `text-${lastId++}`,
    encryptedText: 'OV2.a.b',
    ...more,
  });

/**
 * The next version has to be one above the latest, also while no version is active.
 */
async function newKey(): Promise<number> {
  const version = (await ann.groups.getLatestGroupCryptoKeyVersion(group)) + 1;
  await publishKey(ann, group, version);
  return version;
}

const idsOf = async ({ groups }: Phone) =>
  (await groups.listGroupMessages(group)).map(({ id }) => id);

const unreadOf = async ({ id, client }: Phone) => {
  const mine = { user_id: id, conversation_id: group };
  const { data } = await client.from('ov_conversation_members').select().match(mine).single();
  return data?.unread_count;
};

test('a message is stored once for the members, sealed with a key of the group', async () => {
  // Both calls use the same client id and run at once, as when a phone sends again without having
  // seen the answer. One row results. Its reply refers to "system:1", which is kept as an external
  // id, while a reply to a stored message fills `reply_to_message_id`.
  const sendFirst = () => send(ann, { clientMessageId: 'video-1', replyToMessageId: 'system:1' });
  const [first, repeated] = await Promise.all([sendFirst(), sendFirst()]);
  expect(first).toMatchObject({
    sender_user_id: ann.id,
    metadata: { key_version: 1 },
    reply_to_external_id: 'system:1',
  });
  expect(repeated.id).toBe(first.id);
  const answer = await send(bob, { replyToMessageId: first.id });
  expect(answer.reply_to_message_id).toBe(first.id);
  // Deleting it would delete the other on all phones.
  for (const clientMessageId of ['video-1', first.id]) {
    // The first message goes by two ids, the one from Ann's phone and the one of its row. Eve may
    // use neither for a message of her own.
    const copy = send(eve, { clientMessageId });
    await expect(copy).rejects.toMatchObject(refusal('Another message has this id'));
  }
  expect(await idsOf(eve)).toEqual([answer.id, first.id]);
  // The time is an exclusive upper limit: Bob's answer itself is left out and only Ann's message
  // remains.
  expect(await eve.groups.listGroupMessages(group, 10, answer.sent_at)).toHaveLength(1);

  const encrypted = refusal('has to be encrypted with a key of the group');
  // The group has only version 1, so 7 names no key of it. An empty text is refused in the same
  // way.
  await expect(send(ann, { keyVersion: 7 })).rejects.toMatchObject(encrypted);
  await expect(send(ann, { encryptedText: '' })).rejects.toMatchObject(encrypted);
  const clear = send(ann, { metadata: { text: 'Hello' } });
  await expect(clear).rejects.toMatchObject(refusal('no clear text'));
  // Goes past the procedures and writes to the table itself. 42501 is PostgreSQL's code for
  // insufficient privilege.
  const row = { conversation_id: group, sender_user_id: ann.id, group_id: group };
  expect((await ann.client.from('ov_messages').insert(row)).error?.code).toBe('42501');
});

test('receipts of all members make the status, and reading brings the count down', async () => {
  // The second call starts only after the first has finished, so the order of the two messages is
  // certain.
  const [first, second] = [await send(ann), await send(ann)];
  // Ann's own messages don't count as unread for her.
  expect([await unreadOf(ann), await unreadOf(bob)]).toEqual([0, 2]);
  const statusOf = async (id: string) =>
    (await ann.groups.listGroupReceiptSummary(group)).find((row) => row.message_id === id)
      ?.aggregate_status;

  await bob.groups.markGroupConversationRead(group, first.id);
  // The member who is furthest behind sets the status. Bob has read the first message, but it
  // hasn't reached Eve, so it is still "sent". Her delivery makes it "delivered", and her reading
  // makes it "read".
  expect([await unreadOf(bob), await statusOf(first.id)]).toEqual([1, 'sent']);
  await eve.groups.markGroupMessageDelivered(first.id);
  expect(await statusOf(first.id)).toBe('delivered');
  // Without a last message, everything counts as read. The call also claims a time in 2001, as a
  // phone with a wrong clock would, and that time must not show up in the receipt.
  const reading = { p_session_token: eve.token, p_conversation_id: group, p_last_message_id: null };
  const wrongClock = { ...reading, p_read_at: '2001-01-01T00:00:00Z' };
  await eve.client.rpc('ov_group_mark_conversation_read', wrongClock).throwOnError();
  expect([await statusOf(first.id), await statusOf(second.id)]).toEqual(['read', 'sent']);
  expect(await ann.groups.getGroupMessageInfo(second.id)).toMatchObject([
    { recipient_display_name: 'Eve', read_at: expect.not.stringContaining('2001') },
    { recipient_display_name: 'Bob', read_at: null },
  ]);
  // Bob didn't write this message, so he gets an empty list instead of the others' receipts.
  expect(await bob.groups.getGroupMessageInfo(second.id)).toEqual([]);

  // People who left don't count.
  await bob.groups.leaveGroup(group);
  // Bob never read the second message. Now that he is out, Eve's reading alone makes it "read",
  // and his own count falls to 0.
  expect([await unreadOf(bob), await statusOf(second.id)]).toEqual([0, 'read']);
});

test('newcomers read from their first day, and those who leave read no more', async () => {
  const first = await send(ann);
  const dan = await openPhone('Dan');
  await invite(ann, dan, group);
  await join(dan, group);
  // The key that others had before Dan is out of use.
  await expect(send(ann)).rejects.toMatchObject({ code: '55000' });
  // Dan's phone is among the recipients of this version, so sending works again.
  await publishKey(ann, group, 2);
  const second = await send(ann, { keyVersion: 2 });
  expect(await idsOf(dan)).toEqual([second.id]);
  await eve.groups.leaveGroup(group);
  await expect(idsOf(eve)).rejects.toMatchObject(refusal('Active group membership is required'));
  await expect(send(eve)).rejects.toMatchObject(refusal('Active group membership is required'));

  const rows = async (client: Phone['client']) =>
    (await client.from('ov_messages').select('id').eq('group_id', group)).data?.length;
  // Reading the table directly has the same limits: Ann sees both messages, Dan the one since he
  // joined, Eve none after leaving, and a client that belongs to no phone none either.
  const seen = [ann, dan, eve].map(({ client }) => rows(client));
  expect(await Promise.all([...seen, rows(createHostedClient())])).toEqual([2, 1, 0, 0]);
  expect(first.id).not.toBe(second.id);
});

test('members react, and only the author takes a message back, also one whose answer got lost', async () => {
  // The author's phone knows this id even if the answer with the row's id never arrives, so taking
  // back has to work with either.
  const clientMessageId = randomUUID();
  const { id } = await send(ann, { clientMessageId, metadata: { mediaUrl: 'https://a/b' } });
  const reaction = { metadata: { reactions: { [bob.id]: '👍' } } };
  await bob.client.from('ov_messages').update(reaction).eq('id', id).throwOnError();
  for (const known of [id, clientMessageId]) {
    await expect(bob.groups.unsendGroupMessage(known)).rejects.toMatchObject({ code: '42501' });
  }
  await ann.groups.unsendGroupMessage(clientMessageId);
  // The text and the media address are gone, but Bob's reaction stays.
  expect((await eve.groups.listGroupMessages(group))[0]).toMatchObject({
    encrypted_text: null,
    metadata: { deleted: true, mediaUrl: null, reactions: { [bob.id]: '👍' } },
  });
});

test('nobody hides another’s message, or deletes saved copies, by using its id again', async () => {
  // The same three people are in a second group, where Ann's message id is still free.
  const other = await foundGroup(eve, ann, bob);
  const text = { clientMessageId: `of ${ann.id}`, encryptedText: 'OV2.a.b' } as const;
  await ann.groups.sendGroupMessage({ conversationId: group, ...text });
  // Bob's saved copy is stored under the conversation and the id from Ann's phone, so another
  // message with the same id could be confused with it.
  const saved = { owner_uid: bob.id, conversation_id: group, message_id: text.clientMessageId };
  await bob.client
    .from('saved_messages')
    .insert({ ...saved, saved_at: 1 })
    .throwOnError();

  const taken = refusal('Another message has this id.');
  await expect(send(eve, text)).rejects.toMatchObject(taken);
  // A new client id doesn't help Eve: the `local_id` in the metadata is compared as well.
  const hidden = { clientMessageId: 'new', metadata: { local_id: text.clientMessageId } };
  await expect(send(eve, hidden)).rejects.toMatchObject(taken);
  // In the other group the id is allowed. Taking that message back must leave Bob's copy from the
  // first group alone.
  const { id } = await send(eve, { ...text, conversationId: other });
  await eve.groups.unsendGroupMessage(id);
  expect((await bob.client.from('saved_messages').select('message_id')).data).toHaveLength(1);
});

test('all phones that may have a message learn that it was taken back', async () => {
  const { id } = await send(ann, { clientMessageId: 'note' });
  await eve.groups.leaveGroup(group);
  // Eve's leaving has put version 1 out of use, so this message needs a new key.
  const later = await send(ann, { keyVersion: await newKey() });
  // Dan has the first message from Bob, under the id that Ann's phone gave it.
  const dan = await openPhone('Dan');
  await invite(ann, dan, group);
  await join(dan, group);
  for (const taken of [id, later.id]) await ann.groups.unsendGroupMessage(taken);
  const learn = async ({ client, token }: Phone): Promise<string[]> => {
    const given = { p_session_token: token, p_since: null };
    const { data } = await client.rpc('ov_list_changed_messages', given).throwOnError();
    return data.deleted[group];
  };
  // Dan joined after both messages but may hold copies, so he is told of both, and of the first
  // one also under its client id.
  expect(await learn(dan)).toEqual(expect.arrayContaining([id, 'note', later.id]));
  // Eve left before the later message was sent, so its id isn't disclosed to her. Both lists are
  // sorted because their order isn't fixed.
  expect((await learn(eve)).sort()).toEqual([id, 'note'].sort());
});

test('typing shows to the others, and mentions find active members', async () => {
  await bob.groups.setGroupTyping(group, Date.now());
  expect(await ann.groups.listGroupTyping(group)).toMatchObject([{ display_name: 'Bob' }]);
  // Bob isn't shown his own typing.
  expect(await bob.groups.listGroupTyping(group)).toEqual([]);
  // A time of 0 ends the typing at once.
  await bob.groups.setGroupTyping(group, 0);
  expect(await ann.groups.listGroupTyping(group)).toEqual([]);

  await eve.groups.leaveGroup(group);
  expect(await ann.groups.resolveGroupMentions(group, ['@everyone', '@bob', '@Eve'])).toEqual([
    { token: '@everyone', mention_kind: 'everyone', user_id: null },
    { token: '@bob', mention_kind: 'member', user_id: bob.id },
  ]);
  await ann.groups.authorizeGroupAttachment(group);
  await expect(eve.groups.authorizeGroupAttachment(group)).rejects.toMatchObject(
    refusal('Active group membership is required'),
  );
});

test('the lists of all phones hear of a message, its deletion and a new title', async () => {
  // Ann's other phone hears of what she does herself.
  let heard = 0;
  // Listens to the single row that stands for Ann's membership, so all three acts have to touch
  // that row to be heard.
  const table = {
    schema: 'public',
    table: 'ov_conversation_members',
    filter: `user_id=eq.${ann.id}`,
  };
  const channel = ann.client
    .channel('memberships')
    .on('postgres_changes', { event: 'UPDATE', ...table }, () => {
      heard += 1;
    });
  // Waits for the channel's system message before anything is done; a change made earlier could go
  // unheard.
  await new Promise<void>((resolve) => {
    channel.on('system', {}, () => resolve()).subscribe();
  });
  const hear = async (act: () => Promise<unknown>) => {
    // Taken before the act, because the update may arrive before the act's own answer does.
    const before = heard;
    await act();
    await untilSo(() => heard > before);
  };
  let id = '';
  await hear(async () => {
    ({ id } = await send(ann));
  });
  await hear(() => ann.groups.unsendGroupMessage(id));
  await hear(() => ann.groups.updateGroupName(group, 'Chorus'));
  // Timers that disconnecting starts meanwhile are fake and never fire, so they can't keep running
  // after the test.
  jest.useFakeTimers();
  void ann.client.realtime.disconnect();
  jest.useRealTimers();
});
