import type { Fields } from '@/base/fields';
import { inbox, keptInbox } from '@/navigation/inbox';
import { type PushTargets, pushText } from '@/server/pushFields';

export function openBusinessRegistration() {
  inbox.leave({ pendingShowModules: true });
  return '/(tabs)/services?search=Kelbo' as const;
}

/** Kelbo reads what it is about when it comes to the front. */
function openCase(push: Fields) {
  const news = pushText(push, 'noticeText');
  if (!push.caseId) return openBusinessRegistration();
  // If that fails, it opens on its first page.
  void keptInbox
    .leave('KELBO_PENDING_NOTIFICATION', JSON.stringify(push))
    .catch(() => {})
    .then(() => inbox.leave({ pendingOpenModule: { id: 'kelbo', news } }));
  return '/(tabs)/services' as const;
}

export const kelboTargets: PushTargets = {
  business_registration_policy_update: openBusinessRegistration,
  kelbo: openCase,
};
