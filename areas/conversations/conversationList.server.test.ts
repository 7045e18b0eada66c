/*
 * Runs the conversation list on simulated phones of several people against a test server, and
 * checks what each person's list shows after the others write, read, edit, delete, archive or
 * leave. `openPhone` builds a phone whose list is followed from the start, and `reads` waits until
 * that list shows exactly the given lines. What a phone opens for good goes into `ends`, which is
 * emptied after each test. People have to be connected before they write to each other directly.
 */
import type { ChatConversation, ChatState } from '@/areas/chat';
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import type { ConversationListState } from './conversationList';

/**
 * The app's modules are required in here and imported above as types only, so that `createPhone`
 * decides when they load. Phones with the same modules would also share their state, such as the
 * one list that `conversationListOf` keeps.
 */
const loadPhone = () => ({
  ...(require('./conversationList') as typeof import('./conversationList')),
  ...(require('@/areas/chat') as typeof import('@/areas/chat')),
  ...(require('@/areas/chat/sending/sendMedia') as typeof import('@/areas/chat/sending/sendMedia')),
  ...(require('@/areas/chat/keys/envelopes') as typeof import('@/areas/chat/keys/envelopes')),
  ...(require('@/areas/people/contacts/localContacts') as typeof import('@/areas/people/contacts/localContacts')),
  ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
  ...(require('./readElsewhere') as typeof import('./readElsewhere')),
  ...(require('@/platform/notifications/noticeBoard') as typeof import('@/platform/notifications/noticeBoard')),
  ...(require('./onPhone/deleteConversationsWith') as typeof import('./onPhone/deleteConversationsWith')),
  ...(require('@/areas/people/relationships/terminatedHere') as typeof import('@/areas/people/relationships/terminatedHere')),
  groups: require('@/areas/groups/groupService') as typeof import('@/areas/groups/groupService'),
  supabase: (require('@/server/client') as typeof import('@/server/client')).supabase,
  ...(require('@/platform/app/appState') as typeof import('@/platform/app/appState.memory')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
});

const ends: (() => void)[] = [];

async function openPhone(person: Person) {
  const app = await createPhone(person, loadPhone);
  const list = app.conversationListOf(person.id);
  // Tells the list about the chat as a screen has to. The chat closes before `leave`, because
  // leaving makes the list read this conversation's messages from the phone again.
  const openChat = (conversation: ChatConversation) => {
    const leave = list.enterChat(conversation);
    const chat = app.openChat({ me: person.id, conversation });
    return {
      chat,
      close() {
        chat.close();
        leave();
      },
    };
  };
  // A list that nobody follows updates nothing, so following starts here. At the end the list
  // stops before its connection is cut.
  ends.push(list.follow(), () => void app.supabase.realtime.disconnect());
  return {
    ...person,
    ...app,
    list,
    openChat,
    async write(conversation: ChatConversation, text: string) {
      const { chat, close } = openChat(conversation);
      // A group's text waits for the chat key. A direct text is sent without waiting, which also
      // lets a phone write while it is offline.
      if (chat.isGroup) await until(chat, ({ chatKeyReady }) => chatKeyReady);
      app.handleTextChange(chat, text);
      await app.sendText(chat);
      close();
    },
    // The list listens to the store, so this change alone makes it connect or close its
    // connection.
    goOnline(isOnline: boolean) {
      const { setOnlineSessionState } = app.useAppStore.getState();
      setOnlineSessionState(person.id, person.token, false, isOnline);
    },
  };
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

/** Each row as "name: last message (unread)". */
const linesOf = ({ rows }: ConversationListState) =>
  rows.map(({ name, lastMessage, unreadCount }) =>
    `${name}: ${lastMessage}${unreadCount ? ` (${unreadCount})` : ''}`.trim(),
  );

/**
 * Order counts as well as the words, and no lines at all means an empty list. A row without a last
 * message reads "Bob:", since `linesOf` trims the space after the colon.
 */
const reads = ({ list }: Phone, ...lines: string[]) =>
  until(list, (state) => linesOf(state).join() === lines.join());

const statusOfLast = ({ messages }: ChatState) => messages.at(-1)?.status;

afterEach(() => {
  // `splice(0)` empties the array while handing out its functions, so the next test doesn't end
  // these phones again.
  for (const end of ends.splice(0)) end();
});

test('the list follows what people write and read, with a network and without', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await reads(anns);

  await bobs.write({ ovUserId: ann.id }, 'Hello Ann');
  await reads(bobs, 'Ann: Hello Ann');
  await reads(anns, 'Bob: Hello Ann (1)');
  const { chat, close } = anns.openChat({ ovUserId: bob.id });
  // Opening the chat is enough to clear the count.
  await reads(anns, 'Bob: Hello Ann');

  bobs.goOnline(false);
  await bobs.write({ ovUserId: ann.id }, 'Are you there?');
  // Bob's own list shows his words though they can't leave his phone yet, while Ann's list stays
  // as it was.
  await reads(bobs, 'Ann: Are you there?');
  await reads(anns, 'Bob: Hello Ann');
  anns.handleTextChange(chat, 'Hello Bob');
  await anns.sendText(chat);
  close();
  await reads(anns, 'Bob: Hello Bob');
  bobs.goOnline(true);
  // Ann's answer was written after Bob's waiting text, so it is the last message for him, and the
  // one he hasn't read.
  await reads(bobs, 'Ann: Hello Bob (1)');

  const photo = { uri: 'data:image/png,lace', name: 'Lace.png', mimeType: 'image/png' };
  const sending = anns.openChat({ ovUserId: bob.id });
  await anns.sendMedia(sending.chat, photo);
  // Bob hasn't opened the chat since Ann's answer: that text and the photo make two.
  await reads(bobs, 'Ann: 📷 Image (2)');
  sending.close();
});

test('the words of a new message show, though the answer with their key got lost', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  for (const phone of [anns, bobs]) await phone.registerThisPhone();
  // Ann is offline while Bob writes, so her phone can first ask for the key of this message inside
  // `open`, where the answer gets lost.
  anns.goOnline(false);
  const { chat, close } = bobs.openChat({ ovUserId: ann.id });
  await until(chat, ({ chatKeyReady }) => chatKeyReady);
  bobs.handleTextChange(chat, 'Hello Ann');
  await bobs.sendText(chat);
  // The message has to be at the server before Ann comes online, or there would be nothing for her
  // list to load.
  await until(chat, (state) => statusOfLast(state) === 'sent');
  close();
  const open = async () => {
    anns.goOnline(true);
    await reads(anns, 'Bob: Hello Ann (1)');
  };
  // The row must still end up with the readable text, so one lost answer may not be taken as
  // final.
  await losingAnswers(/ov_crypto_get_my_group_envelope/, open, 1);
  warn.mockRestore();
});

