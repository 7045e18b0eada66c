/*
 * Explains to users why they see the console, by listing their permission counts per group and
 * their roles.
 */
import { useAppStore } from '@/store/appStore';
import { countPermissions, getUserPermissions, roleTitles } from '../../roles';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';

export function PermissionVisibility() {
  const user = useAppStore((state) => state.user);
  const permissions = getUserPermissions(user);
  // Each pair becomes one text, so a group "Users" with 3 shows as "Users: 3". The groups are then
  // joined into a single note.
  const groups = countPermissions(permissions).map(([name, count]) => `${name}: ${count}`);
  return (
    <Block title="Permission Visibility Engine">
      <NoteCard
        title="Commander Permission Summary"
        notes={[`Total Active Permissions: ${permissions.length}`, groups.join('  •  ')]}
      />
      <NoteCard
        title="Why Can I See This Screen?"
        notes={[
          'Access is granted because your commander account has one or more active Ridaviv Ozozaz permissions assigned through role governance.',
          `Role(s): ${roleTitles(user)}`,
        ]}
      />
    </Block>
  );
}
