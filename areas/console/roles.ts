import { ADMIN_ROLES, type AdminRole, ROLE_PERMISSION_MAP } from '@/contract/staffRoles';
import type { SessionUser } from '@/store/appStore';

export const notYourRole = 'Your role does not allow this.';

export const hasRole = (
  user: Pick<SessionUser, 'adminRoles'> | null,
  roles: readonly AdminRole[],
): boolean =>
  (user?.adminRoles ?? []).some((own) => roles.some((role) => role === String(own).toLowerCase()));

/** Other roles, of the web console, have no permissions here. */
const permissionsOf = (role: string): readonly string[] =>
  Object.hasOwn(ROLE_PERMISSION_MAP, role)
    ? ROLE_PERMISSION_MAP[role as keyof typeof ROLE_PERMISSION_MAP]
    : [];

export function getUserPermissions(user: Pick<SessionUser, 'adminRoles'> | null): string[] {
  if (!Array.isArray(user?.adminRoles)) return [];
  return [...new Set(user.adminRoles.flatMap(permissionsOf))];
}

export const roleTitles = (user: SessionUser | null): string =>
  (user?.adminRoles ?? [])
    .map((role) => ADMIN_ROLES.find(({ id }) => id === role)?.title ?? role)
    .join(', ') || 'No role assigned';

/** How many permissions of each kind somebody has. They are told apart by the words of their ids. */
export function countPermissions(permissions: readonly string[]) {
  const count = (words: RegExp) => permissions.filter((id) => words.test(id)).length;
  return [
    ['Cofra', count(/wallet|cofra/)],
    ['Verification', count(/verification/)],
    ['Audit', count(/audit/)],
    ['Command', count(/admin|commander/)],
  ] as const;
}
