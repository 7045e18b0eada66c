/*
 * Runs whole conversations between several phones against a server: sending, reading, working
 * offline, deleting, groups and the handing on of keys. `openPhone` loads the app for one person
 * and starts its background work; a case then acts on one phone and waits with `until` for a
 * chat's store to show the outcome. Open chats and running work are noted in two shared lists,
 * which are emptied after each case. Two new people are signed up and connected before each one,
 * so no case finds the messages of another.
 */
import { randomUUID } from 'node:crypto';

import { createPhone } from '@/backend/testing/phone';
import { askApi, type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until, untilListening, untilSo } from '@/backend/testing/waiting';
import { encryptionVersionForMessage } from '../messages/toRow';
import type { ChatSession, ChatState } from './';

/**
 * Handed to `createPhone` as a function, so the modules are loaded when a phone is made. Imports
 * at the top would run once for the whole file. The exports are merged into one object, where a
 * later module replaces an equal name of an earlier one; the group service keeps a name of its
 * own.
 */
const loadPhone = () => ({
  ...(require('./') as typeof import('./')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
  ...(require('@/platform/app/appState') as typeof import('@/platform/app/appState.memory')),
  ...(require('@/navigation/pageInSight') as typeof import('@/navigation/pageInSight')),
  ...(require('@/base/alerts/alertBus') as typeof import('@/base/alerts/alertBus')),
  ...(require('@/server/client') as typeof import('@/server/client')),
  ...(require('./messages/followRevisions') as typeof import('./messages/followRevisions')),
  ...(require('./actions/messageActions') as typeof import('./actions/messageActions')),
  ...(require('./keys/envelopes') as typeof import('./keys/envelopes')),
  ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
  ...(require('@/areas/messages/restoredMessages') as typeof import('@/areas/messages/restoredMessages')),
  ...(require('@/platform/notifications/push') as typeof import('@/platform/notifications/push.memory')),
  groups: require('@/areas/groups/groupService') as typeof import('@/areas/groups/groupService'),
});

const openChats: ChatSession[] = [];
/**
 * Each phone adds three functions: the end of its outbox, of its key sharing and of its
 * connection. The order matters to cases that stop one phone: the first one opened has places 0 to
 * 2, the second 3 to 5.
 */
const ends: (() => void)[] = [];

async function openPhone(person: Person) {
  const app = await createPhone(person, loadPhone);
  // Comes before the background work, so that others can already find this phone's key when they
  // share theirs.
  await app.registerThisPhone();
  ends.push(
    app.startOutbox(person.id),
    app.startKeySharing(person.id),
    () => void app.supabase.realtime.disconnect(),
  );
  const alerts: string[] = [];
  // Alerts are gathered instead of shown, so that a case can compare them.
  app.setBrovikAlertPresenter(({ message }) => alerts.push(message));
  return {
    ...person,
    ...app,
    alerts,
    // Each call opens another session of the same chat and notes it, so that it is closed even
    // when the case fails halfway.
    chatWith(other: Person) {
      const chat = app.openChat({ me: person.id, conversation: { ovUserId: other.id } });
      openChats.push(chat);
      return chat;
    },
    chatIn(group: string) {
      const chat = app.openChat({ me: person.id, conversation: { isGroup: true, uid: group } });
      openChats.push(chat);
      return chat;
    },
    // Types and sends as a person would. The result is false when the chat doesn't take the
    // message, whose text then stays in the composer.
    write(chat: ChatSession, text: string) {
      app.handleTextChange(chat, text);
      return app.sendText(chat);
    },
    // Person and token stay as they are, so this is a lost connection and not a sign-out.
    goOnline(isOnline: boolean) {
      const { setOnlineSessionState } = app.useAppStore.getState();
      setOnlineSessionState(person.id, person.token, false, isOnline);
    },
  };
}

const textsOf = ({ messages }: ChatState) => messages.map(({ text }) => text);
/**
 * The whole list has to match in its order, so a message too many or a repeated one keeps `until`
 * waiting.
 */
const shows =
  (...texts: string[]) =>
  (state: ChatState) =>
    textsOf(state).join() === texts.join();
/**
 * In a chat without messages there is no last one, and the check is simply false.
 */
const lastIs =
  (status: string) =>
  ({ messages }: ChatState) =>
    messages.at(-1)?.status === status;

afterEach(() => {
  // `splice(0)` empties the list while it hands out the entries. Chats that a case has closed
  // itself are closed a second time here.
  for (const chat of openChats.splice(0)) chat.close();
  for (const end of ends.splice(0)) end();
});

/** Gives the last broadcasts time, as they would wait long for a stopped server. */
afterAll(() => new Promise((resolve) => setTimeout(resolve, 300)));

let ann: Person;
let bob: Person;

/** Writes in a person's only chat without an app, one message each millisecond. */
async function insertTexts({ id, client }: Person, texts: string[], start = Date.now()) {
  // `single` wants exactly one row, so this works just for people who have one conversation.
  const { data } = await client.from('ov_conversations').select('id').single();
  // The words go into `body` as they are, without the keys and the local store that the app would
  // use.
  const row = { conversation_id: data?.id, sender_user_id: id };
  await client
    .from('ov_messages')
    .insert(texts.map((body, index) => ({ ...row, body, sent_at: new Date(start + index) })))
    .throwOnError();
}

beforeEach(async () => {
  // Refused requests log warnings.
  jest.spyOn(console, 'warn').mockImplementation();
  // New people for each case, so that the counts and orders of messages below start from an empty
  // chat.
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
  // Without this contact the server refuses what one writes to the other, as the case with Eve
  // shows.
  await runDevAction('people/connect', ann.id, bob.id);
});

test('a first message reaches the other phone, which tells that it was read', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  expect(await anns.write(annsChat, 'Hello Bob')).toBe(true);
  expect(textsOf(annsChat.store.getState())).toEqual(['Hello Bob']);
  // The composer is emptied once the message is taken.
  expect(annsChat.store.getState().plainText).toBe('');
  await until(bobsChat, shows('Hello Bob'));
  // Bob does nothing for this: an open chat in an app that is in front counts as read.
  await until(annsChat, lastIs('read'));
});

