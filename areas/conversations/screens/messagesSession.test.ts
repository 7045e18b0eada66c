import { createStore } from 'zustand/vanilla';

import { handOff, type SharedChatPayload } from '@/navigation/handOff';
import type { ChatLink } from '../chatLink';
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

function openSession() {
  const store = createStore(() => ({ rows, isLoading: false, invitations: [] }));
  const session = createMessagesSession(
    { owner: 'me', store } as unknown as ConversationList,
    'all',
  );
  const follow = (link: Partial<ChatLink>) =>
    session.followLink({ conversation: '', person: '', message: '', ...link });
  return { ...session, follow, opened: () => session.store.getState().opened };
}

beforeEach(() => {
  handOff.pendingMessageConvId = handOff.pendingMessageId = null;
  handOff.pendingSharedChatPayload = null;
});

test.each<[string, Partial<ChatLink>, ConversationListRow | null]>([
  ['a person', { person: 'ann' }, ann],
  ['a direct conversation', { conversation: 'bob_me' }, bob],
  ['a group and who wrote there', { conversation: choir, person: 'ann' }, group],
  ['a group that is not listed yet', { conversation: newGroup, person: 'ann' }, null],
  ['nobody known', { person: 'eve' }, null],
  ['nothing', {}, null],
])('a link to %s', (_, link, expected) => {
  const session = openSession();
  expect(session.follow(link)).toBe(expected !== null);
  expect(session.opened()).toBe(expected);
});

test('a link opens its chat once, and again after the way back', () => {
  const session = openSession();
  handOff.pendingMessageConvId = choir;
  handOff.pendingMessageId = 'm1';
  expect(session.follow({})).toBe(true);
  expect(session.store.getState()).toMatchObject({ opened: group, targetMessageId: 'm1' });
  expect(handOff).toMatchObject({ pendingMessageConvId: null, pendingMessageId: null });

  // The route forgets its parameters a little later.
  session.follow({ person: 'ann' });
  session.choose(bob);
  expect(session.follow({ person: 'ann' })).toBe(false);
  expect(session.opened()).toBe(bob);
  session.leaveChat();
  expect(session.follow({ person: 'ann' })).toBe(true);
});

test('a reply from a notification stays with its conversation until the chat takes it', () => {
  Object.assign(handOff, { pendingMessageConvId: choir, pendingChatReply: 'Yes' });
  expect(openSession().follow({})).toBe(true);
  expect(handOff.pendingMessageConvId).toBe(choir);
  handOff.pendingChatReply = null;
});

test('what was shared goes to the chat that was chosen for it, and to no other', () => {
  const session = openSession();
  const payload = { text: 'Look' } as SharedChatPayload;
  const given = () => {
    const { isSharing, shared } = session.store.getState();
    return isSharing ? shared : null;
  };
  session.choose(ann);
  handOff.pendingSharedChatPayload = payload;
  session.takeShared('1');
  expect(session.store.getState()).toMatchObject({ opened: null, isChoosing: true });
  session.follow({ person: 'ann' });
  expect(given()).toBeNull();
  session.leaveChat();
  session.choose(group);
  expect(given()).toBe(payload);
  session.finishSharing();
  session.leaveChat();
  session.takeShared('1');
  session.choose(bob);
  expect(given()).toBeNull();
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
