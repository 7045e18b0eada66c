/*
 * Draws one member of the group with picture, name and role, and beside them what the person using
 * the app may do. MemberActions weighs that person's own role against the member's and hands a
 * press to changeGroupMemberRole or removeMemberFromGroup. Progress is read from the group's tasks
 * under the member's user id, so it shows in that member's row alone.
 */
import { StyleSheet, View } from 'react-native';

import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { useTaskOf } from '@/store/useTask';
import { Badge } from '@/ui/Badge';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { Spinner } from '@/ui/Spinner';
import { spacing } from '@/ui/theme';
import { changeGroupMemberRole, removeMemberFromGroup } from '../../info/memberActions';
import { ownRole } from '../../openGroup';
import type { GroupMemberRow } from '../../records';
import { useGroup, useOpenGroup } from './groupContext';

/**
 * Looked up by group_role; a role without an entry is shown as MEMBER. `as const` keeps the tones
 * as literal types instead of plain strings.
 */
const badges = {
  owner: { label: 'OWNER', tone: 'accent' },
  administrator: { label: 'ADMIN', tone: 'warning' },
  member: { label: 'MEMBER', tone: 'neutral' },
} as const;

export function MemberRow({ member }: { member: GroupMemberRow }) {
  const { me } = useOpenGroup();
  const { user_id, display_name, photo_url, group_role } = member;
  const name = display_name || 'Orvanta Member';
  return (
    <ListRow
      title={name}
      leading={<PersonAvatar name={name} uid={user_id} avatar={photo_url ?? undefined} />}
      trailing={<MemberActions member={member} name={name} />}
    >
      <View style={styles.badges}>
        <Badge {...(badges[group_role] ?? badges.member)} />
        {user_id === me && <Badge label="YOU" />}
      </View>
    </ListRow>
  );
}

/** What this person may do with the member: the owner more than administrators. */
function MemberActions({ member, name }: { member: GroupMemberRow; name: string }) {
  const group = useOpenGroup();
  const mine = useGroup(ownRole);
  const { isBusy } = useTaskOf(group.tasks, member.user_id);
  const isAdministrator = member.group_role === 'administrator';
  // Nobody can remove the owner, not even the owner. The owner can remove anyone else. An
  // administrator can remove members but no administrators, which also rules out their own row.
  // With another role of one's own the result is false.
  const canRemove =
    member.group_role !== 'owner' &&
    (mine === 'owner' || (mine === 'administrator' && !isAdministrator));
  // Comes before the check of rights, so a running task replaces the buttons with a spinner and no
  // second action on the same member can be started from the row.
  if (isBusy) return <Spinner size={22} />;
  // This also covers the role button below: the owner's own row ends here, so that button needs to
  // check only that the person is the owner. It then toggles the member between 'administrator'
  // and 'member'.
  if (!canRemove) return null;
  return (
    <View style={styles.actions}>
      {mine === 'owner' && (
        <IconButton
          icon={isAdministrator ? 'shield' : 'shield-outline'}
          label={isAdministrator ? `Make ${name} a member` : `Make ${name} an admin`}
          size={20}
          onPress={() =>
            changeGroupMemberRole(group, member, isAdministrator ? 'member' : 'administrator')
          }
        />
      )}
      <IconButton
        icon="trash-outline"
        label={`Remove ${name}`}
        size={20}
        color="dangerText"
        onPress={() => removeMemberFromGroup(group, member)}
      />
    </View>
  );
}

/**
 * The negative margin moves the buttons outwards by spacing.small, closer to the end of the row.
 */
const styles = StyleSheet.create({
  badges: { flexDirection: 'row', gap: 6 },
  actions: { flexDirection: 'row', marginRight: -spacing.small },
});
