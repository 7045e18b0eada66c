/*
 * Tests backups from end to end: take one, change the phone, then restore it by merging or
 * replacing, with export files as the way to another phone. Before each test a fresh owner gets
 * one contact, one call and one chat, and small readers turn what is stored into short lists to
 * compare. The later tests cover refused files, a write that breaks off, the limit on kept backups
 * and the choice of parts.
 */
import { loadLocalCallHistory, upsertLocalCallHistory } from '@/areas/calls/recent/recentCalls';
import { conversationListOf } from '@/areas/conversations/conversationList';
import type { ListedConversation } from '@/areas/conversations/records';
import { conversationListKey } from '@/areas/conversations/storedKeys';
import {
  loadLocalMessages,
  saveLocalMessages,
  upsertLocalMessages,
} from '@/areas/messages/localMessages';
import {
  deleteLocalContact,
  loadDeletedLocalContactOvUserIds,
  loadLocalContacts,
  saveLocalContacts,
  upsertLocalContact,
} from '@/areas/people/contacts/localContacts';
import { markLocalRelationshipTerminated } from '@/areas/people/relationships/terminationCutoffs';
import type { CallRecord } from '@/contract/calls';
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { storedKeys } from '../../storedKeys';
import { portableModules } from './backupModules';
import { previewImportPackage } from './backupPackage';
import { getBackupPreferences, saveBackupPreferences } from './backupPreferences';
import {
  createBackup,
  createExportPackage,
  listBackups,
  restoreBackup,
  restoreImportPackage,
} from './localBackups';

const chat = 'ann_ben';
const ben = { ovUserId: 'ben', name: 'Ben Eze', phone: '+2348030000002' };
const cleo = { ovUserId: 'cleo', name: 'Cleo Obi', phone: '+2348030000003' };
/**
 * The cast lets an id and a time stand for a whole call record.
 */
const callOf = (callId: string, createdAt: number) => ({ callId, createdAt }) as CallRecord;

let people = 0;
let ann = '';
/** Each test has a phone of its own, as far as backups can see. */
beforeEach(async () => {
  // Contacts, calls and messages are stored by owner, so a new name hides what earlier tests
  // saved. The settings in the app store have no owner and are reset instead.
  people += 1;
  ann = `ann ${people}`;
  useAppStore.setState(useAppStore.getInitialState());
  await saveLocalContacts(ann, [ben]);
  await upsertLocalCallHistory(ann, [callOf('first', 1000)]);
  // The queued message matters: merging leaves it queued, while replacing brings it back as
  // failed.
  await saveLocalMessages(ann, chat, [
    { id: 'hello', text: 'Hello', createdAt: 1000, status: 'read' },
    { id: 'secret', text: 'Forget this', createdAt: 2000, status: 'read' },
    { id: 'waiting', text: 'Are you there?', createdAt: 3000, status: 'queued' },
  ]);
});

const namesOf = async (owner: string) => (await loadLocalContacts(owner)).map(({ name }) => name);
const callsOf = async (owner: string) =>
  (await loadLocalCallHistory(owner)).map(({ callId }) => callId);
const textsOf = async (owner: string, conversation = chat) =>
  (await loadLocalMessages(owner, conversation)).map(({ text, status }) => [text, status]);

/**
 * Call this after the backup is made. It adds, renames, edits and deletes, so that merging has
 * something newer to keep and replacing has something to undo. The message 'waiting' is left alone
 * on purpose, as the one that is the same on both sides.
 */
async function changePhone(): Promise<void> {
  await upsertLocalContact(ann, cleo);
  await upsertLocalContact(ann, { ...ben, name: 'Ben, new name' });
  await upsertLocalCallHistory(ann, [callOf('second', 2000)]);
  await upsertLocalMessages(ann, chat, [
    { id: 'hello', text: 'Hello, edited', edited: true, createdAt: 1000, status: 'read' },
    { id: 'secret', text: '', deleted: true, createdAt: 2000, status: 'read' },
    { id: 'later', text: 'Later', createdAt: 4000, status: 'sent' },
  ]);
  await saveLocalMessages(ann, 'ann_cleo', [{ id: 'other', text: 'New chat', createdAt: 5000 }]);
  useAppStore.getState().setCallWaitingSeconds(25);
}

test('merging a backup keeps what is newer on the phone', async () => {
  useAppStore.getState().setCallWaitingSeconds(20);
  useAppStore.getState().setRingtone('harp');
  const { backupId } = await createBackup(ann);
  await changePhone();
  // Back to the initial ringtone, so the phone has no choice of its own here and the merge takes
  // 'harp' from the backup. The waiting time was changed to 25, which is not the initial value, so
  // it wins over the 20 in the backup.
  useAppStore.getState().setRingtone(useAppStore.getInitialState().ringtone);
  await restoreBackup(ann, backupId);

  expect(await namesOf(ann)).toEqual(['Ben, new name', 'Cleo Obi']);
  expect(await callsOf(ann)).toEqual(['second', 'first']);
  expect(await textsOf(ann)).toEqual([
    ['Hello, edited', 'read'],
    ['', 'read'],
    ['Are you there?', 'queued'],
    ['Later', 'sent'],
  ]);
  // This chat began after the backup, and merging must not remove it.
  expect(await textsOf(ann, 'ann_cleo')).toHaveLength(1);
  expect(useAppStore.getState()).toMatchObject({ callWaitingSeconds: 25, ringtone: 'harp' });
});