test('what was read on one phone has no notification on the other any more', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  // Two phones of one account: what Ann does on the first has to reach the second through the
  // server.
  const [phone, tablet, bobs] = [await openPhone(ann), await openPhone(ann), await openPhone(bob)];
  ends.push(tablet.followReadChats(ann.id));
  await bobs.write({ ovUserId: ann.id }, 'Hello Ann');
  await reads(tablet, 'Bob: Hello Ann (1)');
  const notice = { id: '', channelId: '', title: 'Bob', body: 'Hello Ann' };
  const timestamp = String(Date.now());
  // The second notice comes from a sender whose chat nobody reads. It shows that the board isn't
  // simply cleared.
  for (const senderUid of [bob.id, 'somebody else']) {
    tablet.addNotice({
      ...{ ...notice, id: senderUid },
      data: { type: 'chat_message', senderUid, timestamp },
    });
  }
  phone.openChat({ ovUserId: bob.id });
  // Two notices were added, so one left means that one was taken away.
  await until({ store: tablet.noticeBoard }, ({ notices }) => notices.length === 1);
});

test('a deleted message leaves the list too, whether its chat was ever opened or not', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const { chat } = bobs.openChat({ ovUserId: ann.id });
  // In the first round Ann's phone has never opened the chat, in the second it has loaded the
  // message there before the deletion.
  for (const isOpened of [false, true]) {
    bobs.handleTextChange(chat, 'Under the mat');
    await bobs.sendText(chat);
    // Compares the text alone, so the unread count plays no part. The second round can wait for
    // the same words, as the deletion notice has replaced them in between.
    await until(anns.list, ({ rows }) => rows[0]?.lastMessage === 'Under the mat');
    if (isOpened) {
      const opened = anns.openChat({ ovUserId: bob.id });
      await until(opened.chat, ({ messages }) => messages.at(-1)?.text === 'Under the mat');
      opened.close();
    }
    // Deleting starts once the message is no longer being sent.
    const { messages } = await until(chat, (state) => statusOfLast(state) !== 'sending');
    await bobs.handleDelete(chat, messages.at(-1)!);
    await until(anns.list, ({ rows }) => rows[0]?.lastMessage === '🚫 Message deleted');
  }
  chat.close();
});

