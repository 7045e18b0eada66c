import { createStore } from 'zustand/vanilla';

import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { latestOnly } from '@/base/async';
import { vibrate } from '@/platform/touch/vibration';
import { useAppStore } from '@/store/appStore';
import { type ContactRequest, listPendingRequests } from '../../contacts/requests/contactRequests';

type Direction = 'incoming' | 'outgoing';

/** Null until the server has answered once. */
type RequestList = ContactRequest[] | null;

interface RequestsState extends Record<Direction, RequestList> {
  /** The last look got no answer. */
  hasFailed: Record<Direction, boolean>;
  /** The request that is being accepted or declined. */
  answeringId: string;
}

const pollEvery = 15_000;
const newsAge = 10_000;
const newsVibration = [100, 50, 100];

const logNames = { incoming: 'incoming', outgoing: 'pending' };

/** The requests that wait for an answer, on either side. */
export function createRequestLists(owner: string) {
  const store = createStore<RequestsState>(() => ({
    incoming: null,
    outgoing: null,
    hasFailed: { incoming: false, outgoing: false },
    answeringId: '',
  }));
  const beginLook = { incoming: latestOnly(), outgoing: latestOnly() };
  const beginIdentities = latestOnly();
  const seenIds = new Set<string>();
  let knownPeople = '';

  const setFailed = (direction: Direction, hasFailed: boolean) =>
    store.setState((state) => ({ hasFailed: { ...state.hasFailed, [direction]: hasFailed } }));

  async function look(direction: Direction): Promise<void> {
    const isCurrent = beginLook[direction]();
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

  /** Only what comes in while somebody looks: older requests were announced by a push. */
  function announce(requests: ContactRequest[]): void {
    const isNews = ({ id, createdAt }: ContactRequest) =>
      !seenIds.has(id) && createdAt > 0 && Date.now() - createdAt < newsAge;
    if (requests.some(isNews)) vibrate(newsVibration);
    for (const { id } of requests) seenIds.add(id);
  }

  /** Gives the cards the pictures of now, whenever other people are concerned. */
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

  const lookAtBoth = () => Promise.all([look('incoming'), look('outgoing')]);

  return {
    store,
    refresh: lookAtBoth,
    /**
     * Looks at once and then regularly; `onLook` may look at more. Returns the function that ends
     * this.
     */
    poll(onLook: () => void): () => void {
      void lookAtBoth();
      const timer = setInterval(() => {
        void lookAtBoth();
        onLook();
      }, pollEvery);
      return () => {
        clearInterval(timer);
        for (const begin of Object.values(beginLook)) begin();
      };
    },
    /** Takes away a request that was answered. A look that began before knows it still. */
    drop({ id }: ContactRequest): void {
      beginLook.incoming();
      const { incoming } = store.getState();
      store.setState({ incoming: incoming?.filter((request) => request.id !== id) ?? null });
    },
  };
}
