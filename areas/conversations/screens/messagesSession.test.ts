import { createStore } from 'zustand/vanilla';

import type { ChatConversation } from '@/areas/chat';
import { type Inbox, inbox, type SharedChatPayload } from '@/navigation/inbox';
import type { ConversationList, ConversationListRow } from '../conversationList';
import { visibleRows } from '../visibleRows';
import { createMessagesSession } from './messagesSession';

const choir = 'c0000000-0000-4000-8000-000000000001';
const newGroup = 'c0000000-0000-4000-8000-000000000002';

const row = (more: Partial<ConversationListRow>): ConversationListRow => ({
  name: '',
  phone: '',
  avatar: null,
  lastMessage: '',
  lastTs: 0,
  ...more,
});
const ann = row({ ovUserId: 'ann', name: 'Ann', phone: '+234 1', unreadCount: 2 });
const bob = row({ ovUserId: 'bob', name: 'Bọ́lá Ɗan', phone: '+2348031112222', archived: true });
const group = row({ uid: choir, name: 'Choir', phone: 'Group chat', isGroup: true });
const rows = [ann, bob, group];
const eve = { ovUserId: 'eve', name: 'Eve' };

function openSession() {
  const store = createStore(() => ({ rows, status: 'ready', invitations: [], privateNews: [] }));
  const session = createMessagesSession(
    { owner: 'me', store } as unknown as ConversationList,
    'all',
  );
  const follow = (request: Partial<Inbox>) => {
    inbox.leave(request);
    session.openPending();
    return session.store.getState().opened;
  };
  return { ...session, follow, opened: () => session.store.getState().opened };
}

beforeEach(inbox.clear);

test.each<[string, Partial<Inbox>, ChatConversation | null]>([
  ['a person', { pendingMessageContactUid: 'ann' }, ann],
  ['a direct conversation', { pendingMessageConvId: 'bob_me' }, bob],
  [
    'a group and who wrote there',
    { pendingMessageConvId: choir, pendingMessageContactUid: 'ann' },
    group,
  ],
  [
    'a group that is not listed yet',
    { pendingMessageConvId: newGroup, pendingMessageContactUid: 'ann' },
    null,
  ],
  ['a person without a conversation', { pendingMessagePerson: eve }, eve],
  ['a person with one', { pendingMessagePerson: { ...eve, ovUserId: 'ann' } }, ann],
  ['nobody known', { pendingMessageContactUid: 'eve' }, null],
  ['nothing', {}, null],
])('a request for %s', (_, request, expected) => {
  expect(openSession().follow(request)).toBe(expected);
});

test('a request opens its chat once, at its message', () => {
  const session = openSession();
  const request = { pendingMessageConvId: choir, pendingMessageId: 'm1' };
  expect(session.follow(request)).toBe(group);
  expect(inbox.look('pendingChatTarget')).toEqual({ conversationId: choir, messageId: 'm1' });
  session.choose(bob);
  expect(inbox.look('pendingChatTarget')).toBeNull();
  expect(session.follow({})).toBe(bob);
  expect(session.follow(request)).toBe(group);
});

test('whoever has gone elsewhere is not led to a chat that comes late', () => {
  const session = openSession();
  session.follow({ pendingMessageConvId: newGroup });
  session.choose(bob);
  session.list.store.setState({ rows: [...rows, row({ uid: newGroup, isGroup: true })] });
  expect(session.follow({})).toBe(bob);
});

test('what was shared goes to the chat that was chosen for it, and to no other', () => {
  const session = openSession();
  const shared = { text: 'Look' } as SharedChatPayload;
  session.choose(ann);
  session.share(shared);
  expect(session.store.getState()).toMatchObject({ opened: null, isChoosing: true });
  session.follow({ pendingMessageContactUid: 'ann' });
  expect(inbox.look('pendingChatReply')).toBeNull();
  session.leaveChat();
  session.choose(group);
  expect(inbox.take('pendingChatReply')).toEqual({ conversationId: choir, text: 'Look' });
  session.leaveChat();
  session.choose(bob);
  expect(inbox.look('pendingChatReply')).toBeNull();
});

const all = { filter: 'all', text: '', showsArchived: false, isChoosing: false } as const;

test.each([
  [{}, [ann, group]],
  [{ showsArchived: true }, rows],
  [{ filter: 'unread' as const }, [ann]],
  [{ filter: 'groups' as const }, [group]],
  [{ filter: 'groups' as const, isChoosing: true }, [ann]],
  [{ text: 'AN' }, [ann]],
  [{ text: 'bola dan ', showsArchived: true }, [bob]],
  [{ text: '0803 111', showsArchived: true }, [bob]],
])('the list shows what %j asks for', (choice, expected) => {
  expect(visibleRows(rows, { ...all, ...choice })).toEqual(expected);
});
