/*
 * Checks how contacts and conversation records become one sorted list of rows, and how an
 * unchanged row keeps its object from one list to the next. The cases go through rowsOf, which
 * merges the given records with the same two contacts, Ann and Bob, for the owner 'me'.
 */
import { normalizeLocalContact } from '@/areas/people/contacts/contactRecords';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { identityOf, keepSameRows, mergeRows } from './mergeRows';
import type { ListedConversation } from './records';

const me = 'me';

const contact = (ovUserId: string, name: string) =>
  normalizeLocalContact({ ovUserId, name, phone: `+${ovUserId}`, avatar: `${name}.jpg` });
const contacts = [contact('ann', 'Ann'), contact('bob', 'Bob')] as LocalContact[];

const withAnn = { conversation_key: 'ann_me', participants: ['ann', me], lastTs: 5 };
const group = { type: 'group', supabaseId: 'choir', groupName: ' Choir ', lastTs: 5 };

const rowsOf = (...records: object[]) =>
  mergeRows(me, { contacts, records: records as ListedConversation[] });

test.each<[string, object, object]>([
  [
    'a contact keeps name, number and picture',
    { ...withAnn, lastMessage: 'Hello', unread: { me: 2, ann: 7 }, archivedBy: [me] },
    {
      ovUserId: 'ann',
      name: 'Ann',
      phone: '+ann',
      avatar: 'Ann.jpg',
      lastMessage: 'Hello',
      unreadCount: 2,
      archived: true,
      muted: false,
    },
  ],
  ['a title goes before the name', { ...withAnn, title: 'Desk' }, { name: 'Desk', phone: '+ann' }],
  [
    'a stranger is called as the profile says',
    { participants: [me, 'eve'], contactName: 'Eve', contactAvatar: 'eve.jpg', lastTs: 5 },
    { ovUserId: 'eve', name: 'Eve', phone: '', avatar: 'eve.jpg' },
  ],
  [
    'an older record names its other person otherwise',
    { contact_uid: 'eve', unreadCount: { me: 1 }, muted: { me: true }, lastTs: 5 },
    { ovUserId: 'eve', name: 'Contact', unreadCount: 1, muted: true },
  ],
  [
    'an official conversation has a number of its own',
    { ...withAnn, metadata: { authority: 'command_center', vuz: 'VUZ-7' } },
    { phone: 'VUZ-7', vuz: 'VUZ-7', isOfficialVuz: true },
  ],
  ['a group', group, { uid: 'choir', name: 'Choir', phone: 'Group chat', isGroup: true }],
  [
    'a group without a name',
    { isGroup: true, id: 'choir', lastTs: 5 },
    { uid: 'choir', name: 'Unnamed group', groupName: '' },
  ],
])('%s', (_, record, expected) => {
  // The record's lastTs of 5 puts its row ahead of contacts without a conversation, which have 0,
  // so index 0 is the row under test. toMatchObject compares just the fields that a case names.
  expect(rowsOf(record)[0]).toMatchObject(expected);
});

test('the latest comes first, and everybody comes once', () => {
  // Bob's record has 1, the choir 5, and Ann has no record and so 0. The last record names nobody
  // but the owner, so it gets no row although its 9 is the latest.
  const rows = rowsOf({ ...withAnn, participants: ['bob', me], lastTs: 1 }, group, {
    participants: [me],
    lastTs: 9,
  });
  expect(rows.map(identityOf)).toEqual(['choir', 'bob', 'ann']);
  const unresolved = { ...contact('', 'Someone'), ovUserId: '' } as LocalContact;
  expect(mergeRows(me, { contacts: [unresolved], records: [] })).toEqual([]);
});

test('only rows that say something new are new objects', () => {
  const metadata = { vuz: 'VUZ-7' };
  const before = rowsOf({ ...withAnn, metadata }, group);
  // The copied metadata is a new object with equal contents, so this fails if metadata is compared
  // by reference.
  const same = rowsOf({ ...withAnn, metadata: { ...metadata } }, group);
  expect(keepSameRows(before, same)).toBe(before);
  // The old list runs Ann, choir, Bob, as Ann and the choir tie at 5. With 6 the choir moves to
  // the front as a new object, and the other two keep their old ones.
  const [first, second, last] = keepSameRows(
    before,
    rowsOf({ ...withAnn, metadata }, { ...group, lastTs: 6 }),
  );
  expect(second).toBe(before[0]);
  expect(last).toBe(before[2]);
  expect(first).toMatchObject({ uid: 'choir', lastTs: 6 });
});
