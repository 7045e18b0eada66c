/*
 * Maps two kinds of group push to the invitation screen, with the id from the push's `invitation`
 * field.
 */
import type { Fields } from '@/base/fields';
import { type PushTargets, pushText } from '@/server/pushFields';

const openInvitation = (push: Fields) => ({
  pathname: '/group-invitation' as const,
  params: { invitationId: pushText(push, 'invitation') },
});

export const groupTargets: PushTargets = {
  group_invitation: openInvitation,
  group_invite: openInvitation,
};
