import type { PushTargets } from '@/server/pushFields';
import { persistAcceptedContactFromNotification } from './contacts/requests/acceptedPush';

const contacts = '/(tabs)/contacts';

export const peopleTargets: PushTargets = {
  contact_request: () => contacts,
  contact_request_accepted(push) {
    void persistAcceptedContactFromNotification(push);
    return contacts;
  },
};