test('an edited message shows its new words, whether its chat was ever opened or not', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const { chat } = bobs.openChat({ ovUserId: ann.id });
  bobs.handleTextChange(chat, 'At six');
  await bobs.sendText(chat);
  await reads(anns, 'Bob: At six (1)');
  await until(chat, (state) => statusOfLast(state) !== 'sending');
  // Takes the message from the store at each call, so a later edit starts from the result of the
  // one before.
  const edit = (words: string) =>
    bobs.saveEdit(chat, chat.store.getState().messages.at(-1)!, words);
  await edit('At seven');
  // The count stays at 1: an edit changes the unread message and adds none.
  await reads(anns, 'Bob: At seven (1)');
  const opened = anns.openChat({ ovUserId: bob.id });
  await until(opened.chat, ({ messages }) => messages.at(-1)?.text === 'At seven');
  await reads(anns, 'Bob: At seven');
  opened.close();
  await edit('At eight');
  // Ann has read the message by now, and new words don't make it unread again.
  await reads(anns, 'Bob: At eight');
  chat.close();
});

test('a setting is no news: an archived chat stays in its place, and comes back', async () => {
  const people = await Promise.all(['Ann', 'Bob', 'Carl'].map(signUpPerson));
  const [anns, bobs, carls] = await Promise.all(people.map(openPhone));
  // `Promise.all` keeps the order of the names. The check is for the types, as a place in an array
  // may be undefined.
  if (!anns || !bobs || !carls) throw new Error('Three people have three phones.');
  for (const other of [bobs, carls]) {
    await runDevAction('people/connect', anns.id, other.id);
    await other.write({ ovUserId: anns.id }, 'Hello');
  }
  // Carl wrote last and comes first, which puts Bob at index 1 for the rest of the test.
  await reads(anns, 'Carl: Hello (1)', 'Bob: Hello (1)');
  const before = anns.list.store.getState().rows[1]?.lastTs;
  for (const archived of [true, false]) {
    const { chat, close } = anns.openChat({ ovUserId: bobs.id });
    // `handleArchiveChat` isn't told which state to set, so the chat must first know the present
    // one: false in the first round, true in the second.
    await until(chat, (state) => state.directArchived !== archived && state.newestChecked);
    await anns.handleArchiveChat(chat);
    close();
    // The list learns of it because closing the chat refreshes the connection.
    await until(anns.list, ({ rows }) => rows[1]?.archived === archived);
  }
  // An unchanged time is what keeps the row in its place.
  expect(anns.list.store.getState().rows[1]).toMatchObject({ name: 'Bob', lastTs: before });
});

test('a relationship takes its conversation along when it ends', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  // Ann saves Bob under a name of her own, so the rows below show whether the list uses the name
  // from her phone.
  await anns.upsertLocalContact(ann.id, { ovUserId: bob.id, name: 'Bobby', phone: bob.phone });
  // A saved contact has a row even before the first message.
  await reads(anns, 'Bobby:');
  // A chat that was only opened has no time.
  const { chat, close } = anns.openChat({ ovUserId: bob.id });
  await until(chat, ({ chatKeyReady }) => chatKeyReady);
  close();
  await until(anns.list, ({ rows }) => rows[0]?.isGroup === false && rows[0].lastTs === 0);
  await bobs.write({ ovUserId: ann.id }, 'Hello');
  await reads(anns, 'Bobby: Hello (1)');
  await anns.deleteLocalContact(ann.id, bob.id);
  // Deleting the contact takes the phone number away, but the row stays and keeps the name that
  // Ann gave.
  await until(anns.list, ({ rows }) => rows[0]?.phone === '' && rows[0].name === 'Bobby');
  // Does what `terminatedContent` does in the app, apart from the notices. It has to be registered
  // before the relationship ends.
  anns.onTerminatedHere(anns.deleteConversationsWith);
  await anns.terminateLocalRelationshipContent(ann.id, bob.id);
  await reads(anns);
});

test('a session that is over leaves the list as it was', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  await bobs.write({ ovUserId: ann.id }, 'Hello');
  await reads(anns, 'Bob: Hello (1)');

  await runDevAction('accounts/end', ann.id);
  // The spy has to be in place before the refresh below, or its warning could pass unnoticed.
  const failure = new Promise((resolve) => {
    jest.spyOn(console, 'warn').mockImplementation((text) => {
      if (/load failed/.test(text)) resolve(text);
    });
  });
  // Becoming active makes the list refresh its connection, now with a session that the server has
  // ended.
  anns.setAppPhase('active');
  await failure;
  // Checked after the failure was reported, so an answer that emptied the rows would show here.
  await reads(anns, 'Bob: Hello (1)');
});

