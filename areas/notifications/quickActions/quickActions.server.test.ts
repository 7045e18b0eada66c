/*
 * Plays the quick actions of chat notifications through from one phone to another: Ann writes, the
 * push reaches Bob's phone, and Bob replies, mutes or acknowledges from the notice. `write` stores
 * a direct message, asks for its push and hands over to `notify`, after which `lastNotice` reads
 * what Bob sees. The outcome is checked in the stored messages and settings as well as in the
 * notice. `beforeEach` opens new phones and fills the shared variables, so they have no value
 * before it.
 */
import { randomUUID } from 'node:crypto';

import { fetchKey, foundGroup, openPhone, openPhoneWith } from '@/backend/testing/groupPhones';
import { askApi, runDevAction, sentPushes } from '@/backend/testing/server';

/**
 * Requires the modules inside a function, so that they load when a phone is opened and not
 * together with this file. The casts restore the types that `require` loses.
 */
const loadChat = () => ({
  tasks:
    require('@/platform/notifications/chatNotifications') as typeof import('@/platform/notifications/chatNotifications'),
  board:
    require('@/platform/notifications/noticeBoard') as typeof import('@/platform/notifications/noticeBoard'),
  store: require('@/store/appStore') as typeof import('@/store/appStore'),
  messages:
    require('@/areas/messages/repositories/messagesRepository') as typeof import('@/areas/messages/repositories/messagesRepository'),
  pushes: require('../backgroundPushes') as typeof import('../backgroundPushes'),
  task: require('./inlineChat') as typeof import('./inlineChat'),
  drafts: require('@/areas/richText') as typeof import('@/areas/richText'),
});

const openChatPhone = (name: string) => openPhoneWith(name, loadChat);
type Phone = Awaited<ReturnType<typeof openChatPhone>>;

let ann: Phone;
let bob: Phone;
let chat: string;

beforeEach(async () => {
  // Keeps the expected messages out of the test output. The spy on `warn` is also what the last
  // test reads.
  for (const kind of ['info', 'warn'] as const) jest.spyOn(console, kind).mockImplementation();
  [ann, bob] = await Promise.all([openChatPhone('Ann'), openChatPhone('Bob')]);
  // Without a registered task, Bob's phone would have nothing to run for a quick action.
  bob.tasks.registerChatTask(bob.task.runInlineChatTask);
  await runDevAction('people/connect', ann.id, bob.id);
  // Sorting gives the same key from either side: the ids "b" and "a" make "a_b" whoever writes.
  chat = [ann.id, bob.id].sort().join('_');
});

/**
 * The board lists the newest notice first. Throwing here makes a missing notice fail with a clear
 * message instead of an undefined property later.
 */
const lastNotice = () => {
  const [notice] = bob.board.noticeBoard.getState().notices;
  if (!notice) throw new Error('Bob was not notified.');
  return notice;
};

/** Delivers a message's push to Bob's phone, with the app in the background. */
async function notify(messageId: string): Promise<void> {
  // The receiver is compared too, as a group message can have a push for each of several members.
  const push = (await sentPushes()).find(
    ({ data }) => data.messageId === messageId && data.receiverUid === bob.id,
  );
  await bob.pushes.handleBackgroundPush({ data: push?.data ?? {} });
}

/**
 * Writes from Ann to Bob and returns the message's id. The row is inserted before the push is
 * requested, since the request names it by id, and the same ciphertext serves as the preview.
 */
async function write(text: string): Promise<string> {
  const key = await ann.crypto.deriveConvKey(ann.id, bob.id);
  const id = randomUUID();
  const encryptedText = ann.crypto.encryptText(text, key);
  await ann.messages.insertMessage({
    id,
    conversation_id: chat,
    sender_user_id: ann.id,
    receiver_user_id: bob.id,
    encryptedText,
  });
  const body = { messageId: id, encryptedPreview: encryptedText };
  await askApi('/push/message', { token: ann.token, body });
  await notify(id);
  return id;
}

test('a message that finds the app away is read, answered, marked and muted', async () => {
  const id = await write('x'.repeat(300));
  // The notice cuts the 300 characters to 240. Merely receiving the push already marks the message
  // as delivered.
  expect(lastNotice()).toMatchObject({ title: 'Ann', body: 'x'.repeat(240) });
  expect(await ann.messages.listMessages(chat)).toMatchObject([{ id, status: 'delivered' }]);

  const reply = { ...lastNotice().data, operation: 'chat_reply', reply: ' Yes ' };
  const operationId = randomUUID();
  // The same operation runs twice on purpose: its id becomes the message's id, so the list must
  // hold the question and one answer, with `more` empty.
  await bob.task.runInlineChatTask({ ...reply, operationId });
  await bob.task.runInlineChatTask({ ...reply, operationId });
  const [asked, answer, ...more] = await ann.messages.listMessages(chat);
  expect([asked?.status, answer?.id, more]).toEqual(['read', operationId, []]);
  const key = await ann.crypto.deriveConvKey(ann.id, bob.id);
  // The reply was typed as " Yes ", so this also proves that the spaces around it are removed
  // before encryption.
  expect(ann.crypto.decryptText(answer?.encryptedText ?? '', key)).toBe('Yes');

  await write('Another one');
  const notice = lastNotice();
  await bob.tasks.runQuickAction(notice, 'chat_acknowledge');
  expect(bob.board.noticeBoard.getState().notices).toEqual([]);
  const statuses = (await ann.messages.listMessages(chat)).map(({ status }) => status);
  // In order: the first message, Bob's reply and the second message. Acknowledging marks only what
  // Bob received, so his own reply stays "sent".
  expect(statuses).toEqual(['read', 'sent', 'read']);

  // A settings row exists beforehand, with other choices in it. Muting has to change that row and
  // keep `archived` and `theme`, not replace it.
  const settings = { owner_uid: bob.id, contact_uid: ann.id, archived: true, theme: 'rose' };
  await bob.client.from('ov_chat_settings').insert(settings).throwOnError();
  await bob.tasks.runQuickAction(notice, 'chat_mute');
  const { data } = await bob.client.from('ov_chat_settings').select().single();
  expect(data).toMatchObject({ ...settings, muted: true, conversation_id: chat });
});

