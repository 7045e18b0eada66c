/*
 * Checks the titles, the number of permissions and their kinds for several sets of roles.
 */
import { countPermissions, getUserPermissions, roleTitles } from './roles';

// The kinds need not add up: ten permissions, of which only two match a kind. An unknown role
// shows its id.
test.each<[string[], titles: string, permissions: number, groups: number[]]>([
  [['finance_admin', 'auditor'], 'Finance Admin, Auditor', 10, [1, 0, 1, 0]],
  [['super_admin'], 'Super Admin', 7, [0, 0, 1, 3]],
  [['super_commander'], 'super_commander', 0, [0, 0, 0, 0]],
  [[], 'No role assigned', 0, [0, 0, 0, 0]],
])('what %j may do', (adminRoles, titles, count, groups) => {
  const user = { uid: '1', ovUserId: '1', adminRoles };
  const permissions = getUserPermissions(user);
  expect([roleTitles(user), permissions.length]).toEqual([titles, count]);
  expect(countPermissions(permissions).map(([, size]) => size)).toEqual(groups);
});
