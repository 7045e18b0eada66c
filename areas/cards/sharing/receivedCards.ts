/*
 * Collects the cards that contacts share, a few requests at a time, and remembers per owner whose
 * cards to leave out. Ignoring a contact stores the id first and then filters the loaded list, so
 * the card disappears at once and stays away at the next load.
 */
import type { BcgContactCard } from '@/contract/cards/records';
import { createList } from '@/store/list';
import { receivedCard } from '../service/sharing';
import { ignoredCardsKey } from '../storedKeys';
import type { CardContact } from './cardSharing';

export interface BcgReceivedCard {
  person: CardContact;
  card: BcgContactCard;
}

/** Each takes a request. */
const maxAsked = 50;
/**
 * A group waits for its slowest reply before the next one starts: 12 contacts go out as 5, 5 and
 * 2.
 */
const askedAtOnce = 5;

/** The cards that contacts share with the person, save those that are ignored. */
export function createReceivedCards(owner: string, contactsOf: () => readonly CardContact[]) {
  const ignored = ignoredCardsKey.of(owner);

  async function load(): Promise<BcgReceivedCard[]> {
    const ignoredIds = (await ignored.get()) ?? [];
    // slice and filter make a new array, so the splice below empties this copy and not the
    // caller's contacts.
    const asked = contactsOf()
      .slice(0, maxAsked)
      .filter(({ ovUserId }) => !ignoredIds.includes(ovUserId));
    const received: BcgReceivedCard[] = [];
    while (asked.length) {
      const replies = await Promise.all(
        asked.splice(0, askedAtOnce).map(async (person) => {
          // Whoever can't be asked right now is left out until the next time.
          const { card } = await receivedCard(person.ovUserId).catch(() => ({ card: null }));
          return card ? [{ person, card }] : [];
        }),
      );
      received.push(...replies.flat());
    }
    return received;
  }

  const list = createList({ failure: 'The cards of your contacts could not be loaded.', load });
  return {
    list,

    async ignore(contactId: string): Promise<void> {
      // The Set keeps a contact that is ignored twice from being stored twice.
      await ignored.change((ids) => [...new Set([...(ids ?? []), contactId])]);
      list.change((received) => received.filter(({ person }) => person.ovUserId !== contactId));
    },
  };
}
