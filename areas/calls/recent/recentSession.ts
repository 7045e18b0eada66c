import { createStore } from 'zustand/vanilla';

import { repairCounterpartTerminationCutoffs } from '@/areas/conversations/onPhone/endedPeers';
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '@/areas/people/contacts/contactRuntime';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { refreshIdentities } from '@/areas/people/contacts/refreshIdentities';
import { loadLocalRelationshipStates } from '@/areas/people/relationships/localStates';
import { getRelationshipPolicy } from '@/areas/people/relationships/relationshipService';
import { markLocalRelationshipTerminated } from '@/areas/people/relationships/terminationCutoffs';
import { latestOnly } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { peerOf } from '../records/callRecord';
import { loadLocalCallHistory, reconcileTerminalCallsToLocalHistory } from './recentCalls';

const maxShown = 50;

interface RecentState {
  /** Null until they have loaded. Newest first. */
  calls: CallRecord[] | null;
  /** The time to which "today" refers. */
  loadedAt: number;
  contacts: LocalContact[];
  /** People who have left the app, or have a new account. */
  formerPeers: ReadonlySet<string>;
}

export type RecentSession = ReturnType<typeof createRecentSession>;

/** What the Calls section shows of one person. */
export function createRecentSession(owner: string) {
  const store = createStore<RecentState>(() => ({
    calls: null,
    loadedAt: 0,
    contacts: [],
    formerPeers: new Set(),
  }));
  const begin = latestOnly();

  const peersOf = (calls: CallRecord[]) => [
    ...new Set(calls.map((call) => peerOf(owner, call)).filter(Boolean)),
  ];

  async function showCalls(isCurrent: () => boolean): Promise<CallRecord[]> {
    const calls = (await loadLocalCallHistory(owner)).slice(0, maxShown);
    if (isCurrent()) store.setState({ calls, loadedAt: Date.now() });
    return calls;
  }

  async function loadContacts(isOnline: boolean, isCurrent: () => boolean): Promise<void> {
    const contacts = await loadPhoneAuthoritativeContacts(owner);
    if (isCurrent()) store.setState({ contacts });
    if (!isOnline) return;
    const refreshed = await refreshPhoneContactsFromServer(owner, contacts);
    if (isCurrent()) store.setState({ contacts: refreshed });
  }

  /**
   * Asks the server about the people of these calls. Returns whether one of the relationships has
   * ended without this phone: its calls are hidden now.
   */
  async function checkPeers(peers: string[], isCurrent: () => boolean): Promise<boolean> {
    const [states, policies] = await Promise.all([
      loadLocalRelationshipStates(owner).catch(() => []),
      Promise.all(peers.map((peer) => getRelationshipPolicy(peer).catch(() => null))),
    ]);
    // The calls stay visible if it was the other person who ended the relationship.
    const endedByPeer = new Set(
      states.filter(({ state }) => state === 'terminated').map((state) => state.contactOvUserId),
    );
    const formerPeers = new Set<string>();
    let hasHidden = false;
    for (const [index, peer] of peers.entries()) {
      const policy = policies[index];
      const state = policy?.relationshipState ?? '';
      if (['counterpart_deleted', 'superseded'].includes(state)) formerPeers.add(peer);
      if (!policy?.ok || state !== 'terminated' || endedByPeer.has(peer)) continue;
      const endedAt = Date.parse(policy.relationshipEndedAt) || undefined;
      await markLocalRelationshipTerminated(owner, peer, policy.relationshipId, endedAt);
      hasHidden = true;
    }
    if (isCurrent()) store.setState({ formerPeers });
    return hasHidden;
  }

  async function loadCalls(isOnline: boolean, isCurrent: () => boolean): Promise<void> {
    await repairCounterpartTerminationCutoffs(owner);
    await showCalls(isCurrent);
    if (!isOnline || !isCurrent()) return;
    await refreshCalls(isCurrent).catch((error) => {
      console.warn('[Calls] background Recent reconciliation failed', error);
    });
  }

  async function refreshCalls(isCurrent: () => boolean): Promise<void> {
    await reconcileTerminalCallsToLocalHistory(owner);
    const peers = peersOf(await showCalls(isCurrent));
    if (!isCurrent()) return;
    void refreshIdentities(peers);
    if (await checkPeers(peers, isCurrent)) await showCalls(isCurrent);
  }

  return {
    owner,
    store,
    /** Shows what is on the phone, then what the server adds. Never fails. */
    async load(isOnline: boolean): Promise<void> {
      const isCurrent = begin();
      await Promise.all([
        loadContacts(isOnline, isCurrent).catch((error) => {
          console.warn('[Calls] phone contacts load failed', error);
        }),
        loadCalls(isOnline, isCurrent).catch((error) => {
          console.warn('[Calls] local Recent load failed', error);
          if (isCurrent()) store.setState(({ calls }) => ({ calls: calls ?? [] }));
        }),
      ]);
    },
  };
}
