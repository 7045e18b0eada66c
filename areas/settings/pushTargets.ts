import type { Fields } from '@/base/fields';
import { type PushTargets, pushText } from '@/server/pushFields';

/** Invitations to join the staff arrive as official messages. */
const openInvitation = (push: Fields) => ({
  pathname: '/in-app' as const,
  params: { messageId: pushText(push, 'inAppMessage'), invitationId: pushText(push, 'invitation') },
});

export const settingsTargets: PushTargets = {
  staff_invitation: openInvitation,
  staff_invite: openInvitation,
};
