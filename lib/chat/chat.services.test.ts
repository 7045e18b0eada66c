/*
 * Two people sign up and are connected, each opens a chat with the other, and one sends a text.
 * The test then waits on the chats' stores, since the message and its read status arrive some time
 * after the send. Opened chats gather in a shared list, which is emptied and closed after each
 * test.
 */
import { createPhone } from '@/backend/conformance/phone';
import { type Person, playOutside, signUpPerson } from '@/backend/conformance/services';
import type { ChatSession, ChatState } from '.';

/**
 * A function, so that the chat module is loaded only when this is called.
 */
const loadPhone = () => require('.') as typeof import('.');

const openChats: ChatSession[] = [];

/** Someone's phone, which opens chats with others. */
async function openPhone(person: Person) {
  const chats = await createPhone(person, loadPhone);
  return {
    ...person,
    ...chats,
    chatWith(other: Person) {
      const chat = chats.openChat({ me: person.id, conversation: { ovUserId: other.id } });
      openChats.push(chat);
      return chat;
    },
  };
}

/** Waits until the chat's state is as the test says. */
function until(chat: ChatSession, isSo: (state: ChatState) => boolean): Promise<ChatState> {
  return new Promise((resolve, reject) => {
    const stop = chat.store.subscribe(check);
    const timer = setTimeout(() => {
      stop();
      reject(new Error(`Never came: ${isSo} ${JSON.stringify(chat.store.getState().messages)}`));
    }, 5000);
    function check() {
      if (!isSo(chat.store.getState())) return;
      clearTimeout(timer);
      stop();
      resolve(chat.store.getState());
    }
    // The state may fit already, and then no change might follow. This comes last because a match
    // uses both `stop` and `timer`.
    check();
  });
}

const textsOf = ({ messages }: ChatState) => messages.map(({ text }) => text);

afterEach(() => {
  // `splice(0)` empties the list as it hands out the chats, so a later test doesn't close them
  // again.
  for (const chat of openChats.splice(0)) chat.close();
});

test('a first message reaches the other phone, which tells that it was read', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await playOutside('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const [annsChat, bobsChat] = [anns.chatWith(bob), bobs.chatWith(ann)];
  anns.handleTextChange(annsChat, 'Hello Bob');
  expect(await anns.sendText(annsChat)).toBe(true);
  expect(textsOf(annsChat.store.getState())).toEqual(['Hello Bob']);
  expect(annsChat.store.getState().plainText).toBe('');
  await until(bobsChat, (state) => textsOf(state)[0] === 'Hello Bob');
  await until(annsChat, ({ messages }) => messages[0]?.status === 'read');
});