test('replacing by a backup leaves nothing else', async () => {
  const { backupId } = await createBackup(ann);
  await changePhone();
  const results = await restoreBackup(ann, backupId, 'replace');

  expect(await namesOf(ann)).toEqual(['Ben Eze']);
  expect(await callsOf(ann)).toEqual(['first']);
  // The edit and the deletion are undone, and 'Later' is gone because the backup doesn't have it.
  // The queued message returns as failed.
  expect(await textsOf(ann)).toEqual([
    ['Hello', 'read'],
    ['Forget this', 'read'],
    ['Are you there?', 'failed'],
  ]);
  expect(await textsOf(ann, 'ann_cleo')).toEqual([]);
  // The backup was made with untouched settings, so the 25 set afterwards goes back to the initial
  // 15.
  expect(useAppStore.getState().callWaitingSeconds).toBe(15);
  // The counts are for contacts: the backup brings Ben, the phone had Ben and Cleo before, and
  // only Ben is left after.
  expect(results).toContainEqual({
    key: 'contacts',
    mode: 'replace',
    incomingCount: 1,
    beforeCount: 2,
    afterCount: 1,
  });
});

test('a group that one has left keeps its name on the next phone', async () => {
  const group = '33333333-3333-4333-8333-333333333333';
  const listed = { id: group, type: 'group', isGroup: true, groupName: 'Ikeja Choir' };
  // The listed conversation has just the fields that this test needs, hence the cast through
  // unknown.
  await conversationListKey.of(ann).set([listed as unknown as ListedConversation]);
  await saveLocalMessages(ann, group, [{ id: 'a', sender: ann, text: 'I sing', createdAt: 1000 }]);
  const { backupId } = await createBackup(ann);
  // With the stored list gone, the group's name can only come from the backup.
  await conversationListKey.of(ann).remove();
  await restoreBackup(ann, backupId);

  const list = conversationListOf(ann);
  const end = list.follow();
  // Waits for the first change of the store after follow(), since the rows are not there at once.
  // The test then ends the following, so that it doesn't run on into later tests.
  await new Promise((resolve) => list.store.subscribe(resolve));
  expect(list.store.getState().rows).toMatchObject([
    { uid: group, name: 'Ikeja Choir', lastMessage: 'I sing' },
    { name: 'Ben Eze' },
  ]);
  end();
});

test('a contact that was deleted by mistake comes back', async () => {
  const { backupId } = await createBackup(ann);
  await deleteLocalContact(ann, 'ben');
  await restoreBackup(ann, backupId);
  expect(await namesOf(ann)).toEqual(['Ben Eze']);
  // The deletion is remembered apart from the contacts. Restoring must clear that mark too, or Ben
  // would still count as deleted.
  expect(await loadDeletedLocalContactOvUserIds(ann)).toEqual([]);
});

test('whom one has left since the backup stays away', async () => {
  const { backupId } = await createBackup(ann);
  // This mark is the one difference from the test before: a plain deletion is undone by a restore,
  // an ended relationship is not.
  await markLocalRelationshipTerminated(ann, 'ben');
  await deleteLocalContact(ann, 'ben');
  await restoreBackup(ann, backupId);
  expect(await namesOf(ann)).toEqual([]);
});

test('chats of an earlier account open under the one that the person has now', async () => {
  // Gives three ids in the form of UUIDs, starting with 1, 3 and 2, so that the peer sorts between
  // the earlier account and the present one.
  const [before, now, peer] = ['1', '3', '2'].map(
    (digit) => `${digit.repeat(8)}-1111-4111-8111-111111111111`,
  ) as [string, string, string];
  await saveLocalMessages(before, `${before}_${peer}`, [
    { id: 'own', text: 'From before', senderOvUserId: before, receiverOvUserId: peer, ts: 1 },
  ]);
  const { json } = await createExportPackage(before);
  await restoreImportPackage(now, json);
  // The two ids in a chat's name are in sorted order. The old name has the person first (1…_2…),
  // the new one has the peer first (2…_3…), so a restore that only swapped the id in place would
  // put the messages under a name that nobody opens. The sender changes to the present account as
  // well.
  expect(await loadLocalMessages(now, `${peer}_${now}`)).toMatchObject([
    { text: 'From before', senderOvUserId: now, receiverOvUserId: peer },
  ]);
});