test('both write first, and each can read the other', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  // The same text from both, so that it doesn't matter whose message is placed first.
  await Promise.all([anns.write(annsChat, 'Hello'), bobs.write(bobsChat, 'Hello')]);
  await until(bobsChat, shows('Hello', 'Hello'));
  await until(annsChat, shows('Hello', 'Hello'));
});

test('both phones of a person follow the chat, and each writes in it', async () => {
  const anns = await openPhone(ann);
  const bobs = [await openPhone(bob), await openPhone(bob)] as const;
  const annsChat = anns.chatWith(bob);
  await anns.write(annsChat, 'To both');
  const [firstChat, secondChat] = [bobs[0].chatWith(ann), bobs[1].chatWith(ann)];
  await until(firstChat, shows('To both'));
  await until(secondChat, shows('To both'));
  await bobs[1].write(secondChat, 'From the second');
  for (const chat of [annsChat, firstChat]) await until(chat, shows('To both', 'From the second'));
});

test('a new phone can read what was written before, though nobody else opens the chat', async () => {
  // Ann's phone is opened first, so places 0 to 2 in `ends` are hers. Her key sharing goes on when
  // the rest is ended below, and the new phone depends on it.
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const chats = [anns.chatWith(bob), bobs.chatWith(ann)] as const;
  await anns.write(chats[0], 'Before');
  await until(chats[1], shows('Before'));
  for (const chat of chats) chat.close();
  // Bob's first phone is off.
  for (const end of ends.splice(3)) end();

  const newPhone = await openPhone(bob);
  await until(newPhone.chatWith(ann), shows('Before'));
});

test('what is written offline waits and goes out in order', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  anns.goOnline(false);
  const annsChat = anns.chatWith(bob);
  await anns.write(annsChat, 'One');
  await anns.write(annsChat, 'Two');
  const { messages } = await until(annsChat, lastIs('queued'));
  // Closed before the store is changed, so that this session doesn't work on the same messages.
  annsChat.close();
  // As after closing the app while it sends.
  const left = messages.map((message) => ({ ...message, status: 'sending' as const }));
  // No code is sending these messages, though they say so. The outbox has to take them up again,
  // and in their order.
  await anns.saveLocalMessages(ann.id, annsChat.conversationId, left);
  anns.goOnline(true);
  const bobsChat = bobs.chatWith(ann);
  const later = anns.chatWith(bob);
  await until(bobsChat, shows('One', 'Two'));
  await until(later, lastIs('read'));
});

