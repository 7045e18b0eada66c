/*
 * Invites a person to a group and then has the invitation announced to that person's phones, as
 * two separate requests.
 */
import { announceInvitation } from '@/contract/groups';
import { ask } from '@/server/ask';
import { inviteGroupMember } from '../groupService';

export const sendInvitationPush = (invitationId: string, recipientOvUserId: string) =>
  ask(
    announceInvitation,
    { invitationId, recipientOvUserId },
    { failure: 'Group invitation notification failed' },
  );

/** Rejects also when only the notice failed: the invitation stands then. */
export async function inviteWithNotice(
  conversationId: string,
  invitedUserId: string,
  expiresInHours: number,
): Promise<void> {
  // The push needs the id that this call returns, so a failed invitation sends no push.
  const id = await inviteGroupMember({ conversationId, invitedUserId, expiresInHours });
  await sendInvitationPush(id, invitedUserId);
}
