/*
 * Checks against a test server that the user in a staff phone's store follows the staff record.
 * The first test changes the record and refreshes the account by hand. The second refreshes only
 * at the start and then relies on the listener to bring the change.
 */
import { runDevAction } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { until, untilListening } from '@/backend/testing/waiting';

test('a promoted chief has the roles by which the server goes', async () => {
  const phone = await openStaffPhone('super_admin', () => ({
    ...(require('./sessionUser') as typeof import('./sessionUser')),
    ...(require('../profiles/staffUserRepository') as typeof import('../profiles/staffUserRepository')),
    store: (require('@/store/appStore') as typeof import('@/store/appStore')).useAppStore,
  }));
  const standing = { admin_roles: ['super_admin'], commander_roles: ['super_commander'] };
  const stored = await phone.getCommanderUser(phone.id);
  // The stored record is spread first, so that only the two role lists are replaced.
  await phone.upsertCommanderUser({ ...stored, ...standing, uid: phone.id });
  await phone.refreshAccount();
  expect(phone.store.getState().user).toMatchObject({
    adminRoles: ['super_admin'],
    commanderRoles: ['super_commander'],
  });
});

test('a dismissed member of the staff loses the console while it is open', async () => {
  const phone = await openStaffPhone('finance_admin', () => ({
    ...(require('./sessionUser') as typeof import('./sessionUser')),
    store: (require('@/store/appStore') as typeof import('@/store/appStore')).useAppStore,
    supabase: (require('@/server/client') as typeof import('@/server/client')).supabase,
  }));
  await phone.refreshAccount();
  const standing = { adminRoles: ['finance_admin'], commandCenterEnabled: true };
  expect(phone.store.getState().user).toMatchObject(standing);

  const end = phone.followStaffRecord(phone.id);
  // A dismissal sent before the phone listens could go unnoticed, and the wait below would never
  // see the console close.
  await untilListening(phone);
  await runDevAction('staff/dismiss', phone.id);
  await until(phone, ({ user }) => user?.commandCenterEnabled === false);
  expect(phone.store.getState().user).toMatchObject({ adminRoles: [], adminStatus: 'none' });
  end();
  void phone.supabase.realtime.disconnect();
});
