/*
 * Maps two push types to the routes they open; for a received card, the contactUid is left in the
 * inbox first.
 */
import { firstText } from '@/base/fields';
import { inbox } from '@/navigation/inbox';
import type { PushTargets } from '@/server/pushFields';

export const cardTargets: PushTargets = {
  business_card_received(push) {
    inbox.leave({ pendingContact: firstText(push, 'contactUid') });
    return '/(tabs)/contacts';
  },
  business_card_request: () => ({ pathname: '/bcg-invite', params: { requests: 'open' } }),
};
