import { inbox } from '@/navigation/inbox';
import type { PushTargets } from '@/server/pushFields';

export function openBusinessRegistration() {
  inbox.leave({ pendingShowModules: true });
  return '/(tabs)/services?search=Kelbo' as const;
}

export const kelboTargets: PushTargets = {
  business_registration_policy_update: openBusinessRegistration,
  kelbo: openBusinessRegistration,
};
