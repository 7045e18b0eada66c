import type { PushTargets } from '@/server/pushFields';

export const businessRegistration = '/(tabs)/services?search=Kelbo';

export const kelboTargets: PushTargets = {
  business_registration_policy_update: () => businessRegistration,
  kelbo: () => businessRegistration,
};
