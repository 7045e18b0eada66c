/*
 * Checks that saving under an existing code renames that member instead of adding a third one.
 */
import { untilSo } from '@/backend/testing/waiting';
import { openBusiness } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

const load = () => require('./staff') as typeof import('./staff');

test('whoever types a member’s code changes them, also one that the app gave', async () => {
  const { workspace, ...phone } = await openWorkspacePhone(
    await openBusiness('Folake Couture'),
    'business',
    load,
  );
  await untilSo(() => phone.staffLoader.hasLoaded(workspace));
  const members = () => phone.staff.of(workspace).staffProfiles;
  const save = (name: string, code = '') => {
    phone.editStaffForm(workspace, { name, code });
    return phone.saveStaffProfile(workspace);
  };
  await save('Musa');
  await save('Bisi');
  // The first member was saved without a code, so this is the short one from `newCode`, which
  // differs from the longer id. It is found only because `saveStaffProfile` compares both.
  const code = members().find(({ name }) => name === 'Musa')?.code ?? '';
  await save('Musa Bello', String(code));
  const names = members().map(({ name }) => name);
  expect(names.sort()).toEqual(['Bisi', 'Musa Bello']);
});
