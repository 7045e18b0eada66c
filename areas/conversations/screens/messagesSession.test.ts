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

function openPlace() {
  const store = createStore(() => ({ rows, isLoading: false, invitations: [] }));
  const place = createMessagesSession({ owner: 'me', store } as unknown as ConversationList, 'all');
  const follow = (link: Partial<ChatLink>) =>
    place.followLink({ conversation: '', person: '', message: '', ...link });
  return { ...place, follow, opened: () => place.store.getState().opened };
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
  const place = openPlace();
  expect(place.follow(link)).toBe(expected !== null);
  expect(place.opened()).toBe(expected);
});

test('a link opens its chat once, and again after the way back', () => {
  const place = openPlace();
  handOff.pendingMessageConvId = choir;
  handOff.pendingMessageId = 'm1';
  expect(place.follow({})).toBe(true);
  expect(place.store.getState()).toMatchObject({ opened: group, targetMessageId: 'm1' });
  expect(handOff).toMatchObject({ pendingMessageConvId: null, pendingMessageId: null });

  // The route forgets its parameters a little later.
  place.follow({ person: 'ann' });
  place.choose(bob);
  expect(place.follow({ person: 'ann' })).toBe(false);
  expect(place.opened()).toBe(bob);
  place.leaveChat();
  expect(place.follow({ person: 'ann' })).toBe(true);
});

test('a reply from a notification stays with its conversation until the chat takes it', () => {
  Object.assign(handOff, { pendingMessageConvId: choir, pendingChatReply: 'Yes' });
  expect(openPlace().follow({})).toBe(true);
  expect(handOff.pendingMessageConvId).toBe(choir);
  handOff.pendingChatReply = null;
});

test('what was shared goes to the chat that was chosen for it, and to no other', () => {
  const place = openPlace();
  const payload = { text: 'Look' } as SharedChatPayload;
  const given = () => {
    const { isSharing, shared } = place.store.getState();
    return isSharing ? shared : null;
  };
  place.choose(ann);
  handOff.pendingSharedChatPayload = payload;
  place.takeShared('1');
  expect(place.store.getState()).toMatchObject({ opened: null, isChoosing: true });
  place.follow({ person: 'ann' });
  expect(given()).toBeNull();
  place.leaveChat();
  place.choose(group);
  expect(given()).toBe(payload);
  place.finishSharing();
  place.leaveChat();
  place.takeShared('1');
  place.choose(bob);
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