test('an invitation becomes a group, whose messages say who wrote them', async () => {
  const people = await Promise.all(['Ann', 'Bob Ade', 'Carl'].map(signUpPerson));
  const [anns, bobs, carls] = await Promise.all(people.map(openPhone));
  if (!anns || !bobs || !carls) throw new Error('Three people have three phones.');
  // Ann and Carl are each connected to Bob but not to one another, so the group is what brings
  // them together.
  for (const { id } of [anns, carls]) await runDevAction('people/connect', bobs.id, id);
  const uid = await bobs.groups.createGroupAtomic({
    creationToken: `grp_${bobs.id}`,
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: [anns.id, carls.id],
  });
  // A second screen with the list is open, but hidden.
  ends.push(carls.list.follow(), carls.list.pause());
  // Carl's list has two followers and one pause. As 1 is less than 2 it stays live, and his
  // invitation has to arrive like Ann's.
  for (const phone of [anns, carls]) {
    await until(phone.list, ({ invitations }) => invitations[0]?.group_name === 'Choir');
    const [invitation] = phone.list.store.getState().invitations;
    await phone.registerThisPhone();
    await phone.groups.respondToGroupInvitation(invitation?.invitation_id ?? '', true);
    await until(phone.list, ({ invitations }) => !invitations.length);
    // The invitation is replaced by a row for the group, whose first line doesn't count as unread.
    await reads(phone, 'Choir: Group created: Choir');
  }
  // The news of the group, which its chat loads, are no messages.
  const opened = bobs.openChat({ isGroup: true, uid });
  await until(opened.chat, ({ messages }) => messages.length > 0);
  opened.close();
  // Loads the list anew, so the line below holds for what the server reports too and not just for
  // what the chat left on the phone.
  await bobs.list.refreshOnView();
  await reads(bobs, 'Choir: Group created: Choir');
  await anns.upsertLocalContact(anns.id, { ovUserId: bobs.id, name: 'Bob Ade' });
  await bobs.write({ isGroup: true, uid }, 'Tonight at six');
  await reads(bobs, 'Choir: Tonight at six');
  // In the group the writer appears by first name, while the row of the saved contact has the
  // whole name.
  await reads(anns, 'Choir: Bob: Tonight at six (1)', 'Bob Ade:');

  const { chat, close } = anns.openChat({ isGroup: true, uid });
  // Waits for the text, so that it counts as read and the later count starts from zero.
  await until(chat, ({ messages }) => messages.at(-1)?.text === 'Tonight at six');
  await anns.groups.setGroupPersonalPreferences(uid, { muted: true });
  close();
  // Muting happened while the chat was open, and its closing makes the list ask for the setting.
  await until(anns.list, ({ rows }) => rows[0]?.muted === true);

  // Who joins later doesn't read of what was written before.
  const dan = await signUpPerson('Dan');
  await runDevAction('people/connect', bobs.id, dan.id);
  const dans = await openPhone(dan);
  await dans.registerThisPhone();
  await bobs.groups.inviteGroupMember({ conversationId: uid, invitedUserId: dan.id });
  await until(dans.list, ({ invitations }) => invitations[0]?.group_name === 'Choir');
  const [invitation] = dans.list.store.getState().invitations;
  await dans.groups.respondToGroupInvitation(invitation?.invitation_id ?? '', true);
  await reads(dans, 'Choir:');

  // Its messages stay until they are deleted from the phone.
  await bobs.write({ isGroup: true, uid }, 'Ann, goodbye');
  // One, not two: Ann read the earlier message when she opened the chat.
  await reads(anns, 'Choir: Bob: Ann, goodbye (1)', 'Bob Ade:');
  await bobs.groups.removeGroupMember(uid, anns.id);
  // After the removal the row keeps its last message but loses its count.
  await reads(anns, 'Choir: Bob: Ann, goodbye', 'Bob Ade:');
  // Offline, the list has just the phone's own data to go by when the messages are deleted.
  anns.goOnline(false);
  const left = anns.openChat({ isGroup: true, uid });
  await anns.deleteLocalConversationMessages(anns.id, uid);
  // Closing makes the list read the group's messages again, and they are gone, so the row goes
  // too.
  left.close();
  await reads(anns, 'Bob Ade:');
});
