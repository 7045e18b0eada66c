/*
 * Checks who sees the console and who counts as a super admin, by changing one property of an
 * approved chief at a time.
 */
import type { SessionUser } from '@/store/appStore';
import { isConsoleEligible, isSuperAdmin } from './consoleAccess';

/**
 * The role is in capitals here, so the first case also shows that letter case doesn't matter.
 */
const chief = {
  uid: '1',
  ovUserId: '1',
  commandCenterEnabled: true,
  adminStatus: 'approved',
  adminRoles: ['SUPER_ADMIN'],
} satisfies SessionUser;

// The columns are the name, the change to the chief, and whether that person sees the console and
// leads it.
test.each<[string, object, boolean, boolean]>([
  ['a chief', {}, true, true],
  ['another role', { adminRoles: ['auditor'] }, true, false],
  ['no role', { adminRoles: [] }, false, false],
  ['roles as a text', { adminRoles: 'super_admin' }, false, false],
  ['a suspended chief', { adminStatus: 'suspended' }, false, false],
  ['"true" as a text', { commandCenterEnabled: 'true' }, false, false],
])('the console and the chief’s part of it, for %s', (_, change, sees, leads) => {
  const user = { ...chief, ...change };
  expect([isConsoleEligible(user), isSuperAdmin(user)]).toEqual([sees, leads]);
});