test('an exported file brings everything to a new phone', async () => {
  const { json, backupId, filename } = await createExportPackage(ann);
  expect(filename).toBe(`Orvanta-Export-${backupId}.json`);
  // Exporting also leaves the package among the phone's own backups.
  expect(await listBackups(ann)).toMatchObject([{ backupId }]);
  // The three messages are in one chat, and localMessages counts 1: the preview counts chats here.
  expect(previewImportPackage(json)).toMatchObject({
    backupId,
    ownerUid: ann,
    categories: ['contacts', 'appPreferences', 'callHistory', 'localMessages'],
    contactsCount: 1,
    moduleCounts: { localMessages: 1 },
    warnings: [],
  });

  // Another owner name has nothing stored yet, which makes it as good as an empty phone.
  const newPhone = `${ann}, new phone`;
  await restoreImportPackage(newPhone, json);
  expect(await namesOf(newPhone)).toEqual(['Ben Eze']);
  expect(await callsOf(newPhone)).toEqual(['first']);
  // Only the texts are compared, because the queued message doesn't have to keep its status on the
  // way.
  expect((await textsOf(newPhone)).map(([text]) => text)).toEqual([
    'Hello',
    'Forget this',
    'Are you there?',
  ]);
});

const package1 = { backupId: 'BKP-1', backupVersion: '1.0', createdAt: 1 };
const invalid = 'This file is not a valid Orvanta backup package';

// The last case has good contacts beside damaged messages. It shows that the whole package is
// checked before any part of it is written.
test.each([
  ['an empty file', ' \n', 'Import package is empty'],
  ['half a file', '{"backupId": "BKP-1", "backup', 'Invalid Orvanta import package'],
  ['a file of another app', '{"name": "contacts", "version": 3}', invalid],
  ['a list', '[1, 2]', invalid],
  [
    'a file with one damaged part',
    JSON.stringify({
      ...package1,
      modules: { contacts: { items: [cleo] }, localMessages: { items: 'none' } },
    }),
    invalid,
  ],
])('%s is refused and changes nothing', async (_, text, message) => {
  expect(() => previewImportPackage(text)).toThrow(message);
  // Replacing is the harsher mode: if the contacts were written before the check, Ben would be
  // gone and Cleo in his place.
  await expect(restoreImportPackage(ann, text, 'replace')).rejects.toThrow(message);
  expect(await namesOf(ann)).toEqual(['Ben Eze']);
  // A refused file must not be kept among the imported packages either.
  expect(await keyValue.keys(`orvanta:backup:imported:${ann}`)).toEqual([]);
});

test('a file of an old version has its contacts only at the top', async () => {
  const text = JSON.stringify({ ...package1, backupVersion: '0.9', contacts: [cleo] });
  // A differing version and a missing list of categories give warnings but don't stop the import.
  // The contacts are found at the top level, as there are no modules.
  expect(previewImportPackage(text)).toMatchObject({
    ownerUid: '',
    contactsCount: 1,
    warnings: ['Backup version differs: 0.9', 'No categories list found'],
  });
  await restoreImportPackage(ann, text);
  expect(await namesOf(ann)).toEqual(['Ben Eze', 'Cleo Obi']);
});

test('a backup that breaks off leaves the last good one', async () => {
  const { backupId } = await createBackup(ann);
  // From here until mockRestore, each write to the storage fails, as on a full phone.
  const write = jest.spyOn(keyValue, 'set').mockRejectedValue(new Error('The phone is full.'));
  await expect(createBackup(ann)).rejects.toThrow('The phone is full.');
  write.mockRestore();
  expect(await listBackups(ann)).toMatchObject([{ backupId }]);
  // The listed backup must also be whole: there are four results, one for each part.
  expect(await restoreBackup(ann, backupId)).toHaveLength(4);
});

test('the phone keeps the latest few backups', async () => {
  const clock = jest.spyOn(Date, 'now');
  const created: string[] = [];
  // The clock stands at 1000 to 7000 in turn, so the backups differ in time however fast the loop
  // runs. unshift puts the newest first, the order in which listBackups returns them.
  for (let time = 1; time <= 7; time++) {
    clock.mockReturnValue(time * 1000);
    created.unshift((await createBackup(ann)).backupId);
  }
  clock.mockRestore();
  expect((await listBackups(ann)).map(({ backupId }) => backupId)).toEqual(created.slice(0, 5));
  // Five are kept, those from 7000 down to 3000. created[4] is from 3000, the oldest that can
  // still be restored; created[5] is from 2000 and is gone.
  await restoreBackup(ann, created[4] ?? '');
  await expect(restoreBackup(ann, created[5] ?? '')).rejects.toThrow('Backup not found');
});

test('a backup has the chosen parts', async () => {
  // Nothing has been saved yet for this owner, so all four parts are chosen.
  expect((await getBackupPreferences(ann)).selectedCategories).toHaveLength(4);
  await saveBackupPreferences(ann, { selectedCategories: ['callHistory', 'contacts'] });
  const { categories, modules } = await createBackup(ann);
  // The parts come in the backup's own order, not in the order in which they were chosen.
  expect(categories).toEqual(['contacts', 'callHistory']);
  expect(Object.keys(modules)).toEqual(categories);
});

test('each stored key that names a part of the backup is in one', () => {
  // Keys that take no part in backups add nothing. Duplicates stay in the list, so the test also
  // fails when two stored keys name the same part, or when a part has no stored key.
  const named = storedKeys.flatMap(({ backup }) => backup ?? []);
  expect(named.sort()).toEqual(portableModules.map(({ key }) => key).sort());
});
