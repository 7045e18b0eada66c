/*
 * Holds what the person may see of one contact's business card, and runs the requests for it. load
 * asks the server through read and puts the answer in the store; follow repeats that on a return
 * to the foreground and on a matching push. Asking, cancelling and sharing a contact file run
 * through the shared tasks, which carry the failure message. Whoever shows the card calls follow
 * and later the function it returns.
 */
import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { latestOnly } from '@/base/async';
import type { BcgCardRequest, BcgContactCard } from '@/contract/cards/records';
import { onReturnToForeground } from '@/platform/app/appState';
import { push } from '@/platform/notifications/push';
import { pushType } from '@/server/pushFields';
import { ServerRefusal } from '@/server/requestErrors';
import { createTasks } from '@/store/tasks';
import { shareVCard } from '../export/shareFile';
import { buildBcgVCard } from '../export/vCard';
import {
  contactSharingStatus,
  createBcgCardRequest,
  listBcgCardRequests,
  receivedCard,
  respondBcgCardRequest,
} from '../service/sharing';
import { errorText } from '../studio/studio';

interface ContactCardState {
  state: 'loading' | 'restricted' | 'unavailable' | 'none' | 'available';
  card: BcgContactCard | null;
  /** The person's own open request for this card. */
  request: BcgCardRequest | null;
  /** Why the card couldn't be loaded. */
  message: string;
}

interface CardContact {
  ovUserId: string;
  name: string;
  phone: string;
}

/** The business card that a contact shares with the person, or the request for it. */
export function createContactCard(contact: CardContact, isAllowed: boolean) {
  // When not allowed, the store starts as restricted and stays so, because load returns before it
  // touches anything.
  const store = createStore<ContactCardState>(() => ({
    state: isAllowed ? 'loading' : 'restricted',
    card: null,
    request: null,
    message: '',
  }));
  // Loads can overlap, for example when a push arrives during a return to the foreground. Each run
  // gets its own check of whether it is still the latest.
  const beginLoad = latestOnly();

  // Goes from the relationship to the card to an open request, and stops at the first that settles
  // the state. Failures of the first two calls reach load, which turns them into "unavailable"; a
  // failed request list just counts as empty.
  async function read(): Promise<Partial<ContactCardState>> {
    const { contact: relationship } = await contactSharingStatus(contact.ovUserId);
    if (relationship?.status?.toLowerCase() !== 'accepted') return { state: 'restricted' };
    const { card } = await receivedCard(contact.ovUserId);
    if (card) return { state: 'available', card };
    // Without this list, the person can still ask.
    const { requests = [] } = await listBcgCardRequests('outgoing').catch(() => ({ requests: [] }));
    // The outgoing list covers other recipients and settled requests too, so both conditions are
    // needed.
    const request = requests.find(
      ({ recipientId, status }) => recipientId === contact.ovUserId && status === 'pending',
    );
    return { state: 'none', request: request ?? null };
  }

  async function load(): Promise<void> {
    if (!isAllowed) return;
    const isCurrent = beginLoad();
    const empty = { card: null, request: null, message: '' };
    // Clears the old card before asking, so it isn't on show while the new answer is awaited.
    store.setState({ ...empty, state: 'loading' });
    const found = await read().catch((error) => ({
      state: 'unavailable' as const,
      message: errorText(error),
    }));
    // An older answer may still show a card that was withdrawn meanwhile.
    if (isCurrent()) store.setState({ ...empty, ...found });
  }

  const tasks = createTasks();
  const during = (work: () => Promise<void>) =>
    tasks.run({ failure: 'This could not be done. Please try again.' }, work);

  const ask = () =>
    during(async () => {
      const { request } = await createBcgCardRequest(contact.ovUserId);
      // Replaces the request alone; state and card stay as the last load left them.
      store.setState({ request });
      brovikAlertAlert(
        'Request recorded',
        'The request is saved. Delivery notification is not yet confirmed; the owner can review it in Cards & Invitations.',
      );
    });

  const cancel = ({ id }: BcgCardRequest) =>
    during(async () => {
      try {
        await respondBcgCardRequest(id, 'cancel');
        store.setState({ request: null });
      } catch (error) {
        // The owner may have answered meanwhile.
        if (error instanceof ServerRefusal) void load();
        // Thrown on so that tasks.run still learns of the failure; the reload above only refreshes
        // what is shown.
        throw error;
      }
    });

  return {
    store,
    tasks,
    load,
    /** Loads it whenever it may be another one. Returns what ends it. */
    follow(): () => void {
      void load();
      const ends = [
        onReturnToForeground(load),
        push.onMessage(({ data }) => {
          const isGiven = pushType(data) === 'business_card_received';
          // A card from somebody else is no reason to load this one again.
          if (isGiven && data.contactUid === contact.ovUserId) void load();
        }),
      ];
      // Has to be called when the card is no longer shown, or both listeners would go on loading
      // it.
      return () => {
        for (const end of ends) end();
      };
    },

    confirmRequest(): void {
      brovikAlertAlert(
        'Request a Business Card?',
        'Send a request to this accepted contact? The owner can accept with a selected published card or decline. The request expires after seven days.',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Send request', onPress: () => void ask() },
        ],
      );
    },

    // Takes the request as an argument, so the one cancelled is the one on show when the question
    // was asked, even if the store changes before the answer.
    confirmCancel(request: BcgCardRequest): void {
      brovikAlertAlert(
        'Cancel card request?',
        'Cancel this unused request? The owner will no longer be able to accept it.',
        [
          { text: 'Keep request', style: 'cancel' },
          { text: 'Cancel request', style: 'destructive', onPress: () => void cancel(request) },
        ],
      );
    },

    /** What the phone knows of the contact, as a file for address books. */
    shareContactFile: (includesPhone: boolean) =>
      during(async () => {
        // Without consent to the phone, or without a number, the list is empty and the file has no
        // TEL line, although "phones" is among the chosen fields.
        const phones = includesPhone && contact.phone ? [contact.phone] : [];
        // A blank name makes this throw before any file is written.
        const text = buildBcgVCard({ displayName: contact.name.trim(), phones }, [
          'displayName',
          'phones',
        ]);
        const name = `Orvanta-Contact-Review-${contact.ovUserId}.vcf`;
        // False means that the person cancelled, so nothing is announced.
        if (!(await shareVCard(name, text, 'Review and import permitted contact'))) return;
        brovikAlertAlert(
          'Contact file shared',
          'Choose Android Contacts to review before importing. Orvanta has not added or overwritten any contact automatically.',
        );
      }),
  };
}

export type ContactCard = ReturnType<typeof createContactCard>;
