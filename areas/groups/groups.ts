/*
 * Translates the app's group calls into the server's procedures and their p_ arguments. Most
 * functions hand a procedure name and its arguments to runGroup; those that need nothing but a
 * conversation id are built by forConversation. Lists of members go through memberIds before they
 * are sent. Nothing is kept between calls, and missing options are replaced by defaults here, so
 * that a procedure gets its full set of arguments.
 */
import { memberIds } from './memberIds';
import { forConversation, runGroup } from './procedures';
import type { GroupInfo, GroupMembershipState, GroupPreferences } from './records';

interface GroupFields {
  groupName: string;
  groupType: string;
  description?: string;
  purpose?: string;
  groupImageUrl?: string | null;
  membershipPolicy?: string;
  notificationPolicy?: string;
  officialPurpose?: string;
  responsibleAuthority?: string;
  membershipRules?: string;
  retentionRule?: string;
  requiredRoles?: string[];
}

/**
 * Shared by both ways of creating a group that take these fields. The defaults also replace empty
 * strings, not just missing values: a policy of "" is sent as "invite_only", and an empty
 * authority as null. Name and type are passed as they are.
 */
const groupArguments = (group: GroupFields) => ({
  p_group_name: group.groupName,
  p_group_type: group.groupType,
  p_description: group.description || '',
  p_purpose: group.purpose || '',
  p_group_image_url: group.groupImageUrl || null,
  p_membership_policy: group.membershipPolicy || 'invite_only',
  p_notification_policy: group.notificationPolicy || 'all',
  p_official_purpose: group.officialPurpose || null,
  p_responsible_authority: group.responsibleAuthority || null,
  p_membership_rules: group.membershipRules || null,
  p_retention_rule: group.retentionRule || null,
  p_required_roles: group.requiredRoles || [],
});

/**
 * Carries no creation token, so nothing in the call marks a repetition as such; createGroupAtomic
 * does that.
 */
export const createGroup = (group: GroupFields) =>
  runGroup<string>('ov_group_create', groupArguments(group));

/**
 * The ids may come under either name. An empty list in memberUserIds still wins over memberUids,
 * because an empty array is truthy. The function is async so that an error thrown by memberIds
 * becomes a rejected promise.
 */
export const createGroupWithMembers = async (
  group: GroupFields & { memberUserIds?: unknown; memberUids?: unknown },
) =>
  runGroup<string>('ov_group_create_with_members', {
    ...groupArguments(group),
    p_member_user_ids: memberIds(group.memberUserIds || group.memberUids),
  });

/**
 * Async for the same reason: a faulty id rejects the promise and no request is made.
 */
export const addInitialGroupMembers = async (conversationId: string, ids: unknown) =>
  runGroup('ov_group_add_initial_members', {
    p_conversation_id: conversationId,
    p_member_user_ids: memberIds(ids, Boolean),
    p_group_role: 'member',
  });

/**
 * Creates a group and invites its members in one step. Repeating it with the same `creationToken`
 * returns the same group. Returns the conversation id.
 */
export const createGroupAtomic = async (group: {
  /**
   * Has to stay the same for each new attempt at one group, and differ between groups.
   */
  creationToken: string;
  groupName: string;
  groupType?: string;
  description?: string;
  purpose?: string;
  groupImageUrl?: string | null;
  /**
   * Unchecked input: memberIds drops blanks, numbers and repeated ids, so [a, " ", 7, a] is sent
   * as [a].
   */
  memberUserIds: unknown;
  /**
   * Left out or 0, it becomes 72 hours, since both are falsy after Number(); 24 stays 24.
   */
  invitationExpiryHours?: number;
}) =>
  runGroup<string>('ov_group_create_atomic', {
    p_creation_token: group.creationToken,
    p_group_name: group.groupName,
    p_group_type: group.groupType || 'private',
    p_description: group.description || '',
    p_purpose: group.purpose || '',
    p_group_image_url: group.groupImageUrl || null,
    p_member_user_ids: memberIds(group.memberUserIds),
    p_invitation_expiry_hours: Number(group.invitationExpiryHours) || 72,
  });

export const getGroupDetails = forConversation<GroupInfo>('ov_group_get_details');
/**
 * Unlike the details, the info may be null, which callers have to handle.
 */
export const getGroupInfo = forConversation<GroupInfo | null>('ov_group_get_info');
export const getGroupMembershipState = forConversation<GroupMembershipState | null>(
  'ov_group_get_membership_state',
);

export const updateGroupName = (conversationId: string, name: string) =>
  runGroup('ov_group_update_name', { p_conversation_id: conversationId, p_group_name: name });

/**
 * Null, an empty address or none at all are each sent as null.
 */
export const updateGroupImage = (conversationId: string, address?: string | null) =>
  runGroup('ov_group_update_image', {
    p_conversation_id: conversationId,
    p_group_image_url: address || null,
  });

/** Without a description, the purpose is used for both. */
export const updateGroupPurpose = (
  conversationId: string,
  purpose: string,
  description?: string | null,
) =>
  runGroup('ov_group_update_purpose', {
    p_conversation_id: conversationId,
    p_purpose: purpose,
    p_description: description ?? purpose,
  });

export const leaveGroup = forConversation('ov_group_leave');

export const deleteGroupForEveryone = (conversationId: string, confirmationName: string) =>
  runGroup('ov_group_delete', {
    p_conversation_id: conversationId,
    p_confirmation_name: confirmationName,
  });

/** Preferences that are left out stay as they are. */
export const setGroupPersonalPreferences = (
  conversationId: string,
  preferences: Partial<GroupPreferences>,
) =>
  runGroup('ov_group_set_personal_preferences', {
    p_conversation_id: conversationId,
    p_muted: preferences.muted ?? null,
    p_archived: preferences.archived ?? null,
  });

export const getGroupPersonalPreferences = forConversation<GroupPreferences>(
  'ov_group_get_personal_preferences',
);

/** A snapshot of the person's groups, to be stored unchanged. */
export const recoverGroupAccountState = (deviceId?: string) =>
  runGroup<object>('ov_group_recovery_snapshot', { p_device_id: deviceId || null });