test('a message that waited long is there for whoever has read on meanwhile', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const hour = 3_600_000;
  const annsChat = anns.chatWith(bob);
  await anns.write(annsChat, 'First');
  await until(annsChat, lastIs('sent'));
  anns.goOnline(false);
  await anns.write(annsChat, 'Late');
  const { messages } = await until(annsChat, lastIs('queued'));
  annsChat.close();
  // "Late" is moved two hours back. The 41 texts get times an hour back, and "First" stays at the
  // present, so "Late" becomes the oldest of all.
  const early = messages.map((message) => ({ ...message, ts: (message.ts ?? 0) - 2 * hour }));
  await anns.saveLocalMessages(ann.id, annsChat.conversationId, early);

  // With "First" there are 42 messages, two more than a chat loads at first. This keeps "Late" out
  // of the newest page.
  const texts = Array.from({ length: 41 }, (_, index) => `${index}`);
  await insertTexts(bob, texts);
  const p_time = new Date(Date.now() - hour);
  const { data: written } = await bob.client.from('ov_messages').select('id').order('sent_at');
  // Bob's 41 texts were sent after "First", so the last 41 rows are exactly his.
  for (const { id } of (written ?? []).slice(-texts.length)) {
    // Each gets a time one millisecond after the one before, which keeps their order. The date
    // carries over into the next second by itself.
    p_time.setMilliseconds(p_time.getMilliseconds() + 1);
    await bob.client.rpc('send_earlier', { p_message_id: id, p_time }).throwOnError();
  }
  const first = bobs.chatWith(ann);
  // 39 texts and "First" make a page of 40. Waiting for "read" makes sure that Bob has read past
  // the time of "Late" before it is sent.
  await until(first, (state) => shows(...texts.slice(2), 'First')(state) && lastIs('read')(state));
  first.close();

  anns.goOnline(true);
  // `lastIs` won't do here, as "First" is the last message and "Late" stands at the top.
  await until(anns.chatWith(bob), ({ messages }) =>
    messages.some(({ text, status }) => text === 'Late' && status === 'sent'),
  );
  await until(bobs.chatWith(ann), (state) => textsOf(state).includes('Late'));
});

test('a message waits while the server no longer takes the session', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const annsChat = anns.chatWith(bob);
  await bobs.write(bobs.chatWith(ann), 'Before');
  await until(annsChat, shows('Before'));
  await runDevAction('accounts/expire', ann.id);
  await anns.write(annsChat, 'After');
  await until(annsChat, lastIs('queued'));
  // A session that has run out makes the message wait; it isn't reported as a failure.
  expect(anns.alerts).toEqual([]);
});

test('a message that comes while nobody looks is delivered, and read when somebody does', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  // Bob's key has to be there before his app goes to the background, so that only his looking is
  // missing.
  await until(bobsChat, ({ chatKeyReady }) => chatKeyReady);
  bobs.setAppPhase('background');
  await anns.write(annsChat, 'Are you there?');
  await until(annsChat, lastIs('delivered'));
  bobs.setAppPhase('active');
  await until(annsChat, lastIs('read'));

  // This time the app stays in front while another page covers the chat, and that isn't reading
  // either.
  bobs.coverPages(true);
  await anns.write(annsChat, 'I am calling from the market');
  await until(annsChat, lastIs('delivered'));
  bobs.coverPages(false);
  await until(annsChat, lastIs('read'));
});

test('what was read while its chat was closed shows as read, however many there are', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const first = anns.chatWith(bob);
  // Once the newest messages are checked, the 60 that follow arrive in the open chat and are shown
  // in full, though they are more than a page.
  await until(first, ({ newestChecked }) => newestChecked);
  const texts = Array.from({ length: 60 }, (_, index) => `${index}`);
  await insertTexts(ann, texts);
  await until(first, shows(...texts));
  first.close();
  await until(bobs.chatWith(ann), lastIs('read'));

  const chat = anns.chatWith(bob);
  await until(chat, lastIs('read'));
  // The reopened chat starts with its newest messages. Going back to the first one brings in the
  // rest, whose status must have caught up as well.
  await anns.loadUntilMessage(chat, first.store.getState().messages[0]?.id ?? '');
  await until(chat, ({ messages }) => messages.every(({ status }) => status === 'read'));
  // Loading further back hasn't doubled any message.
  expect(chat.store.getState().messages).toHaveLength(texts.length);
});

