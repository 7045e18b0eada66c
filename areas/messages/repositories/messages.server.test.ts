/*
 * Exercises the repositories from the phones of two connected people, Ann and Bob, against a test
 * backend. Before each test both sign up, are connected and get a phone with a registered key, and
 * the key of their direct chat is computed. The tests then act on one phone and look from the
 * other, covering encryption, repeated sends, paging, receipts, expiry, typing states and the
 * conversation list. Several also assert what the database must refuse. Tests that move the clock
 * rely on the mocked server clock following Date.now.
 */
import { fetchKey, openPhoneWith, publishKey } from '@/backend/testing/groupPhones';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

// A test that moves the clock means everybody's.
jest.mock('@/server/clock', () => ({ serverNow: () => Date.now(), noteServerTime() {} }));

/**
 * Passed on uncalled, so the modules load when openPhoneWith calls it and not when the tests are
 * loaded.
 */
const loadRepositories = () => ({
  messages: require('./messagesRepository') as typeof import('./messagesRepository'),
  typing: require('./typingRepository') as typeof import('./typingRepository'),
  conversations: require('./conversationsRepository') as typeof import('./conversationsRepository'),
});

/** A new phone with a registered device key. */
async function openPhone(person: Person) {
  const phone = await openPhoneWith(person, loadRepositories);
  await phone.register();
  return phone;
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

let ann: Person;
let bob: Person;
let annsPhone: Phone;
let bobsPhone: Phone;
let chat: string;

beforeEach(async () => {
  // Both people must exist before they can be connected, and the phones open after that. The
  // sorted ids form the canonical key of the chat.
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
  await runDevAction('people/connect', ann.id, bob.id);
  [annsPhone, bobsPhone] = await Promise.all([openPhone(ann), openPhone(bob)]);
  chat = [ann.id, bob.id].sort().join('_');
});

// Runs after failed tests too, so a moved clock can't leak into the next one.
afterEach(() => jest.useRealTimers());

/**
 * The receiver follows from the phone, so a change of the sender leaves it as it is.
 */
const newMessage = (phone: Phone, change: object = {}) => ({
  conversation_id: chat,
  localId: crypto.randomUUID(),
  senderOvUserId: phone.id,
  receiverOvUserId: phone.id === ann.id ? bob.id : ann.id,
  encryptedText: 'OV2.a.b',
  ...change,
});

test('three devices read what the server cannot', async () => {
  // The random part makes the text unique, so a search of the tables can only find what this test
  // stored.
  const secret = `Meet me at nine ${crypto.randomUUID()}`;
  const id = await annsPhone.messages.resolveMessageConversationId(chat, ann.id);
  const key = await publishKey(annsPhone, id, 2);
  // Only phones that have fetched the key may share it.
  await fetchKey(annsPhone, id, 2);

  const { encrypt } = annsPhone.crypto.textCipherOf(false, 2);
  // The secret is put into plain fields, the reply and the metadata as well, to show that the
  // repository drops it there and keeps only the encrypted text.
  const sent = await annsPhone.messages.insertMessage(
    newMessage(annsPhone, {
      text: secret,
      plain_text: secret,
      caption: secret,
      encryptedText: encrypt(secret, key),
      encryptionKeyVersion: 2,
      replyTo: { id: 'an older one', text: secret, senderName: secret },
      metadata: { plainText: secret },
    }),
  );
  await annsPhone.conversations.upsertConversation({
    id: chat,
    participants: [ann.id, bob.id],
    last_message: secret,
    last_ts: sent?.ts,
  });
  // This phone registers after the key was published, so it has no copy until Ann publishes the
  // same key again.
  const bobsNewPhone = await openPhone(bob);
  expect(await fetchKey(bobsNewPhone, id, 2)).toBeNull();
  await publishKey(annsPhone, id, 2, key);

  // Each phone decrypts with the key it fetched itself. A missing key becomes an empty string,
  // which makes the comparison fail instead of the types.
  for (const phone of [annsPhone, bobsPhone, bobsNewPhone]) {
    const [message] = await phone.messages.listMessages(chat);
    const { decrypt } = phone.crypto.textCipherOf(false, Number(message?.metadata?.key_version));
    const ownKey = (await fetchKey(phone, id, 2)) ?? '';
    expect(decrypt(message?.encryptedText ?? '', ownKey)).toBe(secret);
  }

  // Edits take another path to the table than new messages, so they are checked for plain text
  // separately.
  const edited = `At ten ${crypto.randomUUID()}`;
  await annsPhone.messages.updateMessagePatch(sent?.id ?? '', {
    text: edited,
    plainText: edited,
    richText: edited,
    encryptedText: encrypt(edited, key),
    edited: true,
  });
  const tablesWith = async (wanted: string) =>
    (await ann.client.rpc('tables_with', { p_text: wanted })).data;
  // Finding the message's id proves that the search reaches the messages table; without that, the
  // empty results below would prove nothing.
  expect(await tablesWith(sent?.id ?? '')).toContain('ov_messages');
  expect([await tablesWith(secret), await tablesWith(edited)]).toEqual([[], []]);
});

test('a message that is sent again is stored once, as it was first', async () => {
  const { messages } = annsPhone;
  const message = newMessage(annsPhone);
  const first = await messages.insertMessage(message);
  // The changed text shows that the stored row wins: the insert ignores the duplicate id, and the
  // former message is read back.
  const again = await messages.insertMessage({ ...message, encryptedText: 'OV2.c.d' });
  expect(again).toEqual(first);
  expect(first).toMatchObject({ id: message.localId, conversation_key: chat, status: 'sent' });
  expect(await bobsPhone.messages.listMessages(chat)).toHaveLength(1);

  // Bob's phone names Ann as the sender. 42501 is the PostgreSQL code for insufficient privilege.
  const forged = newMessage(bobsPhone, { senderOvUserId: ann.id });
  await expect(bobsPhone.messages.insertMessage(forged)).rejects.toMatchObject({ code: '42501' });
});

test('both phones open a new chat at once, under whichever reference, and find one', async () => {
  const reversed = chat.split('_').reverse().join('_');
  const open = (phone: Phone, reference: string) =>
    phone.messages.resolveMessageConversationId(reference, phone.id);
  const ids = await Promise.all([
    open(annsPhone, chat),
    open(annsPhone, reversed),
    open(bobsPhone, chat),
  ]);
  // The row id is itself a valid reference. All four answers must be equal for the set to have
  // size 1.
  expect(new Set([...ids, await open(bobsPhone, ids[0])]).size).toBe(1);
  // An unused UUID, a pair of the same person and plain text must be refused instead of opening a
  // chat.
  for (const unknown of [crypto.randomUUID(), `${ann.id}_${ann.id}`, 'somebody']) {
    await expect(open(annsPhone, unknown)).rejects.toThrow('could not be found');
  }
});

test('pages go back in time, and what was read stays read', async () => {
  // Three, two and one seconds ago, so the array runs from oldest to newest like the pages.
  const times = [3, 2, 1].map((seconds) => Date.now() - seconds * 1000);
  for (const sent_at of times) {
    await annsPhone.messages.insertMessage(newMessage(annsPhone, { sent_at }));
  }
  const { listMessages, listMessagesBefore } = annsPhone.messages;
  const timesOf = (page: { ts?: number }[]) => page.map(({ ts }) => ts);
  // A page of two holds the newest two, times[1] and times[2]. Going back from times[2], which is
  // itself excluded, a page of one holds times[1] and not the oldest.
  expect(timesOf(await listMessages(chat, 2))).toEqual(times.slice(1));
  expect(timesOf(await listMessagesBefore(chat, times[2] ?? 0, 1))).toEqual([times[1]]);

  const unread = () => bobsPhone.conversations.countUserUnreadMessages(bob.id);
  expect(await unread()).toBe(3);
  const archive = (archived: boolean) =>
    bobsPhone.conversations.upsertChatSettings({
      owner_uid: bob.id,
      contact_uid: ann.id,
      archived,
    });
  // Archiving hides the three unread messages from the total but doesn't reset them: they count
  // again afterwards.
  await archive(true);
  expect(await unread()).toBe(0);
  await archive(false);
  expect(await unread()).toBe(3);
  // The second of the newest two, hence the last message in the chat.
  const [, { id }] = (await listMessages(chat, 2)) as [unknown, { id: string }];
  await bobsPhone.messages.updateMessageStatus(id, 'read', { read_at: Date.now() });
  await bobsPhone.messages.markConversationMessagesDelivered(chat, bob.id);
  // A late delivery receipt must not turn a read message back. The two older ones become delivered
  // through the call before, which selects only those still marked as sent.
  await bobsPhone.messages.updateMessageStatus(id, 'delivered', { delivered_at: Date.now() });
  const statuses = async () => (await listMessages(chat)).map(({ status }) => status);
  expect(await statuses()).toEqual(['delivered', 'delivered', 'read']);
  await bobsPhone.messages.markConversationMessagesRead(chat, bob.id);
  expect([await unread(), await statuses()]).toEqual([0, ['read', 'read', 'read']]);
});

test('messages from the future or the past count from their arrival', async () => {
  const hour = 3_600_000;
  // Nine hours ahead and nine behind are both far outside the hour that is tolerated below.
  for (const error of [9 * hour, -9 * hour]) {
    await annsPhone.messages.insertMessage(newMessage(annsPhone, { sent_at: Date.now() + error }));
  }
  // A missing time becomes 0, which is far from now and fails the check.
  for (const { ts = 0 } of await annsPhone.messages.listMessages(chat)) {
    expect(Math.abs(ts - Date.now())).toBeLessThan(hour);
  }
});

test('reactions of both people stay, and old messages are emptied once', async () => {
  const { messages } = annsPhone;
  const old = await messages.insertMessage(newMessage(annsPhone));
  await messages.insertMessage(newMessage(annsPhone));
  // 50 hours ago lies well before the 24-hour cutoff used below, while the second message stays
  // recent.
  const p_time = new Date(Date.now() - 50 * 3_600_000);
  await ann.client.rpc('send_earlier', { p_message_id: old?.id, p_time }).throwOnError();
  const [first, last] = (await messages.listMessages(chat)) as [{ id: string }, { id: string }];
  // Both people patch the same message at the same moment; neither reaction may overwrite the
  // other.
  await Promise.all([
    messages.updateMessagePatch(last.id, { reactions: { [ann.id]: '🔥' } }),
    bobsPhone.messages.updateMessagePatch(last.id, { reactions: { [bob.id]: '👍' } }),
  ]);
  // Zero is a valid time, the start of 1970. Only a value that gives no date is refused.
  await messages.markMessageMediaSaved(last.id, 0);
  await expect(messages.markMessageMediaSaved(last.id, 'soon')).rejects.toThrow(
    'Invalid media saved timestamp',
  );
  await bobsPhone.conversations.upsertChatSettings({
    owner_uid: bob.id,
    contact_uid: ann.id,
    disappearing_messages: '24h',
  });
  const cutoff = Date.now() - 24 * 3_600_000;
  await bobsPhone.messages.markExpiredMessages(chat, cutoff, 1);
  const expired = await messages.listMessages(chat);
  expect(expired).toMatchObject([
    { id: first.id, expired: true, deleted: true, encryptedText: null },
    { id: last.id, reactions: { [ann.id]: '🔥', [bob.id]: '👍' }, encryptedText: 'OV2.a.b' },
  ]);
  // Messages already marked as expired are skipped, so the second run leaves even the time of
  // expiry unchanged.
  await bobsPhone.messages.markExpiredMessages(chat, cutoff, 1);
  expect(await messages.listMessages(chat)).toEqual(expired);
});

test('both sides see what somebody does until it is over', async () => {
  const start = Date.now();
  // Sets the clock relative to the start. nextTick and setImmediate stay real because Node's input
  // and output need them while requests are under way.
  const at = (milliseconds: number) =>
    jest.useFakeTimers({ now: start + milliseconds, doNotFake: ['nextTick', 'setImmediate'] });
  const set = (state: Parameters<Phone['typing']['setTypingState']>[2]) =>
    annsPhone.typing.setTypingState(chat, ann.id, state);
  const seen = async () =>
    (await bobsPhone.typing.listTypingStates(chat)).map(({ user_id, is_typing, value }) => [
      user_id,
      is_typing,
      value,
    ]);

  // Typing lasts six seconds: it still shows after 5999 ms and is gone at 6000. The value seen is
  // the time of reading, not the time that was set.
  at(0);
  await set(start);
  at(5999);
  expect(await seen()).toEqual([[ann.id, true, start + 5999]]);
  at(6000);
  expect(await seen()).toEqual([]);

  // Set at 6000 ms and still seen at 20,999, so a recording outlasts typing by far. It is reported
  // with is_typing false.
  await set({ type: 'recording' });
  at(20_999);
  expect(await seen()).toEqual([[ann.id, false, { type: 'recording', at: start + 20_999 }]]);

  // Each of these values, an unknown type included, must end the state. Setting true and seeing it
  // first proves that the idle value cleared it, since the clock stands still.
  for (const idle of [0, -1, false, null, {}, { type: 'dancing' }]) {
    await set(true);
    expect(await seen()).toHaveLength(1);
    await set(idle);
    expect(await seen()).toEqual([]);
  }
  expect(await bobsPhone.typing.listTypingStates('')).toEqual([]);
  // Bob may not set a state in Ann's name; the row-level security of the database refuses it.
  await expect(bobsPhone.typing.setTypingState(chat, ann.id, true)).rejects.toMatchObject({
    message: expect.stringContaining('row-level security'),
  });
});

test('the list of conversations knows names, counts and what was muted', async () => {
  const { conversations, messages, groups } = annsPhone;
  // Bob appears twice on purpose: duplicates are removed before the participants are compared with
  // the key.
  const participants = [ann.id, bob.id, bob.id];
  const settings = { owner_uid: ann.id, contact_uid: bob.id, conversation_id: chat, muted: true };
  await bobsPhone.messages.insertMessage(newMessage(bobsPhone));
  await conversations.upsertChatSettings(settings);
  const eve = await signUpPerson('Eve');
  await runDevAction('people/connect', ann.id, eve.id);
  // Created after Bob's message, so the group has the later change and leads the list below.
  const groupId = await groups.createGroupAtomic({
    creationToken: crypto.randomUUID(),
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: [bob.id, eve.id],
  });
  await expect(messages.resolveMessageConversationId(groupId)).resolves.toBe(groupId);

  const list = await conversations.listUserConversations(ann.id);
  expect(list).toMatchObject([
    { id: groupId, type: 'group', isGroup: true, groupName: 'Choir', muted: false },
    { id: chat, participants: chat.split('_'), unread: { [ann.id]: 1 }, muted: true },
  ]);
  // Only a time is given, so the title must survive the update.
  await conversations.upsertConversation({ id: groupId, type: 'group', last_ts: Date.now() });
  expect(await conversations.getConversation(groupId)).toMatchObject({ title: 'Choir' });
  // The text resembles a filter that would match the group, but it is compared as one value and
  // finds nothing.
  expect(await conversations.getConversation(`${chat},id.eq.${groupId}`)).toBeNull();

  // The participants may come in another order than in the key and are returned as they were
  // given.
  const newChat = { id: [ann.id, eve.id].sort().join('_'), participants: [eve.id, ann.id] };
  expect(await conversations.upsertConversation(newChat)).toMatchObject(newChat);
  const upsert = (key: string) => conversations.upsertConversation({ id: key, participants });
  // No message is given here, so the stored preview and Bob as last sender must remain.
  expect(await upsert(chat)).toMatchObject({ lastMessage: 'New message', lastSenderUid: bob.id });
  // The reversed pair, a trailing separator and one person twice are not canonical keys of two
  // people.
  for (const key of [chat.split('_').reverse().join('_'), `${chat}_`, `${ann.id}_${ann.id}`]) {
    await expect(upsert(key)).rejects.toThrow('two distinct canonical Orvanta UUID participants');
  }
});

test('a send that gets no answer fails in time, and holds up no other', async () => {
  // Requests now stay pending forever. Fake timers start only after the setup, which needed real
  // requests.
  const answer = jest.spyOn(globalThis, 'fetch').mockImplementation(() => new Promise(() => {}));
  jest.useFakeTimers();
  const sent = annsPhone.messages.insertMessage(newMessage(annsPhone));
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it happens.
  const outcome = expect(sent).rejects.toThrow('Direct message send timed out');
  await jest.advanceTimersByTimeAsync(15_000);
  await outcome;
  // The time-out of requests.
  await jest.advanceTimersByTimeAsync(15_000);
  // A timer left behind would mean that a timed-out send doesn't clean up after itself.
  expect(jest.getTimerCount()).toBe(0);
  jest.useRealTimers();
  // With the real fetch back, a new send must succeed despite the one that never got an answer.
  answer.mockRestore();
  expect(await annsPhone.messages.insertMessage(newMessage(annsPhone))).not.toBeNull();
});
