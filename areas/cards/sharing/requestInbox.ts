import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { latestOnly } from '@/base/async';
import type { BcgCardRecord, BcgCardRequest } from '@/contract/cards/records';
import { listBcgCardRequests, respondBcgCardRequest } from '../service/sharing';
import { errorText } from '../studio/studio';

interface RequestInboxState {
  requests: BcgCardRequest[];
  isBusy: boolean;
  message: string;
}

/** The requests of others for the person's card. */
export function createRequestInbox() {
  const store = createStore<RequestInboxState>(() => ({
    requests: [],
    isBusy: true,
    message: '',
  }));
  const beginLoad = latestOnly();

  async function load(): Promise<void> {
    const isCurrent = beginLoad();
    store.setState({ isBusy: true });
    const found = await listBcgCardRequests('incoming').then(
      ({ requests = [] }) => ({ requests, message: '' }),
      (error) => ({ message: errorText(error) }),
    );
    if (isCurrent()) store.setState({ ...found, isBusy: false });
  }

  async function answer(
    { id }: BcgCardRequest,
    action: 'accept' | 'decline',
    cardId?: string,
  ): Promise<boolean> {
    if (store.getState().isBusy) return false;
    store.setState({ isBusy: true });
    try {
      await respondBcgCardRequest(id, action, cardId);
    } catch (error) {
      store.setState({ message: errorText(error), isBusy: false });
      return false;
    }
    await load();
    return true;
  }

  async function accept(request: BcgCardRequest, card: BcgCardRecord): Promise<void> {
    if (!(await answer(request, 'accept', card.id))) return;
    brovikAlertAlert(
      'Card permission granted',
      'The requester may now retrieve the selected card inside Orvanta. This does not prove they viewed or saved it.',
    );
  }

  async function decline(request: BcgCardRequest): Promise<void> {
    if (!(await answer(request, 'decline'))) return;
    brovikAlertAlert('Request declined', 'No card information was shared.');
  }

  return {
    store,
    load,

    confirmAccept(request: BcgCardRequest, card: BcgCardRecord | undefined): void {
      if (!card) {
        brovikAlertAlert(
          'Publish a card first',
          'A request can be accepted only with one of your published Business Cards.',
        );
        return;
      }
      brovikAlertAlert(
        'Share selected Business Card?',
        'Authorize access to your selected published card for the requesting contact? No contact request or automatic download is created.',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Accept and share', onPress: () => void accept(request, card) },
        ],
      );
    },

    confirmDecline(request: BcgCardRequest): void {
      brovikAlertAlert(
        'Decline Business Card Request?',
        'Decline this request without sharing any card information?',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Decline request', onPress: () => void decline(request) },
        ],
      );
    },
  };
}
