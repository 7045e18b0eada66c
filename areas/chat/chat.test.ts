/*
 * Drives a chat through its public functions and checks both its store and what the phone keeps.
 * Before each test a chat with a fresh peer is opened under fake timers, so delayed work runs only
 * when a test moves the clock. Many tests write something, close the chat and open it again,
 * because the new session then has to get its state from storage. Others replace storage calls
 * with slow or failing ones to see what becomes of text on its way from the composer to the
 * message list.
 */
import type { GroupMembershipState } from '@/areas/groups/records';
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { loadRichDraft } from '@/areas/richText';
import { encryptGroupText, generateGroupKey } from '@/base/crypto';
import { inbox } from '@/navigation/inbox';
import { keyValue } from '@/platform/storage/keyValue';
import {
  type ChatSession,
  handleTextChange,
  headerStatusLabel,
  loadUntilMessage,
  openChat,
  searchMessages,
  sendText,
  setReplyTarget,
} from './';
import { addKey, openKeyRing } from './keys/keyRing';
import { storeKey } from './keys/keyStorage';
import { receiveRows } from './messages/receiveRows';

const me = '11111111-1111-4111-8111-111111111111';
/**
 * Counts up before each test, so that no test finds the drafts or messages an earlier one stored
 * for its peer.
 */
let peers = 0;
let chat: ChatSession;

/** Without a session, so that the chat uses only the phone. */
const open = () => {
  // Fills the last group of the UUID to twelve digits: 7 becomes 000000000007.
  const end = String(peers).padStart(12, '0');
  const ovUserId = `22222222-2222-4222-8222-${end}`;
  // Assigned before any waiting, so a caller that does not await the result can already type into
  // the new chat.
  chat = openChat({ me, conversation: { ovUserId, name: 'Bob' } });
  return jest.advanceTimersByTimeAsync(20);
};
const state = () => chat.store.getState();

