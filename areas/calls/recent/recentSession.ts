/*
 * Holds the state of one person's recent calls: a list of calls, and a store with contacts and
 * former peers. Opening it starts two independent loads, one for contacts and one for calls. Both
 * show what the phone has first and ask the server only when online. After each wait they check
 * that they are still the current run, so that an older run can't overwrite a newer one.
 */
import { createStore } from 'zustand/vanilla';

import { repairCounterpartTerminationCutoffs } from '@/areas/conversations/onPhone/endedPeers';
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '@/areas/people/contacts/contactRuntime';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { refreshIdentities } from '@/areas/people/contacts/refreshIdentities';
import { getRelationshipPolicy } from '@/areas/people/relationships/relationshipService';
import { latestOnly } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { createList } from '@/store/list';
import { peerOf } from '../records/callRecord';
import { loadLocalCallHistory, reconcileTerminalCallsToLocalHistory } from './recentCalls';

/**
 * Limits only what is shown; the phone stores more.
 */
const maxShown = 50;

interface RecentState {
  contacts: LocalContact[];
  /** People who have left the app, or have a new account. */
  formerPeers: ReadonlySet<string>;
}

export type RecentSession = ReturnType<typeof createRecentSession>;

/** What the Calls section shows of one person. */
export function createRecentSession(owner: string) {
  const store = createStore<RecentState>(() => ({
    contacts: [],
    formerPeers: new Set(),
  }));
  const beginCalls = latestOnly();
  const beginContacts = latestOnly();
  let isOnline = false;

  /** Newest first: what is on the phone, then also what the server adds. */
  const calls = createList<CallRecord>({
    failure: 'Your calls could not be loaded.',
    follow(onRows, onError) {
      // Starting a new run makes this one outdated, which is also how the returned function stops
      // it.
      const isCurrent = beginCalls();
      async function show(): Promise<CallRecord[]> {
        const rows = (await loadLocalCallHistory(owner)).slice(0, maxShown);
        if (isCurrent()) onRows(rows);
        // Returned even when the run is outdated, so the caller has to check again before it uses
        // them.
        return rows;
      }
      async function load(): Promise<void> {
        // Awaited before the first `show`, as loading the history hides calls by termination
        // cutoffs. If it fails, no calls are shown and `onError` is told.
        await repairCounterpartTerminationCutoffs(owner);
        await show();
        if (!isOnline || !isCurrent()) return;
        await reconcileTerminalCallsToLocalHistory(owner);
        const peers = peersOf(await show());
        if (!isCurrent()) return;
        void refreshIdentities(peers);
        await checkPeers(peers, isCurrent);
      }
      load().catch(onError);
      return () => void beginCalls();
    },
  });

  const peersOf = (rows: readonly CallRecord[]) => [
    ...new Set(rows.map((call) => peerOf(owner, call)).filter(Boolean)),
  ];

  async function loadContacts(isCurrent: () => boolean): Promise<void> {
    const contacts = await loadPhoneAuthoritativeContacts(owner);
    if (isCurrent()) store.setState({ contacts });
    if (!isOnline) return;
    const refreshed = await refreshPhoneContactsFromServer(owner, contacts);
    if (isCurrent()) store.setState({ contacts: refreshed });
  }

  /** Finds out who of these people has left the app. */
  async function checkPeers(peers: string[], isCurrent: () => boolean): Promise<void> {
    // Policies come back in the order of `peers`, which lets `isFormer` look them up by index. A
    // failed request gives null, and that person doesn't count as former.
    const policies = await Promise.all(
      peers.map((peer) => getRelationshipPolicy(peer).catch(() => null)),
    );
    const isFormer = (_: string, index: number) =>
      ['counterpart_deleted', 'superseded'].includes(policies[index]?.relationshipState ?? '');
    if (isCurrent()) store.setState({ formerPeers: new Set(peers.filter(isFormer)) });
  }

  return {
    owner,
    store,
    calls,
    /** Returns what ends it. */
    open(isOnlineNow: boolean): () => void {
      // Must be set before both loads start, as they read it after their first waits.
      isOnline = isOnlineNow;
      const isCurrent = beginContacts();
      loadContacts(isCurrent).catch((error) => {
        console.warn('[Calls] phone contacts load failed', error);
      });
      return calls.open();
    },
  };
}
