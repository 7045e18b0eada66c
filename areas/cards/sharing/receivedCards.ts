import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import type { BcgContactCard } from '@/contract/cards/records';
import { receivedCard } from '../service/sharing';
import { ignoredCardsKey } from '../storedKeys';
import type { CardContact } from './cardSharing';

export interface BcgReceivedCard {
  person: CardContact;
  card: BcgContactCard;
}

interface ReceivedCardsState {
  isLoading: boolean;
  received: BcgReceivedCard[];
}

/** Each takes a request. */
const maxAsked = 50;
const askedAtOnce = 5;

/** The cards that contacts share with the person, save those that are ignored. */
export function createReceivedCards(owner: string) {
  const store = createStore<ReceivedCardsState>(() => ({ isLoading: true, received: [] }));
  const ignored = ignoredCardsKey.of(owner);
  const beginLoad = latestOnly();

  return {
    store,

    async load(contacts: CardContact[]): Promise<void> {
      const isCurrent = beginLoad();
      store.setState({ isLoading: true });
      const ignoredIds = (await ignored.get()) ?? [];
      const asked = contacts
        .slice(0, maxAsked)
        .filter(({ ovUserId }) => !ignoredIds.includes(ovUserId));
      const received: BcgReceivedCard[] = [];
      while (asked.length && isCurrent()) {
        const replies = await Promise.all(
          asked.splice(0, askedAtOnce).map(async (person) => {
            // Whoever can't be asked right now is left out until the next time.
            const { card } = await receivedCard(person.ovUserId).catch(() => ({ card: null }));
            return card ? [{ person, card }] : [];
          }),
        );
        received.push(...replies.flat());
      }
      if (isCurrent()) store.setState({ isLoading: false, received });
    },

    async ignore(contactId: string): Promise<void> {
      await ignored.change((ids) => [...new Set([...(ids ?? []), contactId])]);
      store.setState(({ received }) => ({
        received: received.filter(({ person }) => person.ovUserId !== contactId),
      }));
    },
  };
}

export type ReceivedCards = ReturnType<typeof createReceivedCards>;