test('who may not write learns why, and can try again when that has changed', async () => {
  // Eve has signed up but isn't connected with Ann, which is what the server objects to.
  const [anns, eve] = [await openPhone(ann), await signUpPerson('Eve')];
  const chat = anns.chatWith(eve);
  anns.goOnline(false);
  await anns.write(chat, 'Hello stranger');
  await until(chat, lastIs('queued'));
  anns.goOnline(true);
  const { messages } = await until(chat, lastIs('failed'));
  const reason = 'There is no active Orvanta contact relationship for this conversation.';
  expect([messages[0]?.failedReason, anns.alerts]).toEqual([reason, [reason]]);
  // After the first refusal the chat knows the reason, so this message isn't taken at all and its
  // text stays where it was written.
  expect(await anns.write(chat, 'Hello?')).toBe(false);
  expect(chat.store.getState().plainText).toBe('Hello?');

  await runDevAction('people/connect', ann.id, eve.id);
  // The failed message is still in the chat and is sent again as it is, not written anew.
  if (messages[0]) await anns.retryMessage(chat, messages[0]);
  await until(chat, lastIs('sent'));
});

test('a block in the chat keeps both from writing, and is taken back there', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const annsChat = anns.chatWith(bob);
  // The same call blocks and unblocks, depending on how things stand; the one further down takes
  // this block back.
  await anns.handleBlockUser(annsChat);
  const bobsChat = bobs.chatWith(ann);
  await until(bobsChat, ({ messageRefusal }) => messageRefusal !== '');
  expect(await anns.write(annsChat, 'Hello')).toBe(false);
  expect(annsChat.store.getState().messageRefusal).toMatch('You have blocked this contact until');
  expect(await bobs.write(bobsChat, 'Hello')).toBe(false);
  expect(bobsChat.store.getState().messageRefusal).toMatch('temporarily unavailable');
  await anns.handleBlockUser(annsChat);
  await bobs.write(bobsChat, 'Hello again');
  await until(annsChat, shows('Hello again'));
});

test('a push brings the message into the open chat, though its connection has died unnoticed', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  await anns.write(annsChat, 'One');
  await until(bobsChat, shows('One'));
  // Reaches through the realtime client to its bare socket, which offers no other way to go silent
  // while it still counts as open.
  const socket = (
    bobs.supabase.realtime as unknown as { socketAdapter: { socket: { conn: WebSocket } } }
  ).socketAdapter.socket.conn;
  // What arrives is dropped from here on, and nothing tells the phone, so the push is left to
  // bring the message.
  socket.onmessage = () => {};
  await anns.write(annsChat, 'Two');
  const { messages } = await until(annsChat, lastIs('sent'));
  // The push names the message by its id on the server, which is why the message has to be sent
  // first.
  const push = { conversationId: annsChat.conversationId, messageId: messages.at(-1)?.supabaseId };
  await bobs.pushService.deliver({ type: 'chat_message', ...push });
  await until(bobsChat, shows('One', 'Two'));
});

test('what was missed is there when somebody scrolls, in its place', async () => {
  const bobs = await openPhone(bob);
  const first = bobs.chatWith(ann);
  await bobs.write(first, 'Before');
  await until(first, lastIs('sent'));
  const missed = Array.from({ length: 90 }, (_, index) => `Missed ${index}`);
  await insertTexts(ann, ['Seen']);
  // "Seen" has to be read before the chat closes, as the unread messages are counted from there.
  await until(first, (state) => shows('Before', 'Seen')(state) && lastIs('read')(state));
  first.close();
  await insertTexts(ann, missed);

  const chat = bobs.chatWith(ann);
  // Of 90 missed messages the newest 40 come first, from Missed 50 on.
  await until(chat, shows(...missed.slice(-40)));
  const { firstUnreadId } = await until(chat, (state) => state.firstUnreadId !== '');
  await bobs.loadOlderMessages(chat);
  // One more page brings it to 80, from Missed 10 on. The two messages known from before don't
  // show yet, since ten are missing in between.
  expect(textsOf(chat.store.getState())).toEqual(missed.slice(-80));
  expect(await bobs.loadUntilMessage(chat, first.store.getState().messages[0]?.id ?? '')).toBe(
    true,
  );
  await bobs.loadOlderMessages(chat);
  expect(textsOf(chat.store.getState())).toEqual(['Before', 'Seen', ...missed]);
  const { hasOlderMessages, messages } = chat.store.getState();
  expect(hasOlderMessages).toBe(false);
  // The mark was set while the chat showed just the newest page. With everything loaded it turns
  // out to stand at the very first missed message.
  expect(messages.find(({ id }) => id === firstUnreadId)?.text).toBe(missed[0]);

  bobs.goOnline(false);
  const later = missed.map((text) => `${text}, later`);
  // After the last of those before, however fast all this was.
  await insertTexts(ann, later, Date.now() + missed.length);
  bobs.goOnline(true);
  // These 90 come in without scrolling, as the chat is open when the connection returns.
  await until(chat, shows('Before', 'Seen', ...missed, ...later));
});

