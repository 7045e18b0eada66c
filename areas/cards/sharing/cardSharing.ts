/*
 * Holds the sharing state of one owner in a store, next to a list of the published cards and a
 * task runner. Loading the list also settles which card is the default and which is selected.
 * Choosing a card or a side takes the confirmation back, and shareCard does nothing without it.
 * The object that createCardSharing returns is also what the grant and invitation functions work
 * with: they run their work through its attempt, so their failures end up in the same message.
 */
import { createStore } from 'zustand/vanilla';

import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { BCG_ID_PATTERN, type CardSide, otherSide } from '@/contract/cards/document';
import type { BcgCardRecord } from '@/contract/cards/records';
import { createList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import { shareFile, shareVCard } from '../export/shareFile';
import { download, listCards } from '../service/cards';
import { loadBcgDefaultCard, saveBcgDefaultCard } from './defaultCard';

export interface CardContact {
  ovUserId: string;
  name: string;
}

export type BcgShareMode = 'invitation' | 'business-card-only';

interface CardSharingState {
  /** Whom cards can be given to. */
  contacts: CardContact[];
  /**
   * Empty until a load finds a published card. A load replaces an id that is no longer published.
   */
  selectedId: string;
  defaultId: string;
  mode: BcgShareMode;
  side: CardSide;
  /** The person has agreed to hand out what the card shows. */
  isConfirmed: boolean;
  message: string;
}

/** Contacts without a certain identity can't be given a card. */
async function loadCardContacts(owner: string): Promise<CardContact[]> {
  const contacts = await loadPhoneAuthoritativeContacts(owner);
  return contacts.filter(
    ({ ovUserId, localMetadata }) =>
      localMetadata.identityStatus === 'canonical' &&
      BCG_ID_PATTERN.test(ovUserId) &&
      ovUserId !== owner,
  );
}

/** The published cards of one account, and the ways in which one of them reaches others. */
export function createCardSharing(owner: string) {
  const store = createStore<CardSharingState>(() => ({
    contacts: [],
    selectedId: '',
    defaultId: '',
    mode: 'invitation',
    side: 'front',
    isConfirmed: false,
    message: '',
  }));

  const published = createList<BcgCardRecord>({
    failure: 'Your cards could not be loaded.',
    async load() {
      const { cards } = await listCards();
      const shareable = cards.filter(({ status }) => status === 'published');
      const ids = shareable.map(({ id }) => id);
      // A stored default that can't be read counts as none, so the cards still load.
      const defaultId = (await loadBcgDefaultCard(owner, ids).catch(() => null)) ?? '';
      // The selection is read after both waits, so a choice made during the load survives. With
      // the ids a, b and c and the default b, a selection of x becomes b; without a default it
      // becomes a, and without cards it becomes empty.
      store.setState(({ selectedId }) => ({
        defaultId,
        selectedId: ids.includes(selectedId) ? selectedId : defaultId || ids[0] || '',
      }));
      return shareable;
    },
  });

  const tasks = createTasks();

  /** A failure becomes the message. */
  async function attempt(work: () => Promise<void>): Promise<void> {
    const onFailure = (message: string) => store.setState({ message });
    await tasks.run({ failure: 'This could not be done. Please try again.', onFailure }, () => {
      // Cleared inside the run, so the earlier message stays until the new work really starts.
      store.setState({ message: '' });
      return work();
    });
  }

  return {
    owner,
    store,
    published,
    tasks,
    attempt,

    /** Loads the cards and the contacts. Returns what ends it. */
    open(): () => void {
      // An agreement from an earlier visit doesn't carry over to this one.
      store.setState({ isConfirmed: false, message: '' });
      void loadCardContacts(owner).then((contacts) => store.setState({ contacts }));
      return published.open();
    },

    select: (selectedId: string) =>
      store.setState({ selectedId, side: 'front', isConfirmed: false }),

    showSide: (side: CardSide) => store.setState({ side, isConfirmed: false }),

    turn: () => store.setState(({ side }) => ({ side: otherSide(side), isConfirmed: false })),

    makeDefault: ({ id }: BcgCardRecord) =>
      attempt(async () => {
        // Stored first: if that rejects, the store keeps showing the old default.
        await saveBcgDefaultCard(owner, id);
        store.setState({ defaultId: id });
      }),

    /** Hands one side of the card to another app, as a picture. */
    shareCard: (card: BcgCardRecord) =>
      attempt(async () => {
        // Side and confirmation are read once, before the download. If the person turns the card
        // meanwhile, the picture and the side in its file name still belong together.
        const { side, isConfirmed } = store.getState();
        if (!isConfirmed) return;
        const content = await download(card.id, 'png', side);
        const name = `Orvanta-BCG-${card.id}-${card.version}-${side}.png`;
        const file = { name, content, mimeType: 'image/png' };
        // Without a hand-over the agreement stands, so the person can try again at once.
        if (!(await shareFile(file, 'Business Card Only'))) return;
        // One agreement covers one hand-over.
        store.setState({ isConfirmed: false });
        brovikAlertAlert(
          'Sent to sharing app',
          'Your card file was handed to the selected application. This does not prove delivery or contact acceptance.',
        );
      }),

    /** Rejects when it fails, so that the form can show why. */
    async shareContactFile(text: string): Promise<void> {
      const name = `Orvanta-BCG-Contact-${Date.now()}.vcf`;
      if (!(await shareVCard(name, text, 'Share permitted Business Card contact'))) return;
      brovikAlertAlert(
        'Contact file handed to sharing app',
        'This does not automatically create a contact or prove receipt.',
      );
    },
  };
}

export type CardSharing = ReturnType<typeof createCardSharing>;
