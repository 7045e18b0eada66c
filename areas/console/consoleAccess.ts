import type { SessionUser } from '@/store/appStore';

/** Whether somebody sees the staff's console. What they may do there, the server decides. */
export const isConsoleEligible = (user: SessionUser | null): boolean =>
  user?.commandCenterEnabled === true &&
  user.adminStatus === 'approved' &&
  Array.isArray(user.adminRoles) &&
  user.adminRoles.length > 0;

export const isSuperAdmin = (user: SessionUser | null): boolean =>
  isConsoleEligible(user) &&
  user?.adminRoles?.some((role) => String(role).toLowerCase() === 'super_admin') === true;
