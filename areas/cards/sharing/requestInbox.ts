/*
 * Lists the incoming requests for the person's card and sends the answers. A push message of the
 * right type tells the list that something changed. An answer passes through a question, its
 * button, then accept or decline, and at last the shared answer function, which replies to the
 * server and refreshes the list. The closing alert appears only if that run reports success.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { BcgCardRecord, BcgCardRequest } from '@/contract/cards/records';
import { push } from '@/platform/notifications/push';
import { pushType } from '@/server/pushFields';
import { createList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import { listBcgCardRequests, respondBcgCardRequest } from '../service/sharing';

export type RequestInbox = ReturnType<typeof createRequestInbox>;

/** The requests of others for the person's card. */
export function createRequestInbox() {
  const tasks = createTasks();
  const list = createList<BcgCardRequest>({
    failure: 'The requests could not be loaded.',
    // A reply without requests counts as an empty inbox, not as a failure.
    load: async () => (await listBcgCardRequests('incoming')).requests ?? [],
    watch: (onChange) =>
      push.onMessage(({ data }) => {
        // Other kinds of push messages pass here too and must not cause a reload.
        if (pushType(data) === 'business_card_request') onChange();
      }),
  });

  // Returns the result of the run, which both callers test before they report anything. The
  // refresh belongs to the same run, so the closing alert waits for the new list as well. A
  // decline carries no card id.
  const answer = ({ id }: BcgCardRequest, action: 'accept' | 'decline', cardId?: string) =>
    tasks.run({ failure: 'The answer could not be sent.' }, async () => {
      await respondBcgCardRequest(id, action, cardId);
      await list.refresh();
    });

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
    list,
    tasks,

    confirmAccept(request: BcgCardRequest, card: BcgCardRecord | undefined): void {
      if (!card) {
        brovikAlertAlert(
          'Publish a card first',
          'A request can be accepted only with one of your published Business Cards.',
        );
        return;
      }
      // The button keeps the request and the card it was given, so selecting another card while
      // the question is open doesn't change what is shared.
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
