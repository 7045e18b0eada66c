/*
 * Counts the contacts and the incoming contact requests of one user, once at the start and again
 * when the phone's contacts change, the app returns to the front or a contact request is pushed.
 * Each count is reported on its own, so a slow or failed one doesn't hold up the other. All
 * reports pass through one function that falls silent when the counting is ended.
 */
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '@/areas/people/contacts/contactRuntime';
import { subscribeToLocalContacts } from '@/areas/people/contacts/localContacts';
import { listIncomingContactRequests } from '@/areas/people/contacts/requests/contactRequestsRepository';
import { onReturnToForeground } from '@/platform/app/appState';
import { push } from '@/platform/notifications/push';
import { pushType } from '@/server/pushFields';

export interface HomeCounters {
  contacts: number;
  requests: number;
}

type Report = (counters: Partial<HomeCounters>) => void;

const maxRequests = 100;

async function countContacts(userId: string, report: Report) {
  try {
    report({ contacts: (await loadPhoneAuthoritativeContacts(userId)).length });
  } catch (error) {
    console.warn('[Home] phone contacts load failed', error);
  }
}

async function countRequests(userId: string, report: Report) {
  try {
    report({ requests: (await listIncomingContactRequests(userId, maxRequests)).length });
  } catch (error) {
    console.warn('[Home] server stats load failed', error);
  }
}

/**
 * Reports each number when it is known and when it changes. On failure the last one stays. Returns
 * the function that ends it.
 */
export function countForHome(userId: string, isOnline: boolean, onCount: Report): () => void {
  // A count that is still loading isn't cancelled at the end, so its late result has to be dropped
  // here.
  let isWanted = true;
  const report: Report = (counters) => {
    if (isWanted) onCount(counters);
  };
  const count = () => {
    void countContacts(userId, report);
    // Offline, this leaves the contacts as the only number counted here. The value is fixed for
    // this call, so a change of connection needs a new call.
    if (!isOnline) return;
    void countRequests(userId, report);
    // It writes to the phone's list, which is subscribed to below.
    void refreshPhoneContactsFromServer(userId, []);
  };
  count();
  const ends = [
    subscribeToLocalContacts(userId, () => void countContacts(userId, report)),
    onReturnToForeground(count),
    push.onMessage(({ data }) => {
      if (pushType(data) === 'contact_request') void countRequests(userId, report);
    }),
  ];
  return () => {
    isWanted = false;
    for (const end of ends) end();
  };
}
