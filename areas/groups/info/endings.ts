/*
 * Ends the person's membership, either by leaving or by deleting the group for everyone. Once the
 * server has agreed, both ways lock the chat in the store, close the group's information and tell
 * the person, all inside the task given to act. If the server refuses, none of this happens and
 * the chat stays usable.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { deleteGroupForEveryone, leaveGroup } from '../groupService';
import type { OpenGroup } from '../openGroup';
import type { GroupMembershipState } from '../records';
import { act, confirm } from './act';
import { closeGroupInfo } from './loadGroupInfo';

/** Locks the chat at once, before the server is asked again. */
function endMembership({ store }: OpenGroup, ended: Partial<GroupMembershipState>): void {
  const { membershipState } = store.getState();
  // With no known membership there is nothing to change, and an incomplete state must not be
  // stored.
  if (!membershipState) return;
  store.setState({
    membershipState: { ...membershipState, ...ended, can_send: false },
    membershipChecked: true,
  });
}

/** Asks first. What was written stays on the phone. */
export function handleLeaveGroup(group: OpenGroup): void {
  // Stops only a known owner. While the membership is still null, the question is asked as usual.
  if (group.store.getState().membershipState?.group_role === 'owner') {
    brovikAlertAlert(
      'Group Owner',
      'The Group Owner cannot leave while still owning the group. Use Delete Group for everyone if the group should be closed.',
    );
    return;
  }
  const leave = () =>
    act(
      group,
      { key: 'leave', title: 'Leave Group', failure: 'Could not leave this group.' },
      async () => {
        await leaveGroup(group.conversationId);
        // Has to happen inside the task: act looks at the stored membership right after it, to
        // decide whether the group may be loaded again.
        endMembership(group, { member_status: 'left' });
        closeGroupInfo(group);
        brovikAlertAlert('Left Group', 'You are no longer a participant in this group.');
      },
    );
  confirm(
    'Leave Group?',
    'You will stop receiving new Group messages and future encryption access. The conversation can remain on this device until you choose Delete from my device.',
    { text: 'Leave Group', style: 'destructive', onPress: () => void leave() },
  );
}

/** For the owner, who has to type the group's name. Returns whether the group is gone. */
export async function deleteForEveryone(
  group: OpenGroup,
  name: string,
  typed: string,
): Promise<boolean> {
  // An empty name is refused, or typing nothing would confirm the deletion. For "Chess", " Chess "
  // is accepted and "chess" is not.
  if (!name || typed.trim() !== name) {
    brovikAlertAlert('Confirmation required', 'Type the exact Group name to confirm deletion.');
    return false;
  }
  return act(
    group,
    { key: 'delete', title: 'Delete Group', failure: 'Could not delete this Group.' },
    async () => {
      await deleteGroupForEveryone(group.conversationId, name);
      endMembership(group, { member_status: 'removed', group_active: false });
      closeGroupInfo(group);
      brovikAlertAlert(
        'Group deleted',
        'The Group has been deleted for everyone. Required governance records remain on Orvanta.',
      );
    },
  );
}
