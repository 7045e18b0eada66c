/*
 * Tells who can still be invited to a group, judging by the lists already loaded, and sends the
 * invitations.
 */
import { type Expiry, expiryHours } from '../invitations/expiry';
import { inviteWithNotice } from '../invitations/invite';
import type { GroupState, OpenGroup } from '../openGroup';
import { loadGroupInfo } from './loadGroupInfo';
import { invalidExpiry } from './memberActions';

/** Former members and people with an open invitation count as well. */
export function canBeAdded(
  { groupMembers, groupInvitations }: Pick<GroupState, 'groupMembers' | 'groupInvitations'>,
  userId: string,
): boolean {
  // A missing status counts as pending, so such a person can't be added a second time.
  const isOpen = (status?: string) => (status ?? 'pending') === 'pending';
  return (
    !groupMembers.some(({ user_id }) => user_id === userId) &&
    !groupInvitations.some(
      ({ invited_user_id, invitation_status }) =>
        invited_user_id === userId && isOpen(invitation_status),
    )
  );
}

/** Invites one person after another. */
export async function inviteMembers(
  group: OpenGroup,
  people: readonly string[],
  expiry: Expiry,
): Promise<void> {
  const hours = expiryHours(expiry);
  // Checked before the loop, so that an invalid expiry sends no invitation at all.
  if (hours === null) throw new Error(invalidExpiry);
  let failed = 0;
  for (const person of people) {
    await inviteWithNotice(group.conversationId, person, hours).catch((error) => {
      console.warn('[ChatView] a group invitation failed', error);
      failed += 1;
    });
  }
  await loadGroupInfo(group);
  // Thrown only after the reload, so that the successful invitations are already in the list. With
  // 5 people and 2 failures it says "3 invitation(s) sent; 2 failed."
  if (failed) throw new Error(`${people.length - failed} invitation(s) sent; ${failed} failed.`);
}
