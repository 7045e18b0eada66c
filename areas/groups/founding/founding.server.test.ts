/*
 * Plays the founding of a group through the real studio and creation code with several phones. One
 * studio is used throughout, so each attempt carries the same creation token.
 */
import { connect, openPhoneWith } from '@/backend/testing/groupPhones';

const openFounder = (name: string) =>
  openPhoneWith(name, () => ({
    ...(require('./studio') as typeof import('./studio')),
    ...(require('./createGroup') as typeof import('./createGroup')),
  }));

test('a faulty group leads to the step with the fault, and a second attempt makes no second group', async () => {
  const [ann, bob, eve] = await Promise.all([
    openFounder('Ann'),
    openFounder('Bob'),
    openFounder('Eve'),
  ]);
  const studio = ann.openStudio(ann.id);
  const now = studio.store.getState;
  // Name and purpose are both too short here, yet only the name is reported, since its check comes
  // first.
  studio.change({ step: 'review', name: ' A ', purpose: 'No', invitees: [bob.id, eve.id] });
  expect(await ann.createGroup(studio)).toBeNull();
  expect(now()).toMatchObject({ step: 'details', error: expect.stringContaining('Group name') });
  studio.change({ step: 'review', name: ' Choir ' });
  expect(await ann.createGroup(studio)).toBeNull();
  expect(now()).toMatchObject({ step: 'details', error: expect.stringContaining('purpose') });

  // An empty purpose passes, so the input gets past the phone's own checks. The refusal now comes
  // from the creation itself, which leaves the step as it was.
  studio.change({ step: 'review', purpose: '' });
  expect(await ann.createGroup(studio)).toBeNull();
  expect(now()).toMatchObject({ step: 'review', error: 'Bob cannot be invited at the moment.' });

  await connect(ann, bob, eve);
  const group = await ann.createGroup(studio);
  expect(group).toMatchObject({ isGroup: true, name: 'Choir' });
  expect(await bob.groups.listMyGroupInvitations('pending')).toMatchObject([
    { group_name: 'Choir', conversation_id: group?.uid },
  ]);

  // As if its answer had been lost: what was changed since counts for the same group.
  const dan = await openFounder('Dan');
  await connect(ann, dan);
  // Bob is dropped and Dan added. The repeated call returns the same id, takes Bob's invitation
  // back and shows the others the new name.
  studio.change({ name: 'Choir of Ikeja', invitees: [eve.id, dan.id] });
  expect((await ann.createGroup(studio))?.uid).toBe(group?.uid);
  const invited = await Promise.all(
    [bob, eve, dan].map(async ({ groups }) =>
      (await groups.listMyGroupInvitations('pending')).map(({ group_name }) => group_name),
    ),
  );
  expect(invited).toEqual([[], ['Choir of Ikeja'], ['Choir of Ikeja']]);
});