test('a gap behind what is known stays known as one, however much has arrived', async () => {
  const bobs = await openPhone(bob);
  const chat = bobs.chatWith(ann);
  await until(chat, ({ newestChecked }) => newestChecked);
  const seen = Array.from({ length: 8 }, (_, index) => `Seen ${index}`);
  await insertTexts(ann, seen);
  await until(chat, shows(...seen));
  bobs.goOnline(false);
  const missed = Array.from({ length: 170 }, (_, index) => `Missed ${index}`);
  await insertTexts(ann, missed);
  bobs.goOnline(true);
  // 170 are too many to be fetched at once. The chat has the newest one and says that older ones
  // are left, although the eight it knew were already there.
  await until(
    chat,
    ({ hasOlderMessages, messages }) => hasOlderMessages && messages.at(-1)?.text === missed.at(-1),
  );
  // Goes on until the chat reports nothing older, which it may do only when the gap is filled.
  while (chat.store.getState().hasOlderMessages) await bobs.loadOlderMessages(chat);
  expect(textsOf(chat.store.getState())).toEqual([...seen, ...missed]);
});

test('what an interrupted app has left goes out before the next message', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const annsChat = anns.chatWith(bob);
  await until(annsChat, ({ newestChecked }) => newestChecked);
  const now = Date.now();
  // Dated a second back, one millisecond apart, so that both belong before "Three".
  const left = ['One', 'Two'].map((text, index) => ({
    id: randomUUID(),
    senderOvUserId: ann.id,
    type: 'rich_text',
    status: 'sending' as const,
    text,
    plainText: text,
    ts: now - 1000 + index,
  }));
  // Written into the store behind the open chat, which has loaded its messages already. Sending
  // has to look into the store to find them.
  await anns.upsertLocalMessages(ann.id, annsChat.conversationId, left);
  await anns.write(annsChat, 'Three');
  await until(bobs.chatWith(ann), shows('One', 'Two', 'Three'));
});

test('what was missed is not forgotten, though a new message comes first and the chat closes', async () => {
  const bobs = await openPhone(bob);
  const first = bobs.chatWith(ann);
  await until(first, ({ newestChecked }) => newestChecked);
  await insertTexts(ann, ['Seen']);
  await until(first, shows('Seen'));
  first.close();
  const missed = Array.from({ length: 50 }, (_, index) => `Missed ${index}`);
  await insertTexts(ann, missed);

  const { fetch } = globalThis;
  let answer = () => {};
  // The promise calls this function at once, so `answer` can release the held requests from the
  // next line on.
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const requests = jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    // Only requests that read messages are held back. Keys, sending and all else go through, so
    // the chat gets ready while its history is on the way.
    if (/ov_messages\?select=\*/.test(String(input))) await held;
    return fetch(input, init);
  });
  const second = bobs.chatWith(ann);
  await until(second, ({ chatKeyReady }) => chatKeyReady);
  // The chat must be listening before "Live" is written, or the message would come with the held
  // requests.
  await untilListening(bobs, 'chatview_messages');
  await insertTexts(ann, ['Live'], Date.now() + missed.length);
  // "Live" stands directly after "Seen" although 50 messages are missing between them. The phone
  // must not take this for a complete history.
  await until(second, shows('Seen', 'Live'));
  answer();
  // 39 missed messages and "Live" fill the page of 40, so eleven are still missing when the chat
  // closes.
  await until(second, shows(...missed.slice(-39), 'Live'));
  second.close();
  requests.mockRestore();

  const third = bobs.chatWith(ann);
  await until(third, ({ newestChecked }) => newestChecked);
  await bobs.loadUntilMessage(third, first.store.getState().messages[0]?.id ?? '');
  // The third session still knows of the gap and fills it on its way back to "Seen".
  expect(textsOf(third.store.getState())).toEqual(['Seen', ...missed, 'Live']);
});

type Phone = Awaited<ReturnType<typeof openPhone>>;

/** Two phones with Ann's messages, the second of which has closed the chat again. */
async function writeToClosedChat(...texts: string[]) {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  for (const text of texts) await anns.write(annsChat, text);
  await until(bobsChat, shows(...texts));
  bobsChat.close();
  const keeps = async (...wanted: string[]) => {
    // Reads the store and not the chat's state, since a closed chat no longer follows anything.
    const kept = () => bobs.loadLocalMessages(bob.id, bobsChat.conversationId);
    await untilSo(async () => (await kept()).map(({ text }) => text).join() === wanted.join());
  };
  return { anns, bobs, annsChat, bobsChat, keeps };
}

