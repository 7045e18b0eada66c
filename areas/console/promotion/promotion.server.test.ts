/*
 * Tests against a running server who may lead the staff, and how many. Each test first dismisses
 * the chiefs that others left behind, since they would take up the three places. Promotions go
 * through the form, as staff use it, and also directly through `upsertCommanderUser`, which shows
 * that the limit and the role hold without the form's own checks.
 */
import { runDevAction, serverAddress, signUpPerson } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { groupNumber } from '@/base/phoneCountries';

/** Other tests have appointed chiefs as well. */
async function dismissEverybody() {
  const response = await fetch(`${serverAddress()}/dev/staff`);
  const rows = (await response.json()) as { key: string; actions: object }[];
  for (const { key, actions } of rows) {
    // Only rows that offer the action can be dismissed.
    if ('dismiss' in actions) await runDevAction('staff/dismiss', key);
  }
}

async function openPromotion(role: string) {
  const { useAppStore, page, messages, ...phone } = await openStaffPhone(role, () => ({
    ...(require('./promotion') as typeof import('./promotion')),
    ...(require('@/areas/account/profiles/staffUserRepository') as typeof import('@/areas/account/profiles/staffUserRepository')),
    ...(require('@/areas/account/profiles/usersRepository') as typeof import('@/areas/account/profiles/usersRepository')),
    ...(require('@/store/appStore') as typeof import('@/store/appStore')),
  }));
  // `mayPromote` reads the roles from the store, not from the server.
  useAppStore.getState().updateUser({ adminRoles: [role] });
  const form = phone.promotionForm(page);
  return {
    ...phone,
    form,
    async promote(number: string) {
      // The spaces around the note must be gone when it is stored.
      form.setState({ phone: number, note: ' Leads Kano ' });
      await phone.promoteSuperCommanderByPhone(page);
      return messages.at(-1);
    },
  };
}

test('of six promotions at once, three succeed', async () => {
  await dismissEverybody();
  const chief = await openPromotion('super_admin');
  const people = await Promise.all([1, 2, 3, 4, 5, 6].map((count) => signUpPerson(`Ada ${count}`)));
  // A Super Admin is a chief, also without the level of one.
  const standing = { commander_status: 'approved', admin_roles: ['Super_Admin'] };
  // A refusal becomes `false`, so that `Promise.all` waits for all six instead of failing at the
  // first.
  const promote = ({ id: uid }: { id: string }) =>
    chief.upsertCommanderUser({ uid, ...standing }).then(
      () => true,
      () => false,
    );
  const promoted = await Promise.all(people.map(promote));
  // Which three win is left open.
  expect(promoted.filter(Boolean)).toHaveLength(3);
  // Writing them again makes no room for others.
  for (const [place, person] of people.entries()) if (promoted[place]) await promote(person);
  // The three who hold a place succeed again and the other three still fail.
  expect((await Promise.all(people.map(promote))).filter(Boolean)).toHaveLength(3);
});

test('three people at most lead the staff, and only they appoint another one', async () => {
  await dismissEverybody();
  const chief = await openPromotion('super_admin');
  const member = await openPromotion('finance_admin');
  const ada = await signUpPerson('Ada Obi');

  // The role is checked before the number, so even an empty one gets this answer.
  expect(await member.promote('')).toBe('Only Super Commander can promote another Super Commander');
  const standing = { uid: member.id, commander_level: 'super_commander' };
  // PostgreSQL's code for insufficient privilege.
  await expect(member.upsertCommanderUser(standing)).rejects.toMatchObject({ code: '42501' });

  expect(await chief.promote(' ')).toBe('Enter phone number to promote');
  // One digit is missing: a partial match is not enough.
  expect(await chief.promote(ada.phone.slice(0, -1))).toBe(
    'No Orvanta user found with this phone number',
  );
  // As the app shows it.
  expect(await chief.promote(groupNumber(ada.phone))).toBe('Super Commander promoted ✓');
  expect(chief.form.getState()).toEqual({ phone: '', note: '' });
  // The phone and the note were written into `metadata`, but are read back beside the other
  // fields.
  expect(await chief.getCommanderUser(ada.id)).toMatchObject({
    command_center_enabled: true,
    commander_roles: ['super_commander'],
    admin_roles: ['super_admin'],
    promoted_by_uid: chief.id,
    phone: ada.phone,
    promotionNote: 'Leads Kano',
  });
  expect(await chief.getUserProfile(ada.id)).toMatchObject({
    display_name: 'Ada Obi',
    admin_roles: ['super_admin'],
    commander_level: 'super_commander',
  });

  const others = [await signUpPerson('Bola Ade'), await signUpPerson('Chidi Eze')];
  for (const { phone } of others) {
    expect(await chief.promote(phone)).toBe('Super Commander promoted ✓');
  }
  const refusal = 'Super Commander limit reached: maximum 3';
  // Ada leads already, but the form counts the places before it looks for the person.
  expect(await chief.promote(ada.phone)).toBe(refusal);
  const fourth = { commander_level: 'super_commander', commander_status: 'approved' };
  // This skips the form's count, so the refusal comes from the write itself.
  await expect(chief.upsertCommanderUser({ ...fourth, uid: member.id })).rejects.toMatchObject({
    message: refusal,
  });

  const [leaver] = others;
  // Deleting an account frees its place: two remain, and Dayo becomes the third.
  await leaver?.client.from('ov_users').delete().eq('id', leaver.id).throwOnError();
  const { phone } = await signUpPerson('Dayo Bello');
  expect(await chief.promote(phone)).toBe('Super Commander promoted ✓');
});