test('a reply goes out once, however often and whenever the phone reports it', async () => {
  await write('Are you there?');
  const notice = lastNotice();
  const press = { notice, action: 'chat_reply', reply: 'Yes', id: 'n1 1700000000 Yes' } as const;
  // Two reports at the same moment test the race, which two in sequence would miss.
  await Promise.all([bob.tasks.runPress(press), bob.tasks.runPress(press)]);
  // Opens the phone again from Bob himself instead of a name, like an app that restarts. The old
  // press must still be recognized, so what is remembered can't live in memory alone.
  const restarted = await openPhoneWith(bob, loadChat);
  restarted.tasks.registerChatTask(restarted.task.runInlineChatTask);
  await restarted.tasks.runPress(press);
  // Ann's question and one answer, after three reports of the same press.
  expect(await ann.messages.listMessages(chat)).toHaveLength(2);
  // The same words once more are another reply.
  await restarted.tasks.runPress({ ...press, id: 'n1 1700000009 Yes' });
  expect(await ann.messages.listMessages(chat)).toHaveLength(3);
});

test('a group is read, answered, marked and muted as a group', async () => {
  // Eve never opens the message, which gives the receipts at the end someone who hasn't read it.
  const group = await foundGroup(ann, bob, await openPhone('Eve'));
  const key = (await fetchKey(ann, group, 1)) ?? '';
  const encryptedText = ann.crypto.encryptGroupText('[Practice] at six', key);
  const message = await ann.groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: randomUUID(),
    encryptedText,
  });
  const body = { messageId: message.id, encryptedPreview: encryptedText };
  await askApi('/push/group-message', { token: ann.token, body });
  await notify(message.id);
  expect(lastNotice().body).toBe('[Practice] at six');

  await bob.tasks.runQuickAction(lastNotice(), 'chat_reply', 'I will be there');
  expect(lastNotice().body).toBe('You: I will be there');
  // This list begins with the newest message, whereas `listMessages` above begins with the oldest.
  const [answer] = await ann.groups.listGroupMessages(group);
  expect(ann.crypto.decryptGroupText(answer?.encrypted_text ?? '', key)).toBe('I will be there');

  // Even if the notification doesn't say that it is about a group.
  const notice = lastNotice();
  const { groupId: _, ...data } = notice.data;
  await bob.tasks.runQuickAction({ ...notice, data }, 'chat_mute');
  expect(await bob.groups.getGroupPersonalPreferences(group)).toMatchObject({ muted: true });
  await bob.tasks.runQuickAction({ ...notice, data }, 'chat_acknowledge');
  const receipts = await ann.groups.getGroupMessageInfo(message.id);
  // Two receipts for the two other members: Bob has read the message and Eve has not.
  expect(receipts.map(({ read_at }) => read_at !== null)).toEqual([true, false]);
});

const unconfirmed = 'Could not confirm action. Open the chat to check.';

// Each row spoils one field of an otherwise valid notice, so a refusal can only come from that
// field.
test.each<[string, object, 'chat_reply' | 'chat_mute']>([
  ['of someone else', { receiverUid: randomUUID() }, 'chat_mute'],
  ['without a sender', { senderUid: '' }, 'chat_mute'],
  ['with a broken key version', { keyVersion: '1.5' }, 'chat_mute'],
  ['about a message of another person', { senderUid: randomUUID() }, 'chat_reply'],
])('an action %s is refused', async (_, change, operation) => {
  await write('Hello');
  const notice = lastNotice();
  await bob.tasks.runQuickAction(
    { ...notice, data: { ...notice.data, ...change } },
    operation,
    'Hi',
  );
  expect(lastNotice().body).toBe(unconfirmed);
  // Only Ann's "Hello" is there, so the refused reply was not stored.
  expect(await ann.messages.listMessages(chat)).toHaveLength(1);
});

test('without a session a message is still shown, while actions ask to open the chat', async () => {
  // Emptying the token ends only Bob's session; Ann can still write and list messages.
  bob.store.useAppStore.getState().updateUser({ apiSessionToken: '' });
  const id = await write('Hello');
  expect(lastNotice().body).toBe('Hello');
  expect(await ann.messages.listMessages(chat)).toMatchObject([{ id, status: 'delivered' }]);
  await bob.tasks.runQuickAction(lastNotice(), 'chat_reply', 'Hi');
  expect(lastNotice().body).toBe(unconfirmed);
  // A second failed reply must be added to the draft on a new line, not overwrite the first.
  await bob.tasks.runQuickAction(lastNotice(), 'chat_reply', 'Are you there?');
  // Nobody has to type it again.
  expect(await bob.drafts.loadRichDraft(bob.id, chat)).toMatchObject({
    plainText: 'Hi\nAre you there?',
  });
  // A blank reply gets the session error and not one about missing text, which shows that the
  // session is checked first.
  await bob.tasks.runQuickAction(lastNotice(), 'chat_reply', '  ');
  expect(console.warn).toHaveBeenLastCalledWith(
    '[InlineChat] operation failed',
    'chat_reply',
    'Open Orvanta to restore your session',
  );
});