test('what is deleted is gone from a phone that was away, and from chats that are closed', async () => {
  const texts = ['At the gate', 'Meet me at six'];
  const { anns, bobs, annsChat, bobsChat, keeps } = await writeToClosedChat(...texts);
  const [first, second] = annsChat.store.getState().messages;
  await anns.handleDelete(annsChat, second!);
  // Bob's phone isn't following revisions yet, so it still has both texts.
  await keeps('At the gate', 'Meet me at six');
  // Taken before either deletion has reached this phone, so putting it back brings the deleted
  // words with it.
  const backup = await bobs.loadLocalMessages(bob.id, bobsChat.conversationId);
  ends.push(bobs.followRevisions(bob.id));
  // Catches up on the deletion from before it started. The message keeps its place in the list and
  // loses its words.
  await keeps('At the gate', '');
  await anns.handleDelete(annsChat, first!);
  await keeps('', '');
  await bobs.saveLocalMessages(bob.id, bobsChat.conversationId, backup);
  // Tells the phone that its messages come from a backup, so that deletions it had already applied
  // are applied again.
  bobs.tellMessagesRestored(bob.id);
  await keeps('', '');
});

test('an edit reaches a phone that was away, chats that are closed, and restored messages', async () => {
  const { anns, bobs, annsChat, bobsChat, keeps } = await writeToClosedChat('At six', 'Bring Ada');
  // Takes the message from the store at each call, so the second edit starts from the outcome of
  // the first.
  const edit = (text: string) =>
    anns.saveEdit(annsChat, annsChat.store.getState().messages[0]!, text);
  const backup = await bobs.loadLocalMessages(bob.id, bobsChat.conversationId);
  await edit('At seven');
  await keeps('At six', 'Bring Ada');
  ends.push(bobs.followRevisions(bob.id));
  await keeps('At seven', 'Bring Ada');
  await edit('At eight');
  await keeps('At eight', 'Bring Ada');
  await bobs.saveLocalMessages(bob.id, bobsChat.conversationId, backup);
  bobs.tellMessagesRestored(bob.id);
  // The later of the two edits has to win over the backup, which still has "At six".
  await keeps('At eight', 'Bring Ada');
});

test('messages that disappear leave both phones and the server, however many are old', async () => {
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const bobsChat = bobs.chatWith(ann);
  await until(bobsChat, ({ newestChecked }) => newestChecked);
  // What comes earlier is loaded afterwards, and no more than a page of it.
  await untilListening(bobs, 'chatview_messages');
  const old = Array.from({ length: 130 }, (_, index) => `Old ${index}`);
  await insertTexts(ann, old);
  await until(bobsChat, ({ messages }) => messages.length === old.length);
  bobsChat.close();
  const { data } = await ann.client.from('ov_messages').select('id');
  // Two days back, well beyond the 24 hours after which messages are emptied.
  const p_time = new Date(Date.now() - 2 * 86_400_000);
  for (const { id } of data ?? [])
    await ann.client.rpc('send_earlier', { p_message_id: id, p_time });
  const kept = await bobs.loadLocalMessages(bob.id, bobsChat.conversationId);
  const waiting = {
    id: 'w1',
    sender: bob.id,
    text: 'Has yet to go out',
    status: 'queued' as const,
  };
  // The waiting message gets the same old time. It has never been sent, so it must stay although
  // its age would count against it.
  const earlier = [...kept, waiting].map((message) => ({ ...message, ts: p_time.getTime() }));
  await bobs.saveLocalMessages(bob.id, bobsChat.conversationId, earlier);

  const annsChat = anns.chatWith(bob);
  await until(annsChat, ({ newestChecked }) => newestChecked);
  await anns.handleDisappearingMessages(annsChat);
  const left = await ann.client.from('ov_messages').select('id').neq('body', '');
  expect(left.data).toEqual([]);
  // The feed may still tell of changes from before.
  await until(annsChat, shows());
  ends.push(bobs.followRevisions(bob.id));
  const notice = 'emptied all messages that were older than 24 hours, for both of you';
  await until(bobs.chatWith(ann), shows(waiting.text, `Your contact ${notice}`));
  const own = await bobs.loadLocalMessages(bob.id, bobsChat.conversationId);
  // What is left with words is the waiting message and the notice.
  expect(own.filter(({ text }) => text)).toHaveLength(2);
});

