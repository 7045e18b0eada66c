import { createStore } from 'zustand/vanilla';

import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { latestOnly } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { vibrate } from '@/platform/touch/vibration';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { type ContactRequest, listPendingRequests } from '../../contacts/requests/contactRequests';

type Direction = 'incoming' | 'outgoing';

/** Null until the first answer. */
type RequestList = ContactRequest[] | null;

interface RequestsState extends Record<Direction, RequestList> {
  /** The last request failed. */
  hasFailed: Record<Direction, boolean>;
  /** The id of the request that is being answered. */
  answeringId: string;
}

const pollInterval = 15_000;
const maxNewsAge = 10_000;
const newsVibration = [100, 50, 100];

const logNames = { incoming: 'incoming', outgoing: 'pending' };

/** Pending requests, in both directions. */
export function createRequestLists(owner: string) {
  const store = createStore<RequestsState>(() => ({
    incoming: null,
    outgoing: null,
    hasFailed: { incoming: false, outgoing: false },
    answeringId: '',
  }));
  const beginLoad = { incoming: latestOnly(), outgoing: latestOnly() };
  const beginIdentities = latestOnly();
  const seenIds = new Set<string>();
  let knownPeople = '';

  const setFailed = (direction: Direction, hasFailed: boolean) =>
    store.setState((state) => ({ hasFailed: { ...state.hasFailed, [direction]: hasFailed } }));

  async function loadList(direction: Direction): Promise<void> {
    const isCurrent = beginLoad[direction]();
    try {
      const requests = await listPendingRequests(owner, direction);
      if (!isCurrent()) return;
      if (direction === 'incoming') announce(requests);
      store.setState({ [direction]: requests });
      setFailed(direction, false);
      await refreshIdentities();
    } catch (error) {
      const name = logNames[direction];
      console.warn(`[Contacts] Supabase ${name} requests load failed:`, error);
      if (isCurrent()) setFailed(direction, true);
    }
  }

  /**
   * Vibrates for requests that arrive while the screen is open; a push has announced older ones.
   */
  function announce(requests: ContactRequest[]): void {
    const isNews = ({ id, createdAt }: ContactRequest) =>
      !seenIds.has(id) && createdAt > 0 && serverNow() - createdAt < maxNewsAge;
    if (requests.some(isNews)) vibrate(newsVibration);
    for (const { id } of requests) seenIds.add(id);
  }

  /** Loads the current pictures when the people in the lists have changed. */
  async function refreshIdentities(): Promise<void> {
    const { incoming, outgoing } = store.getState();
    const ids = [
      ...(incoming ?? []).map((request) => request.fromUid),
      ...(outgoing ?? []).map((request) => request.toUid),
    ];
    const people = [...new Set(ids)].filter((id) => id && id !== owner).sort();
    if (people.join() === knownPeople) return;
    knownPeople = people.join();
    const isCurrent = beginIdentities();
    if (!people.length) return;
    try {
      const identities = await getProfileIdentityMetadata(people);
      if (isCurrent()) useAppStore.getState().upsertProfileIdentities(identities);
    } catch (error) {
      console.warn('[Contacts] request profile identity refresh failed', error);
    }
  }

  const refresh = () => Promise.all([loadList('incoming'), loadList('outgoing')]);

  return {
    store,
    refresh,
    /**
     * Loads both lists now and at intervals; `onPoll` runs along. Returns the function that ends
     * it.
     */
    poll(onPoll: () => void): () => void {
      void refresh();
      const stopRepeating = repeatInForeground(() => {
        void refresh();
        onPoll();
      }, pollInterval);
      return () => {
        stopRepeating();
        for (const begin of Object.values(beginLoad)) begin();
      };
    },
    /** Removes an answered request, and ignores a running load, which may still contain it. */
    drop({ id }: ContactRequest): void {
      beginLoad.incoming();
      const { incoming } = store.getState();
      store.setState({ incoming: incoming?.filter((request) => request.id !== id) ?? null });
    },
  };
}
