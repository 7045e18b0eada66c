/*
 * Maps pushes about people to the contacts screen, with the "incoming" tab for a new request and
 * "contacts" for the others.
 */
import type { PushTargets } from '@/server/pushFields';
import { persistAcceptedContactFromNotification } from './contacts/requests/acceptedPush';

const contactsWith = (tab: string) => ({ pathname: '/(tabs)/contacts' as const, params: { tab } });

export const peopleTargets: PushTargets = {
  contact_request: () => contactsWith('incoming'),
  contact_request_accepted(push) {
    // Not awaited: the target is returned before this has finished.
    void persistAcceptedContactFromNotification(push);
    return contactsWith('contacts');
  },
  // The contact says there how it stands.
  relationship_disconnected: () => contactsWith('contacts'),
  relationship_terminated: () => contactsWith('contacts'),
};