/** Three people's phones, and a group to which the first has invited the others. */
async function inviteToGroup() {
  const eve = await signUpPerson('Eve');
  // Ann invites both others, and her contact with Bob exists already, so only the one with Eve is
  // missing.
  await runDevAction('people/connect', ann.id, eve.id);
  const phones = [await openPhone(ann), await openPhone(bob), await openPhone(eve)] as const;
  const group = await phones[0].groups.createGroupAtomic({
    creationToken: `grp_${ann.id}`,
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: [bob.id, eve.id],
  });
  return { phones, group, eve };
}

async function join({ groups }: Pick<Phone, 'groups'>): Promise<void> {
  // Each of them has been invited to one group, so the first pending invitation is the right one.
  const [invitation] = await groups.listMyGroupInvitations('pending');
  await groups.respondToGroupInvitation(invitation?.invitation_id ?? '', true);
}

test('who joins a group can read what had to wait until then', async () => {
  const { phones, group } = await inviteToGroup();
  const [anns, bobs] = phones;
  const annsChat = anns.chatIn(group);
  await until(annsChat, ({ chatKeyReady }) => chatKeyReady);
  anns.goOnline(false);
  await anns.write(annsChat, 'Welcome, Bob');
  // Bob joins while the message is still queued. It is sent with him as a member, so he can read
  // it.
  await until(annsChat, lastIs('queued'));
  await join(bobs);
  anns.goOnline(true);
  await until(annsChat, lastIs('sent'));
  // A group also has messages of the system, for example about members, so the wait is for one
  // that a person wrote.
  const { messages } = await until(bobs.chatIn(group), ({ messages }) =>
    messages.some(({ type }) => type !== 'system'),
  );
  expect(messages.at(-1)?.text).toBe('Welcome, Bob');
});

test('an open group becomes readable on a new phone once somebody hands its keys on', async () => {
  const { phones, group } = await inviteToGroup();
  const [anns, bobs] = phones;
  await join(bobs);
  const [annsChat, bobsChat] = [anns.chatIn(group), bobs.chatIn(group)];
  await until(annsChat, ({ chatKeyReady }) => chatKeyReady);
  await anns.write(annsChat, 'Before');
  const isReadable = ({ messages }: ChatState) => messages.at(-1)?.text === 'Before';
  await until(bobsChat, isReadable);
  for (const chat of [annsChat, bobsChat]) chat.close();
  // This ends Ann's key sharing too, so nobody is left who could hand the keys to the new phone.
  for (const end of ends.splice(0)) end();

  const chat = (await openPhone(bob)).chatIn(group);
  // The message has arrived by now, but without its key the text isn't there.
  await until(chat, ({ messages }) => messages.some(({ type }) => type !== 'system'));
  expect(isReadable(chat.store.getState())).toBe(false);
  ends.push(anns.startKeySharing(ann.id));
  await until(chat, isReadable);
});

test('a message in a group is no reason to look at its members again', async () => {
  const { phones, group } = await inviteToGroup();
  const [anns, bobs] = phones;
  await join(bobs);
  const [annsChat, bobsChat] = [anns.chatIn(group), bobs.chatIn(group)];
  await until(annsChat, ({ chatKeyReady }) => chatKeyReady);
  const ask = jest.spyOn(bobs.supabase, 'rpc');
  // Waits for each letter to arrive before the next is written, so nine messages come in one by
  // one and not as a batch.
  for (const text of 'ABCDEFGHI') {
    await anns.write(annsChat, text);
    await until(bobsChat, ({ messages }) => messages.at(-1)?.text === text);
  }
  // Nine messages that each caused a look would give nine calls or more, well above the limit
  // below.
  const looks = ask.mock.calls.filter(([name]) => name === 'ov_group_get_info');
  // Once when the chat opens, once for changes, once for the first message.
  expect(looks.length).toBeLessThan(5);
});

