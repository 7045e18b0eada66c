/*
 * Keeps an owner's pending requests in two lists, one for each direction. Loaded incoming requests
 * pass through `announce`, which vibrates for fresh ones, and a change in either list makes
 * `refreshIdentities` look for people whose profiles should be fetched into the app store. That
 * second step depends on the subscriptions made by `poll`, so a bare `refresh` doesn't set it off.
 * Whoever starts polling has to call the returned function to end it.
 */
import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { latestOnly } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { vibrate } from '@/platform/touch/vibration';
import { hasOnlineAccess } from '@/server/access';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { createList } from '@/store/list';
import { type ContactRequest, listPendingRequests } from '../../contacts/requests/contactRequests';

const pollInterval = 15_000;
/**
 * In milliseconds, like `pollInterval`. The comparison is strict, so a request exactly 10 seconds
 * old is no longer news.
 */
const maxNewsAge = 10_000;
const newsVibration = [100, 50, 100];

/** Pending requests, in both directions. */
export function createRequestLists(owner: string) {
  const beginIdentities = latestOnly();
  const seenIds = new Set<string>();
  let knownPeople = '';

  const listOf = (direction: 'incoming' | 'outgoing') =>
    createList({
      failure: 'Requests could not be loaded.',
      async load() {
        // Throws instead of returning an empty list, which would read as having no requests.
        if (!hasOnlineAccess()) throw new Error('You are offline.');
        const requests = await listPendingRequests(owner, direction);
        if (direction === 'incoming') announce(requests);
        return requests;
      },
    });
  const incoming = listOf('incoming');
  const outgoing = listOf('outgoing');

  /**
   * Vibrates for requests that arrive while the screen is open; a push has announced older ones.
   */
  function announce(requests: ContactRequest[]): void {
    const isNews = ({ id, createdAt }: ContactRequest) =>
      !seenIds.has(id) && createdAt > 0 && serverNow() - createdAt < maxNewsAge;
    // Several new requests in one load give a single vibration.
    if (requests.some(isNews)) vibrate(newsVibration);
    // Follows the check, or nothing would ever be news. Older requests are noted as well.
    for (const { id } of requests) seenIds.add(id);
  }

  /** Loads the current pictures when the people in the lists have changed. */
  async function refreshIdentities(): Promise<void> {
    const ids = [
      ...incoming.store.getState().rows.map((request) => request.fromUid),
      ...outgoing.store.getState().rows.map((request) => request.toUid),
    ];
    // Drops repeated ids, empty ones and the owner. Sorting makes the comparison below independent
    // of the rows' order: b, a, b and a, b both give “a,b”.
    const people = [...new Set(ids)].filter((id) => id && id !== owner).sort();
    if (people.join() === knownPeople) return;
    // Set before the fetch, so store changes during it don't start another for the same people.
    knownPeople = people.join();
    // Comes before the check for nobody, so that emptied lists also outdate a fetch still under
    // way.
    const isCurrent = beginIdentities();
    if (!people.length) return;
    try {
      const identities = await getProfileIdentityMetadata(people);
      if (isCurrent()) useAppStore.getState().upsertProfileIdentities(identities);
    } catch (error) {
      console.warn('[Contacts] request profile identity refresh failed', error);
    }
  }

  const refresh = () => Promise.all([incoming.refresh(), outgoing.refresh()]);

  return {
    incoming,
    outgoing,
    refresh,
    /**
     * Loads both lists now and at intervals; `onPoll` runs along. Returns the function that ends
     * it.
     */
    poll(onPoll: () => void): () => void {
      const poll = () => {
        void refresh();
        onPoll();
      };
      // Each list is subscribed to before it is opened, so changes from its first load aren't
      // missed. Both steps return a function that ends them, which makes five with the repeated
      // poll.
      const ends = [
        ...[incoming, outgoing].flatMap((list) => [
          list.store.subscribe(() => void refreshIdentities()),
          list.open(),
        ]),
        repeatInForeground(poll, pollInterval),
      ];
      return () => {
        for (const end of ends) end();
      };
    },
  };
}
