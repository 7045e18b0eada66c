/*
 * Condenses the pending logins and the user's roles, permissions and status into two lines of
 * text.
 */
import { useAppStore } from '@/store/appStore';
import { pendingLogins } from '../../logins/loginRequests';
import { getUserPermissions } from '../../roles';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useCount } from '../useConsole';

export function SecuritySnapshot() {
  const user = useAppStore((state) => state.user);
  const requests = useCount(pendingLogins);
  const roles = user?.adminRoles?.length ?? 0;
  // Called even when no user is set, so getUserPermissions must return a list in that case too.
  // The roles above fall back to 0 by themselves.
  const permissions = getUserPermissions(user).length;
  const status = (user?.adminStatus || 'none').toUpperCase();
  return (
    <Block title="Mobile Security Dashboard Summary">
      <NoteCard
        title="Security Operations Snapshot"
        notes={[
          `Login Requests: ${requests} · Roles: ${roles}`,
          `Permissions: ${permissions} · Device Status: ${status}`,
        ]}
      />
    </Block>
  );
}
