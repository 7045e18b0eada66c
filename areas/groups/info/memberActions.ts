/*
 * Changes a member's role, removes a member, and revokes or renews an invitation. The first two
 * ask before they act and return at once; the other two start immediately and return whether they
 * succeeded. All of them run through act with the id of the member or invitation as the key, so
 * the group is loaded again afterwards.
 */
import { removeGroupMember, revokeGroupInvitation, setGroupMemberRole } from '../groupService';
import { type Expiry, expiryHours } from '../invitations/expiry';
import { inviteWithNotice } from '../invitations/invite';
import type { OpenGroup } from '../openGroup';
import type { GroupInvitation, GroupMemberRow, GroupRole } from '../records';
import { act, confirm } from './act';

/**
 * An empty name is replaced as well, which still makes a sentence: "Remove this member from this
 * group?"
 */
const nameOf = ({ display_name }: GroupMemberRow): string => display_name || 'this member';

export function changeGroupMemberRole(
  group: OpenGroup,
  member: GroupMemberRow,
  role: Exclude<GroupRole, 'owner'>,
): void {
  // Only prepared here; nothing is sent until the button in the question is pressed.
  const change = () =>
    act(
      group,
      {
        key: member.user_id,
        title: 'Group role',
        failure: 'Could not update this member role.',
      },
      () => setGroupMemberRole(group.conversationId, member.user_id, role),
    );
  const name = nameOf(member);
  // The type excludes the owner, so whatever isn't an administrator is worded as a return to
  // Member.
  if (role === 'administrator') {
    confirm(
      'Make Admin?',
      `${name} will be able to manage members and group settings, but will not become the Owner.`,
      { text: 'Make Admin', onPress: () => void change() },
    );
  } else {
    confirm('Remove Admin status?', `${name} will return to ordinary Member permissions.`, {
      text: 'Make Member',
      onPress: () => void change(),
    });
  }
}

export function removeMemberFromGroup(group: OpenGroup, member: GroupMemberRow): void {
  const remove = () =>
    act(
      group,
      {
        key: member.user_id,
        title: 'Remove member',
        failure: 'Could not remove this member.',
      },
      () => removeGroupMember(group.conversationId, member.user_id, 'Removed from Group Info'),
    );
  confirm('Remove member?', `Remove ${nameOf(member)} from this group?`, {
    text: 'Remove',
    style: 'destructive',
    // The promise can be dropped, because act itself shows the alert on failure.
    onPress: () => void remove(),
  });
}

export const revokeInvitation = (
  group: OpenGroup,
  { invitation_id }: GroupInvitation,
): Promise<boolean> =>
  act(
    group,
    {
      key: invitation_id,
      title: 'Group invitation',
      failure: 'Could not revoke this invitation.',
    },
    () => revokeGroupInvitation(invitation_id, 'Revoked from Group Info'),
  );

/**
 * Also thrown by inviteMembers, so that both ways of inviting refuse with the same words.
 */
export const invalidExpiry = 'Custom invitation expiry must be between 1 hour and 90 days.';

/** The earlier invitation stays in the list as it ended. */
export const reissueInvitation = (
  group: OpenGroup,
  { invitation_id, invited_user_id }: GroupInvitation,
  expiry: Expiry,
): Promise<boolean> =>
  act(
    group,
    {
      key: invitation_id,
      title: 'Group invitation',
      failure: 'Could not issue a new invitation.',
    },
    async () => {
      const hours = expiryHours(expiry);
      // Thrown inside the task, so that act shows these words in its alert and returns false. By
      // then no invitation has been sent.
      if (hours === null) throw new Error(invalidExpiry);
      await inviteWithNotice(group.conversationId, invited_user_id, hours);
    },
  );
