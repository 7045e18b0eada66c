/*
 * Sends photos and a voice note from Ann's phone through the server, and checks what the readers
 * get as well as what the tables and stored files give away. The people, their connections and the
 * two phones are made once and shared by the tests. Their order matters: the first test expects a
 * conversation with exactly one message and one saved row, which the second test adds to.
 */
import type { ChatMessage } from '@/areas/messages/records';
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import type { ChatConversation, ChatSession, ChatState } from '..';

/**
 * Required inside the function, so that these modules load when it is called and not with the
 * imports above. They hold state of their own: mediaSource, for one, keeps its opened files in a
 * map that two phones with the same copy of the module would share.
 */
const loadPhone = () => ({
  ...(require('..') as typeof import('..')),
  ...(require('../messages/collections') as typeof import('../messages/collections')),
  ...(require('../sending/sendMedia') as typeof import('../sending/sendMedia')),
  ...(require('./mediaSource') as typeof import('./mediaSource')),
  ...(require('./voiceNote') as typeof import('./voiceNote')),
  ...(require('@/server/client') as typeof import('@/server/client')),
  ...(require('../keys/envelopes') as typeof import('../keys/envelopes')),
  ...(require('@/platform/storage/files') as typeof import('@/platform/storage/files.memory')),
  groups: require('@/areas/groups/groupService') as typeof import('@/areas/groups/groupService'),
});

const ends: (() => void)[] = [];

async function openPhone(person: Person) {
  const app = await createPhone(person, loadPhone);
  await app.registerThisPhone();
  ends.push(() => void app.supabase.realtime.disconnect());
  return {
    ...app,
    open(conversation: ChatConversation): ChatSession {
      const chat = app.openChat({ me: person.id, conversation });
      // Chats go to the front and connections to the back, so that afterAll closes each chat
      // before it disconnects the phones.
      ends.unshift(chat.close);
      return chat;
    },
  };
}

afterAll(() => {
  for (const end of ends) end();
});

/**
 * The file's content is "bundles" and its name has "Bundles". The searches below heed case: the
 * stored file is searched for the one, the rows for the other.
 */
const photo = { uri: 'data:image/png,bundles', name: 'Bundles.JPG', mimeType: 'image/png' };
const words = 'Both bundles came in today';

let ann: Person;
let bob: Person;
let eve: Person;
let anns: Awaited<ReturnType<typeof openPhone>>;
let bobs: typeof anns;

beforeAll(async () => {
  const names = ['Ann', 'Bob', 'Eve'];
  [ann, bob, eve] = (await Promise.all(names.map(signUpPerson))) as [Person, Person, Person];
  for (const { id } of [bob, eve]) await runDevAction('people/connect', ann.id, id);
  // Eve gets no phone. She is the outsider whose query for Ann's attachment must come back empty,
  // and later a group member who never answers her invitation.
  [anns, bobs] = await Promise.all([openPhone(ann), openPhone(bob)]);
});

test('a photo arrives with its caption, which nobody else can read, and can be saved', async () => {
  const chat = anns.open({ ovUserId: bob.id });
  const received = bobs.open({ ovUserId: ann.id });

  expect(await anns.sendMedia(chat, photo, 'image', words)).toBe(true);
  await until(received, ({ messages }) => messages.length === 1);
  const [message] = received.store.getState().messages;
  expect(message).toMatchObject({ type: 'image', text: words, mediaName: photo.name });
  // Fetched directly, without the app's decryption. The answer must also be ok, or an error page
  // without the word would pass for an encrypted file.
  const stored = await fetch(bobs.storedFileAddress(message ?? {}) ?? '');
  expect([stored.ok, await stored.text()]).toEqual([true, expect.not.stringContaining('bundles')]);
  const address = await bobs.prepareMediaUri(message ?? {});
  expect(await bobs.files.readText(address)).toBe('bundles');

  // Bob can have the message before Ann's phone is done with sending it, so the rows are read only
  // after that.
  await until(chat, ({ messages }) => messages[0]?.status !== 'sending');
  const { data: rows } = await ann.client.from('ov_messages').select('*');
  expect(JSON.stringify(rows)).not.toContain(words);
  expect(JSON.stringify(rows)).not.toContain('Bundles');
  const described = (person: Person) => person.client.from('ov_attachments').select('size_bytes');
  // Bob finds the row, but with no size in it; Eve doesn't even find the row.
  expect([(await described(bob)).data, (await described(eve)).data]).toEqual([
    [{ size_bytes: null }],
    [],
  ]);

  await bobs.saveMessages(received, received.store.getState().messages);
  expect(await bobs.findSavedMessages(received)).toMatchObject([{ text: words }]);
  const saved = await bob.client.from('saved_messages').select('*');
  expect(saved.data).toHaveLength(1);
  expect(JSON.stringify(saved.data)).not.toContain(words);
  expect(JSON.stringify(saved.data)).not.toContain('Bundles');
  expect((await ann.client.from('saved_messages').select('*')).data).toEqual([]);
});