beforeEach(() => {
  peers += 1;
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  return open();
});
afterEach(() => {
  // Closes while timers and mocks are still in place, so that closing runs under the same
  // conditions as the test.
  chat.close();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('what was written is there again at the next opening, and gone once it is sent', async () => {
  handleTextChange(chat, 'Dear Bob');
  expect(state().draftSaved).toBe(false);
  // No time passes between typing and closing, so the draft survives only if closing stores what
  // is still unsaved.
  chat.close();
  await open();
  expect(state()).toMatchObject({ plainText: 'Dear Bob', draftSaved: true });
  // Opening it writes nothing.
  const writes = jest.spyOn(keyValue, 'remove');
  chat.close();
  expect(writes).not.toHaveBeenCalled();
  await open();
  expect(await sendText(chat)).toBe(true);
  await jest.advanceTimersByTimeAsync(350);
  chat.close();
  await open();
  expect(state().plainText).toBe('');
  // Without a session the message cannot leave the phone, so it remains queued.
  expect(state().messages).toMatchObject([{ text: 'Dear Bob', status: 'queued' }]);
});

test('what comes and is quoted before the members of its group is stored with its sender’s name', async () => {
  // The chat from the setup is closed here because the variable is about to be replaced, and the
  // teardown closes only the latest one.
  chat.close();
  const uid = `33333333-3333-4333-8333-${String(peers).padStart(12, '0')}`;
  chat = openChat({ me, conversation: { isGroup: true, uid } });
  const membershipState = { member_status: 'active' } as GroupMembershipState;
  // Set by hand, as no session can supply them. The member list is left out, which is why Bob's
  // name is still unknown when his message arrives.
  chat.store.setState({ membershipChecked: true, membershipState, chatKeyReady: true });
  await jest.advanceTimersByTimeAsync(20);
  const row = { id: 'hello', sender_user_id: 'bob', text: 'Hello', ts: Date.now() };
  await receiveRows(chat, [row], () => true);
  setReplyTarget(chat, state().messages[0] ?? null);
  handleTextChange(chat, 'Hi');
  expect(await sendText(chat)).toBe(true);
  // Reads storage and not the store, since the names have to reach the saved message and the quote
  // saved inside the answer.
  const storedNames = async () => {
    const [hello, answer] = await loadLocalMessages(me, uid);
    return [hello?.senderName, answer?.replyTo?.senderName];
  };
  // The list of conversations and the quote would say so.
  expect(await storedNames()).toEqual([undefined, undefined]);
  const bob = { membership_id: '1', user_id: 'bob', display_name: 'Bob', photo_url: null };
  // The test only changes the store; the chat has to notice the new members and rewrite both
  // stored messages itself.
  chat.store.setState({ groupMembers: [{ ...bob, group_role: 'member' }] });
  await jest.advanceTimersByTimeAsync(20);
  expect(await storedNames()).toEqual(['Bob', 'Bob']);
});

test('what is written before the draft has been read is kept as well', async () => {
  chat.close();
  // Not awaited, so the text is typed while the stored draft is still being read. That read finds
  // nothing and must not empty the composer.
  const opening = open();
  handleTextChange(chat, 'Early');
  await opening;
  chat.close();
  await open();
  expect(state().plainText).toBe('Early');
});

test('a draft stays until the message that was made of it is stored', async () => {
  handleTextChange(chat, 'Dear Bob');
  await jest.advanceTimersByTimeAsync(350);
  let store = () => {};
  // The promise is created once and its executor runs at once, so every write waits on the same
  // promise and one call of store releases them all.
  const set = jest.spyOn(keyValue, 'set').mockReturnValue(
    new Promise((resolve) => {
      store = resolve;
    }),
  );
  const sending = sendText(chat);
  await jest.advanceTimersByTimeAsync(1000);
  const draft = () => loadRichDraft(me, chat.conversationId);
  expect(await draft()).toMatchObject({ plainText: 'Dear Bob' });
  // Real writes come back before the waiting one is released, so that whatever follows it reaches
  // storage.
  set.mockRestore();
  store();
  await sending;
  // Moves no time, but lets pending promises and timers that are due finish, so the draft's
  // removal is done before the check.
  await jest.advanceTimersByTimeAsync(0);
  expect(await draft()).toBeNull();
});

test('a reply from a notification and shared text go below the draft of their own chat', async () => {
  handleTextChange(chat, 'Draft');
  const { conversationId } = chat;
  inbox.leave({ pendingChatReply: { conversationId: 'another chat', text: 'Reply' } });
  chat.close();
  await open();
  expect(state().plainText).toBe('Draft');
  // Arrives while the chat is open, which is then closed and opened again. The reply must still
  // appear just once.
  inbox.leave({ pendingChatReply: { conversationId, text: 'Reply' } });
  chat.close();
  await open();
  // The chat may still be open in the background.
  inbox.leave({ pendingChatReply: { conversationId, subject: 'Look', text: ' at this ' } });
  // Subject and text each get a line of their own, and the blanks around the text are trimmed.
  expect(state().plainText).toBe('Draft\nReply\nLook\nat this');
  expect(state().document.content).toHaveLength(4);
  expect(inbox.look('pendingChatReply')).toBeNull();
});

test('words that can neither be stored nor sent stay in the composer', async () => {
  const set = jest.spyOn(keyValue, 'set').mockRejectedValue(new Error('No space left'));
  handleTextChange(chat, 'Hello');
  const sending = sendText(chat);
  // Lets a single microtask pass, so the next words are typed while the send is still under way.
  await Promise.resolve();
  handleTextChange(chat, 'and');
  expect(await sending).toBe(false);
  // The failed text returns above what was typed meanwhile, and no message is left in the list.
  expect(state()).toMatchObject({ plainText: 'Hello\nand', messages: [] });
  set.mockRestore();
  await jest.advanceTimersByTimeAsync(350);
  chat.close();
  await open();
  expect(state()).toMatchObject({ plainText: 'Hello\nand', messages: [] });
});

test('a slow phone keeps what it could not store at once', async () => {
  // Keeps the real function before the spy replaces it; calling it by name inside the mock would
  // call the mock again.
  const set = keyValue.set.bind(keyValue);
  jest.spyOn(keyValue, 'set').mockImplementation(async (...entry) => {
    await new Promise((resolve) => setTimeout(resolve, 6000));
    return set(...entry);
  });
  handleTextChange(chat, 'Slowly');
  const sending = sendText(chat);
  // Each write takes six seconds, so this leaves room for ten in a row.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(await sending).toBe(true);
  expect(state()).toMatchObject({
    plainText: '',
    messages: [{ text: 'Slowly', status: 'queued' }],
  });
});

test('what is typed after the press on send stays, and blanks are not sent', async () => {
  handleTextChange(chat, 'One');
  const sending = sendText(chat);
  await Promise.resolve();
  handleTextChange(chat, 'Two');
  await sending;
  expect(state().plainText).toBe('Two');
  handleTextChange(chat, ' \n ');
  expect(await sendText(chat)).toBe(false);
  expect(state()).toMatchObject({ plainText: ' \n ', sending: false });
});

test('a pasted list of thousands of lines is sent', async () => {
  const list = Array.from({ length: 3000 }, (_, index) => `Item ${index}`).join('\n');
  handleTextChange(chat, list);
  expect(await sendText(chat)).toBe(true);
  expect(state().messages.at(-1)?.plainText).toBe(list);
});

test('a search finds messages by their words, whatever the case', async () => {
  for (const text of ['Tea or coffee?', 'TEA', 'Neither']) {
    handleTextChange(chat, text);
    await sendText(chat);
  }
  searchMessages(chat, 'tea');
  expect(state().visibleMessages.map(({ text }) => text)).toEqual(['Tea or coffee?', 'TEA']);
  expect(state().messages).toHaveLength(3);
  // A blank query counts as no search and shows everything again.
  searchMessages(chat, '  ');
  expect(state().visibleMessages).toHaveLength(3);
});

/** Opens the chat again, with these messages in storage and none in memory. */
async function reopenWith(messages: MessageInput[]) {
  chat.close();
  await upsertLocalMessages(me, chat.conversationId, messages);
  // Writing to three other conversations pushes this one out of memory, so opening it has to read
  // storage.
  for (const other of ['x', 'y', 'z']) await upsertLocalMessages(me, other, [{ id: 'any' }]);
  await open();
}

test('a long chat draws only what looks different when a message is sent, and finds its oldest one', async () => {
  const message = { type: 'text', status: 'read' as const, senderOvUserId: me };
  await reopenWith(
    Array.from({ length: 400 }, (_, ts) => ({ ...message, id: `m${ts}`, text: `${ts}`, ts })),
  );
  const { messages: before } = state();
  // Only the latest 40 of the 400 messages are loaded at first: 400 - 40 = 360.
  expect(before[0]?.id).toBe('m360');
  addKey(await openKeyRing(chat), 2, generateGroupKey());
  handleTextChange(chat, 'New');
  const drawn = new Set<ChatMessage>();
  // Skips the 40 messages already shown. The set compares by identity, so each new object for the
  // sent message counts as one drawing.
  chat.store.subscribe(({ messages }) => messages.slice(40).forEach((one) => drawn.add(one)));
  await sendText(chat);
  await jest.advanceTimersByTimeAsync(20);
  expect([...drawn].map(({ status }) => status)).toEqual(['sending', 'queued']);
  const { messages } = state();
  expect(messages).toHaveLength(41);
  // Compares identity, not content: an equal copy would fail too, as it would be drawn again.
  expect(before.filter((shown, index) => shown !== messages[index])).toEqual([]);
  // This message lies far before the loaded ones, so older history has to be read until it turns
  // up. An unknown id has to end in false once the history runs out.
  expect(await loadUntilMessage(chat, 'm3')).toBe(true);
  expect(await loadUntilMessage(chat, 'unknown')).toBe(false);
});

test('what waits stands where it will be once it has been sent', async () => {
  const message = { type: 'text', senderOvUserId: me };
  const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000;
  await reopenWith([
    { ...message, id: 'deleted', status: 'queued', deleted: true, ts: minutesAgo(10) },
    { ...message, id: 'w1', status: 'queued', ts: minutesAgo(9) },
    { ...message, id: 'w2', status: 'queued', ts: minutesAgo(8) },
    { ...message, id: 's1', status: 'sent', ts: minutesAgo(2) },
    { ...message, id: 's2', status: 'sent', ts: minutesAgo(0.5) },
    { ...message, id: 'w3', status: 'queued', ts: minutesAgo(0) },
  ]);
  // The messages waiting for 9 and 8 minutes move below the one sent 2 minutes ago, yet stay above
  // the one sent half a minute ago. The deleted one keeps its place by time.
  expect(state().messages.map(({ id }) => id)).toEqual(['deleted', 's1', 'w1', 'w2', 's2', 'w3']);
});

test('on a phone whose clock is behind, a new message still stands last', async () => {
  const sent = { type: 'text', senderOvUserId: me, status: 'sent' as const };
  await reopenWith(
    Array.from({ length: 60 }, (_, index) => ({
      ...sent,
      id: `m${index}`,
      ts: Date.now() + index,
    })),
  );
  // Three days back, so the new message gets an earlier time than all sixty stored ones and
  // sorting by time alone would put it first.
  jest.setSystemTime(Date.now() - 3 * 86_400_000);
  handleTextChange(chat, 'New');
  await sendText(chat);
  expect(state().messages.at(-1)?.text).toBe('New');
});

test('a word for presence that only another phone knows says nothing', () => {
  // On a plain object this key yields the prototype and not undefined, so a simple table lookup
  // would not fall back to the default label.
  const presence = { ovUserId: 'bob', uid: 'bob', status: '__proto__' };
  expect(headerStatusLabel(chat, presence)).toBe('Offline');
});

test('once its key has come, a message can be read wherever it is quoted', async () => {
  const key = generateGroupKey();
  const unread = (id: string, text: string) => ({
    id,
    ts: id === 'question' ? 1 : 2,
    text: '[Unable to decrypt message]',
    encryptedText: encryptGroupText(text, key),
    metadata: { key_version: 2 },
  });
  // The quote holds only the placeholder and no encrypted text, so its words have to come from the
  // decrypted question.
  const replyTo = { id: 'question', text: '[Unable to decrypt message]' };
  // With the network failing, the key can come only from the phone's own storage.
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('fetch failed'));
  await reopenWith([unread('question', 'Tea?'), { ...unread('answer', 'Yes'), replyTo }]);
  await storeKey(chat, 2, key);
  // Nothing here asks for the messages again; the open chat has to decrypt them itself within
  // these twenty seconds.
  await jest.advanceTimersByTimeAsync(20_000);
  expect(state().messages).toMatchObject([
    { text: 'Tea?' },
    { text: 'Yes', replyTo: { text: 'Tea?' } },
  ]);
});