test('a group of three writes, answers and loses a member', async () => {
  const { phones, group, eve } = await inviteToGroup();
  const [anns, bobs, eves] = phones;
  for (const phone of [bobs, eves]) await join(phone);
  const [annsChat, bobsChat, evesChat] = phones.map((phone) => phone.chatIn(group)) as [
    ChatSession,
    ChatSession,
    ChatSession,
  ];
  // More than two members means that Bob's chat knows all three before he writes.
  await until(
    bobsChat,
    ({ chatKeyReady, groupMembers }) => chatKeyReady && groupMembers.length > 2,
  );
  await bobs.write(bobsChat, 'Who sings tonight?');
  const { messages } = await until(annsChat, lastIs('sent'));
  expect(messages.at(-1)).toMatchObject({ text: 'Who sings tonight?', senderName: 'Bob' });

  anns.setReplyTarget(annsChat, messages.at(-1) ?? null);
  await anns.write(annsChat, 'I do, @Eve too');
  const isAnswered = ({ messages }: ChatState) => messages.at(-1)?.text === 'I do, @Eve too';
  const answer = (await until(evesChat, isAnswered)).messages.at(-1);
  expect(answer?.replyTo).toMatchObject({ text: 'Who sings tonight?', senderName: 'Bob' });
  const tablesWith = (p_text: string) => ann.client.rpc('tables_with', { p_text });
  // Finding the message by its id proves that the search looks into the table. The empty result
  // for its words would otherwise say nothing.
  expect((await tablesWith(answer?.supabaseId ?? '')).data).toContain('ov_messages');
  // The words themselves are in no table, as messages of the app reach the server encrypted.
  expect((await tablesWith('sings tonight')).data).toEqual([]);

  anns.goOnline(false);
  // Written while Eve is a member and sent after she was removed.
  await anns.write(annsChat, 'Until then, @Eve');
  const farewell = ({ messages }: ChatState) =>
    messages.find(({ text }) => /then/.test(text ?? ''));
  await anns.groups.removeGroupMember(group, eve.id);
  anns.goOnline(true);
  // The first attempt fails because the group has changed meanwhile; trying again by hand gets the
  // message through.
  const failed = farewell(await until(annsChat, (state) => farewell(state)?.status === 'failed'));
  if (failed) await anns.retryMessage(annsChat, failed);
  expect(farewell(annsChat.store.getState())?.status).toBe('sent');

  await until(annsChat, ({ messages }) =>
    messages.some(({ text }) => text === 'Eve was removed from the group'),
  );
  // Eve's chat has to hear of the removal first. From then on it refuses to write without asking
  // anybody.
  await until(evesChat, (state) => eves.composerLocked(evesChat, state));
  expect(await eves.write(evesChat, 'But I')).toBe(false);
  await bobs.write(bobsChat, 'A pity');
  await until(annsChat, ({ messages }) => messages.at(-1)?.text === 'A pity');
  await until(anns.chatIn(group), ({ messages }) => messages.at(-2)?.status === 'read');
});

test('who is removed holds no key of what is written next, though another member has no phone', async () => {
  const eve = await signUpPerson('Eve');
  await runDevAction('people/connect', ann.id, eve.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const { groups } = await createPhone(eve, loadPhone);
  // Eve has a registered key but no phone running, so nothing on her side can answer or fetch keys
  // while the others write.
  const lost = { deviceId: 'lost', platform: 'android', publicKey: `${'A'.repeat(43)}=` };
  await groups.registerDeviceCryptoKey(lost);
  const group = await anns.groups.createGroupAtomic({
    creationToken: `grp_${ann.id}`,
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: [bob.id, eve.id],
  });
  for (const member of [bobs, { groups }]) await join(member);
  const body = { deviceId: lost.deviceId, token: 'push' };
  await askApi('/push/device/fcm-token', { token: eve.token, body });
  await runDevAction('accounts/revoke', eve.id);

  const annsChat = anns.chatIn(group);
  await until(annsChat, ({ chatKeyReady }) => chatKeyReady);
  await anns.write(annsChat, 'To all');
  await until(annsChat, lastIs('sent'));
  // After this a new key is needed, and Eve's missing phone must not hold it up.
  await anns.groups.removeGroupMember(group, bob.id);
  // Her phone may not have heard of it yet.
  await anns.write(annsChat, 'Without Bob');
  const { messages } = await until(annsChat, ({ messages }) =>
    messages.some(({ text, status }) => text === 'Without Bob' && status === 'sent'),
  );
  const versionOf = (words: string) =>
    encryptionVersionForMessage(messages.find(({ text }) => text === words)!);
  // A higher version means another key than the one Bob holds.
  expect(versionOf('Without Bob')).toBeGreaterThan(versionOf('To all'));

  // Eve comes back with a new phone and reads both messages, so she gets the older key as well as
  // the newer one.
  await runDevAction('accounts/allow', eve.id);
  const eves = (await openPhone(eve)).chatIn(group);
  await until(eves, ({ messages }) =>
    ['To all', 'Without Bob'].every((words) => messages.some(({ text }) => text === words)),
  );
});
