/*
 * Maps calls about members, invitations, announcements and responsibilities to database
 * procedures. Functions that need only the conversation are built by `forConversation` from the
 * procedure's name; the others fill in the parameters themselves and go through `runGroup`.
 * Optional values that are missing or empty become a default or null on the way. Roles and
 * permissions are not decided here: a refusal arrives as a rejected promise.
 */
import { validateOvUserId } from './memberIds';
import { forConversation, runGroup } from './procedures';
import type { GroupInvitation, GroupMemberRow, GroupRole } from './records';

/** Returns the invitation's id. */
export const inviteGroupMember = async (invitation: {
  conversationId: string;
  invitedUserId: string;
  proposedRole?: string;
  message?: string | null;
  /**
   * 0, NaN and a missing value all become 72. Other numbers pass unchanged, so 2161 is refused
   * only by the procedure.
   */
  expiresInHours?: number;
}) =>
  runGroup<string>('ov_group_invite_member', {
    p_conversation_id: invitation.conversationId,
    p_invited_user_id: validateOvUserId(invitation.invitedUserId),
    p_proposed_role: invitation.proposedRole || 'member',
    p_message: invitation.message || null,
    p_expires_in_hours: Number(invitation.expiresInHours) || 72,
  });

/**
 * Accepting a second time succeeds like the first, so a lost answer can be repeated, but declining
 * after that is refused.
 */
export const respondToGroupInvitation = (invitationId: string, accept: boolean, reason?: string) =>
  runGroup('ov_group_respond_invitation', {
    p_invitation_id: invitationId,
    p_accept: accept,
    p_reason: reason || null,
  });

export const listMyGroupInvitations = (status?: string) =>
  runGroup<GroupInvitation[]>('ov_group_list_my_invitations', { p_status: status || null });

/**
 * The procedure answers with a list. Its first row is taken, and an empty list, as for somebody
 * else's invitation, becomes null.
 */
export async function getMyGroupInvitation(invitationId: string): Promise<GroupInvitation | null> {
  const found = await runGroup<unknown>('ov_group_get_my_invitation_details', {
    p_invitation_id: invitationId,
  });
  return Array.isArray(found) ? (found[0] ?? null) : null;
}

export const listGroupInvitations = forConversation<GroupInvitation[]>('ov_group_list_invitations');

/**
 * The invitation stays on record as "cancelled". Inviting the same person again then creates a new
 * id, whereas a pending invitation would have returned its own.
 */
export const revokeGroupInvitation = (invitationId: string, reason?: string) =>
  runGroup('ov_group_revoke_invitation', {
    p_invitation_id: invitationId,
    p_reason: reason || null,
  });

export const listGroupMembers = forConversation<GroupMemberRow[]>('ov_group_list_members');

/**
 * The type leaves out "owner", so ownership can't be handed on with this call.
 */
export const setGroupMemberRole = (
  conversationId: string,
  userId: string,
  role: Exclude<GroupRole, 'owner'>,
) =>
  runGroup('ov_group_set_member_role', {
    p_conversation_id: conversationId,
    p_target_user_id: userId,
    p_new_role: role,
  });

export const removeGroupMember = (conversationId: string, userId: string, reason?: string) =>
  runGroup('ov_group_remove_member', {
    p_conversation_id: conversationId,
    p_target_user_id: userId,
    p_reason: reason || null,
  });

export const createGroupAnnouncement = (announcement: {
  conversationId: string;
  title: string;
  content: string;
  priority?: string;
  pinned?: boolean;
  acknowledgementRequired?: boolean;
}) =>
  runGroup('ov_group_create_announcement', {
    p_conversation_id: announcement.conversationId,
    p_title: announcement.title,
    p_content: announcement.content,
    p_priority: announcement.priority || 'normal',
    p_pinned: announcement.pinned || false,
    p_acknowledgement_required: announcement.acknowledgementRequired || false,
  });

export const listGroupAnnouncements = forConversation<object[]>('ov_group_list_announcements');

/**
 * A missing description is sent as an empty string, while a missing person, team or due date is
 * sent as null.
 */
export const createGroupResponsibility = (responsibility: {
  conversationId: string;
  title: string;
  description?: string;
  assignedUserId?: string | null;
  assignedTeamName?: string | null;
  dueAt?: string | null;
  priority?: string;
}) =>
  runGroup('ov_group_create_responsibility', {
    p_conversation_id: responsibility.conversationId,
    p_title: responsibility.title,
    p_description: responsibility.description || '',
    p_assigned_user_id: responsibility.assignedUserId || null,
    p_assigned_team_name: responsibility.assignedTeamName || null,
    p_due_at: responsibility.dueAt || null,
    p_priority: responsibility.priority || 'normal',
  });

export const listGroupResponsibilities = forConversation<object[]>(
  'ov_group_list_responsibilities',
);
