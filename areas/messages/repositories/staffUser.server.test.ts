/*
 * Plays three signed-in people, each on a phone of their own, against the staff repository. A dev
 * action makes the first one a chief before the phones open. Reads and writes from the three
 * phones then show who can appoint and who can see the appointment.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

const openPhone = (person: Person) =>
  createPhone(
    person,
    () =>
      require('@/areas/account/profiles/staffUserRepository') as typeof import('@/areas/account/profiles/staffUserRepository'),
  );

test('chiefs appoint staff, who see their own standing', async () => {
  const [chief, member, stranger] = [
    await signUpPerson('Ann'),
    await signUpPerson('Bob'),
    await signUpPerson('Eve'),
  ];
  await runDevAction('staff/appoint', chief.id);
  const [ann, bob, eve] = [
    await openPhone(chief),
    await openPhone(member),
    await openPhone(stranger),
  ];
  expect(await bob.getCommanderUser(member.id)).toBeNull();
  const record = { uid: member.id, command_center_enabled: true, commander_roles: ['support'] };
  // Postgres uses 42501 for insufficient privilege. Eve sends the very record that the chief sends
  // next, so only the caller differs.
  await expect(eve.upsertCommanderUser(record)).rejects.toMatchObject({ code: '42501' });
  const appointed = await ann.upsertCommanderUser(record);
  expect(appointed).toMatchObject({
    commander_enabled: true,
    commander_status: 'none',
    commander_level: 'none',
    commander_roles: ['support'],
    admin_roles: [],
    metadata: { commandCenterEnabled: true, commanderRoles: ['support'] },
  });
  expect(await bob.getCommanderUser(member.id)).toEqual(appointed);
  // Null, not an error: to Eve, Bob looks the same as before his appointment.
  expect(await eve.getCommanderUser(member.id)).toBeNull();
});
