/*
 * Tests one chat on the phone alone: its drafts, sending and search, as seen through the chat's
 * store. Each test writes to a new peer, while reopening within a test returns to the same
 * conversation, so drafts and messages of other tests don't get in the way. Time is faked, and
 * `open` moves it on a little so that stored content can load.
 */
import { keyValue } from '@/platform/keyValue';
import { handOff } from '../navigation/handOff';
import {
  applySharedPayload,
  type ChatSession,
  handleTextChange,
  openChat,
  searchMessages,
  sendText,
} from '.';

const me = '11111111-1111-4111-8111-111111111111';
let peers = 0;
let chat: ChatSession;

/** Nobody is signed in online here, so that the chat has only the phone. */
const open = () => {
  // The count fills the last group of the id up to twelve digits: 1 gives 000000000001.
  const end = String(peers).padStart(12, '0');
  const ovUserId = `22222222-2222-4222-8222-${end}`;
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
  // Closing comes first, as it may clear a timer that was set on the fake clock.
  chat.close();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('what was written is there again at the next opening, and gone once it is sent', async () => {
  handleTextChange(chat, 'Dear Bob');
  expect(state().draftSaved).toBe(false);
  // The 350 ms until a draft is saved haven't passed, so it is closing that has to save it.
  chat.close();
  await open();
  expect(state()).toMatchObject({ plainText: 'Dear Bob', draftSaved: true });
  // A look changes nothing.
  const writes = jest.spyOn(keyValue, 'remove');
  chat.close();
  expect(writes).not.toHaveBeenCalled();
  await open();
  expect(await sendText(chat)).toBe(true);
  // Long enough for the delayed save after sending, which finds an empty composer and clears the
  // stored draft.
  await jest.advanceTimersByTimeAsync(350);
  chat.close();
  await open();
  expect(state().plainText).toBe('');
  expect(state().messages).toMatchObject([{ text: 'Dear Bob', status: 'queued' }]);
});

test('a reply from a notification and shared text go below the draft of their own chat', async () => {
  handleTextChange(chat, 'Draft');
  Object.assign(handOff, { pendingChatReply: 'Reply', pendingMessageConvId: 'another chat' });
  chat.close();
  await open();
  expect(state().plainText).toBe('Draft');
  // Now the waiting reply belongs to this chat, so the next opening takes it and clears the
  // hand-off.
  handOff.pendingMessageConvId = chat.conversationId;
  chat.close();
  await open();
  const shared = { subject: 'Look', text: ' at this ', uri: '', uris: [], mimeType: '' };
  applySharedPayload(chat, { ...shared, receivedAt: 0 });
  expect(state().plainText).toBe('Draft\nReply\nLook\nat this');
  // One block each for the draft, the reply, the subject and the trimmed text.
  expect(state().document.content).toHaveLength(4);
  expect(handOff.pendingChatReply).toBeNull();
});

test('a message that the phone cannot store shows nonetheless', async () => {
  jest.spyOn(keyValue, 'set').mockRejectedValue(new Error('No space left'));
  handleTextChange(chat, 'Hello');
  expect(await sendText(chat)).toBe(true);
  await jest.advanceTimersByTimeAsync(20);
  expect(state().messages).toMatchObject([{ text: 'Hello', status: 'queued' }]);
});

test('what is typed after the press on send stays, and blanks are not sent', async () => {
  handleTextChange(chat, 'One');
  const sending = sendText(chat);
  // Lets the send get under way before the next text is typed.
  await Promise.resolve();
  handleTextChange(chat, 'Two');
  await sending;
  expect(state().plainText).toBe('Two');
  handleTextChange(chat, ' \n ');
  expect(await sendText(chat)).toBe(false);
  expect(state()).toMatchObject({ plainText: ' \n ', sending: false });
});

test('a search finds messages by their words, whatever the case', async () => {
  for (const text of ['Tea or coffee?', 'TEA', 'Neither']) {
    handleTextChange(chat, text);
    await sendText(chat);
  }
  searchMessages(chat, 'tea');
  expect(state().visibleMessages.map(({ text }) => text)).toEqual(['Tea or coffee?', 'TEA']);
  // The search narrows only `visibleMessages`, and a blank one shows all three again.
  expect(state().messages).toHaveLength(3);
  searchMessages(chat, '  ');
  expect(state().visibleMessages).toHaveLength(3);
});
