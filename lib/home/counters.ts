/*
 * Supplies the home screen's figures through a callback, in parts as they arrive. Contacts and
 * requests load independently, each catching its own errors, so one failing doesn't hold up the
 * other. Offline, only the contacts kept on the phone are counted.
 */
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '../contacts/contactRuntime';
import { listIncomingContactRequests } from '../supabase/repositories/contactRequestsRepository';

export interface HomeCounters {
  contacts: number;
  requests: number;
}

type Report = (counters: Partial<HomeCounters>) => void;

const mostRequests = 100;

async function countContacts(userId: string, isOnline: boolean, report: Report) {
  try {
    const stored = await loadPhoneAuthoritativeContacts(userId);
    // Reported before the server is asked: with 12 stored and 14 after the refresh, the callback
    // gets 12, then 14. If the refresh fails, 12 stays.
    report({ contacts: stored.length });
    if (!isOnline) return;
    report({ contacts: (await refreshPhoneContactsFromServer(userId, stored)).length });
  } catch (error) {
    console.warn('[Home] phone contacts load failed', error);
  }
}

async function countRequests(userId: string, report: Report) {
  try {
    report({ requests: (await listIncomingContactRequests(userId, mostRequests)).length });
  } catch (error) {
    console.warn('[Home] server stats load failed', error);
  }
}

/**
 * Reports each figure as soon as it is known; what can't be had keeps its last one. Returns the
 * function after which nothing more is reported.
 */
export function countForHome(userId: string, isOnline: boolean, onCount: Report): () => void {
  let isWanted = true;
  const report: Report = (counters) => {
    // Running requests aren't cancelled; their late results are dropped here.
    if (isWanted) onCount(counters);
  };
  void countContacts(userId, isOnline, report);
  if (isOnline) void countRequests(userId, report);
  return () => {
    isWanted = false;
  };
}