test('of a deleted photo nothing is left: no file, no name, no words in an answer', async () => {
  const [chat, received] = [anns.open({ ovUserId: bob.id }), bobs.open({ ovUserId: ann.id })];
  await anns.sendMedia(chat, photo, 'image', 'The second bundle');
  // Found by its words, as the photo of the test before is in the same conversation.
  const isIt = ({ text }: ChatMessage) => text === 'The second bundle';
  const { messages } = await until(received, (state) => state.messages.some(isIt));
  const message = messages.find(isIt) as ChatMessage;
  // The address and the copy are noted before the deletion, to have something to check once the
  // message no longer leads there.
  const address = bobs.storedFileAddress(message) ?? '';
  const copy = await bobs.prepareMediaUri(message);
  bobs.setReplyTarget(received, message);
  bobs.handleTextChange(received, 'Lovely');
  await bobs.sendText(received);
  // Puts the photo in one more place that has to forget it, beside the list, the quote in the
  // reply and the saved messages. It is set in the store directly, so only Bob's phone has it
  // pinned.
  received.store.setState({ pinnedMessage: message });
  await bobs.saveMessages(received, [message]);
  await until(chat, (state) => state.messages.some(({ text }) => text === 'Lovely'));

  // A localUri that can be read would end prepareMediaUri at once. Without it the file is opened
  // from the server, which leaves a second copy for the deletion to find.
  const own = chat.store.getState().messages.find(isIt) as ChatMessage;
  // As on a phone that hasn't sent it, and has only looked at it.
  const looked = await anns.prepareMediaUri({ ...own, localUri: undefined });
  await anns.handleDelete(chat, own);
  expect((await fetch(address)).ok).toBe(false);
  const { data: left } = await ann.client.from('ov_attachments').select().eq('message_id', own.id);
  // Asked as Bob: Ann gets none of his saved rows anyway, so an empty answer to her would prove
  // nothing.
  const { data: saved } = await bob.client.from('saved_messages').select().eq('message_id', own.id);
  expect([left, saved]).toEqual([[], []]);
  const quoteIn = ({ messages: shown }: ChatState) =>
    shown.find(({ text }) => text === 'Lovely')?.replyTo?.text;
  for (const each of [chat, received]) {
    await until(each, (state) => quoteIn(state) === 'Message deleted');
    // Searching the whole state as text covers the list, the quote and the pinned message in one
    // go.
    expect(JSON.stringify(each.store.getState())).not.toContain('second bundle');
  }
  expect([bobs.files.isReadable(copy), anns.files.isReadable(looked)]).toEqual([false, false]);
});

test('a voice note arrives in a group, without the words that stand for it', async () => {
  const uid = await anns.groups.createGroupAtomic({
    creationToken: `grp_${ann.id}`,
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: [bob.id, eve.id],
  });
  const [invitation] = await bobs.groups.listMyGroupInvitations('pending');
  await bobs.groups.respondToGroupInvitation(invitation?.invitation_id ?? '', true);
  const chat = anns.open({ isGroup: true, uid });
  await until(chat, ({ chatKeyReady }) => chatKeyReady);
  await anns.startVoiceNote(chat);
  // Records for 700 ms; the duration expected below is over 650, which leaves 50 ms for inexact
  // timing.
  await new Promise((resolve) => setTimeout(resolve, 700));
  await anns.stopVoiceNote(chat);
  const { messages } = await until(bobs.open({ isGroup: true, uid }), (state) =>
    state.messages.some(({ type }) => type === 'audio'),
  );
  const note = messages.find(({ type }) => type === 'audio');
  // For a file without a caption, attachmentTextOf gives "audio attachment". Readers must get ""
  // instead.
  expect(note).toMatchObject({ text: '', mediaMime: 'audio/webm' });
  expect(note?.duration).toBeGreaterThan(650);
  // The usual ending for a sound is m4a, so .webm shows that the note's own details have arrived
  // with it.
  expect(await bobs.prepareMediaUri(note ?? {})).toMatch(/\.webm$/);
});
