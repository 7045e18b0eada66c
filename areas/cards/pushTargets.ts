import type { PushTargets } from '@/server/pushFields';

export const cardTargets: PushTargets = {
  business_card_request: () => ({ pathname: '/bcg-invite', params: { requests: 'open' } }),
};
