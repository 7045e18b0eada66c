/*
 * Tests the contact list through the keyValue store: how records are read, how changes queue up,
 * what happens to deleted or unreadable data, and how several records of one person become one.
 * Changes go through updateLocalContacts, which tells the listeners after a successful write,
 * while deleted ids are kept in a list of their own. The tests share the owner 'me', so the store
 * is emptied before each of them.
 */
import { keyValue } from '@/platform/storage/keyValue';
import {
  deleteLocalContact,
  loadDeletedLocalContactOvUserIds,
  loadLocalContacts,
  normalizeContactPhoneIdentity,
  normalizeLocalContact,
  removeLocalContactForEndedRelationship,
  subscribeToLocalContacts,
  updateLocalContacts,
  upsertLocalContact,
} from './localContacts';
import { mergeContactsByUid } from './mergeContacts';

/**
 * Must be what contactsKey gives for the owner 'me'; otherwise the broken text below would land
 * where nothing reads it.
 */
const key = 'orvanta:contacts:v1:me';

beforeEach(async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  for (const stored of await keyValue.keys('')) await keyValue.remove(stored);
});

// A number gets 234 with or without its leading 0, but one that starts with 00 keeps its zeros and
// gets no country code.
test.each([
  ['0803 123 4567', '2348031234567'],
  ['+234 803-123-4567', '2348031234567'],
  ['8031234567', '2348031234567'],
  ['0031234567', '0031234567'],
  ['00234 803 123 4567', '002348031234567'],
  ['no number', ''],
])('the number %s is known as "%s"', (phone, expected) => {
  expect(normalizeContactPhoneIdentity(phone)).toBe(expected);
});

test('a record becomes the same contact however often it is read', () => {
  const read = (record: unknown) => {
    const contact = normalizeLocalContact(record);
    // upsertLocalContact normalizes whatever it is given, also a contact that was loaded before,
    // so a second pass must change nothing.
    expect(normalizeLocalContact(contact)).toEqual(contact);
    return contact;
  };
  expect(read({ fromPhone: ' 0803' })).toMatchObject({
    ovUserId: '',
    name: 'Orvanta User',
    phone: ' 0803',
    localMetadata: { identityStatus: 'unresolved', preservedLegacyKey: '0803' },
  });
  expect(read({ uid: 'old' })).toMatchObject({
    ovUserId: 'old',
    localMetadata: { identityStatus: 'unresolved', legacyUid: 'old' },
  });
  expect(read({ ovUserId: 'ann', localMetadata: { mood: 'fine' } })).toMatchObject({
    localMetadata: { identityStatus: 'canonical', mood: 'fine' },
  });
  expect(normalizeLocalContact({ avatar: 'a.jpg' })).toBeNull();
});

test('each change gets the list of the one before, also when that one fails', async () => {
  const heard = jest.fn();
  const end = subscribeToLocalContacts('me', heard);
  // Nothing awaits this change before the upserts start, so they queue behind it and its error
  // must not hold them up.
  const failing = updateLocalContacts('me', () => {
    throw new Error('Not today');
  });
  const ids = ['ann', 'bob', 'carl'];
  const writes = ids.map((ovUserId) => upsertLocalContact('me', { ovUserId }));
  await expect(failing).rejects.toThrow('Not today');
  await Promise.all(writes);
  expect((await loadLocalContacts('me')).map(({ ovUserId }) => ovUserId)).toEqual([
    'carl',
    'bob',
    'ann',
  ]);
  // Three calls and not four, because a failing change throws before updateLocalContacts reaches
  // the listeners.
  expect(heard).toHaveBeenCalledTimes(3);
  end();
});

test('a list that cannot be read is put aside, and goes on empty', async () => {
  await keyValue.set(key, '[{"ovUserId":"ann"');
  expect(await loadLocalContacts('me')).toEqual([]);
  await upsertLocalContact('me', { ovUserId: 'bob' });
  expect(await loadLocalContacts('me')).toHaveLength(1);
  expect(await keyValue.get(`unreadable:${key}`)).toBe('[{"ovUserId":"ann"');
});

test('only a contact that its person deletes stays hidden', async () => {
  const ann = { ovUserId: 'ann', phone: '08031234567' };
  await upsertLocalContact('me', ann);
  // The number alone would not replace the old entry, as the next test shows; historicalOvUserId
  // does.
  await upsertLocalContact('me', {
    ovUserId: 'new ann',
    phone: '+2348031234567',
    localMetadata: { historicalOvUserId: 'ann' },
  });
  expect(await loadLocalContacts('me')).toMatchObject([{ ovUserId: 'new ann' }]);
  expect(await deleteLocalContact('me', 'new ann', ann.phone)).toEqual([]);
  expect(await loadDeletedLocalContactOvUserIds('me')).toEqual(['new ann']);
  await removeLocalContactForEndedRelationship('me', 'new ann');
  expect(await loadDeletedLocalContactOvUserIds('me')).toEqual([]);
});

test('the next owner of a number replaces no friend who had it', async () => {
  const phone = '08031234567';
  await upsertLocalContact('me', { ovUserId: 'friend', name: 'Ann', phone });
  await upsertLocalContact('me', { ovUserId: 'next owner', name: 'Bob', phone });
  const both = [{ ovUserId: 'friend' }, { ovUserId: 'next owner' }];
  expect(mergeContactsByUid(await loadLocalContacts('me'))).toMatchObject(both);
  expect(await deleteLocalContact('me', 'next owner', phone)).toMatchObject([both[0]]);
});

test('merging keeps the id that is known for sure, and the last thing said of each field', () => {
  const phone = '08031234567';
  const unresolved = { phone, name: 'Ann', localMetadata: { identityStatus: 'unresolved' } };
  const canonical = { ovUserId: 'ann', phone: '+2348031234567', avatar: 'ann.jpg' };
  const merged = { ovUserId: 'ann', name: 'Ann', avatar: 'ann.jpg' };
  expect(mergeContactsByUid([unresolved, canonical])).toMatchObject([merged]);
  // The second record has no ovUserId. It finds 'ann' by the number and must leave that confirmed
  // id in place.
  expect(mergeContactsByUid([canonical, { ...unresolved, uid: 'old' }])).toMatchObject([merged]);

  // A number can pass from one person to another.
  const people = [
    { ovUserId: 'bob', name: 'Bob', phone },
    { ovUserId: 'bob', phone: '08039999999' },
    { ovUserId: 'ann', name: 'Ann', phone },
    { name: 'Ann' },
  ];
  const idsOf = (records: object[]) => mergeContactsByUid(records).map(({ ovUserId }) => ovUserId);
  // Bob's second record moves his entry to a new number, so Ann's record finds the old one free.
  // The record with just a name has no id or number to match and stays apart.
  expect(idsOf(people)).toEqual(['ann', '', 'bob']);
  const [bob, , ann] = people;
  // Here Bob still has the number when Ann's record comes, and two confirmed ids on one number
  // give two entries.
  expect(idsOf([{ ...bob }, { ...ann }, { ovUserId: 'bob', name: 'Bob' }])).toEqual(['ann', 'bob']);
});
