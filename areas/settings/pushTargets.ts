import type { Fields } from '@/base/fields';
import { type PushTargets, pushText } from '@/server/pushFields';

/** A posting to the staff comes as an official message. */
const openPosting = (push: Fields) => ({
  pathname: '/in-app' as const,
  params: { messageId: pushText(push, 'inAppMessage'), invitationId: pushText(push, 'invitation') },
});

export const settingsTargets: PushTargets = {
  staff_invitation: openPosting,
  staff_invite: openPosting,
};
