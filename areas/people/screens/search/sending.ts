/*
 * Sends a contact request and turns its outcome into what the person sees next. An outcome listed
 * in endings goes to finish, which leaves the page, drops the note, brings the lists up to date
 * and shows the message. A restorable contact is offered first and reaches the same finish only
 * after the restore; the remaining outcomes show an alert and leave page and note as they are.
 */
import { router } from 'expo-router';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { OwnTask } from '@/store/useTask';
import type { FoundPerson } from '../../contacts/contactRecords';
import {
  needsHumanVerification,
  type RestoreOffer,
  restoreContact,
  type SendOutcome,
  sendContactRequest,
} from '../../contacts/requests/sendRequest';
import { askFirst } from '../contactAlerts';
import type { ContactsSession, ContactsTab } from '../contactsSession';

interface Ending {
  tab: ContactsTab;
  title: string;
  message: string;
}

/** The message and the tab to show after each outcome. */
const endings: Partial<Record<SendOutcome['kind'], Ending>> = {
  requested: {
    tab: 'pending',
    title: 'Contact Request Sent',
    message:
      'Your request is now pending, waiting for acceptance. You will be notified once the receiver accepts.',
  },
  restored: {
    tab: 'contacts',
    title: 'Contact Restored',
    message: 'This contact connection has been restored successfully.',
  },
  updated: {
    tab: 'contacts',
    title: 'Contact Updated',
    message: 'Your contact request has been processed successfully.',
  },
  resyncRequested: {
    tab: 'pending',
    title: 'Re-Sync Request Sent',
    message:
      'This is a returned Orvanta identity. A Re-Sync request was sent and the relationship will become active only after acceptance.',
  },
};

interface SendingPage {
  session?: ContactsSession;
  task: OwnTask;
  onDone: () => void;
  close: () => void;
}

/** Sends the request. The page stays open if it fails. */
export async function sendRequest(
  page: SendingPage,
  person: FoundPerson,
  note: string,
): Promise<void> {
  // Shared by a sent request and a completed restore. Only closing the page depends on isOpen: the
  // draft, the tab and the lists have to follow the new state even if the person has left.
  const finish = ({ tab, title, message }: Ending, isOpen: boolean) => {
    // The person may have gone back meanwhile: then another page is open.
    if (isOpen) page.close();
    page.onDone();
    page.session?.showTab(tab);
    // Neither refresh is awaited, so the message doesn't wait for the lists. Without a session
    // there are no open lists to refresh.
    void page.session?.load();
    void page.session?.requests.refresh();
    brovikAlertAlert(title, message);
  };
  await page.task.run(async (isCurrent) => {
    const outcome = await sendContactRequest(person, note).catch((error) => {
      // Any other error is thrown on, so that the run fails. The null returned after the offer
      // matches no case below: nothing else is shown and the note is kept.
      if (!needsHumanVerification(error)) throw error;
      offerVerification();
      return null;
    });
    const ending = outcome && endings[outcome.kind];
    if (ending) {
      finish(ending, isCurrent());
    } else if (outcome?.kind === 'restorable') {
      // The offer isn't awaited, so this run ends while the question is still on the screen.
      offerToRestore(person, outcome.offer, page, finish);
    } else if (outcome?.kind === 'resyncPending') {
      brovikAlertAlert(
        'Re-Sync Pending',
        'A Re-Sync request has already been sent to this returned Orvanta account.',
      );
    } else if (outcome?.kind === 'refused') {
      brovikAlertAlert(outcome.message, 'No new request was sent.');
    }
  });
}

function offerToRestore(
  person: FoundPerson,
  offer: RestoreOffer,
  { task }: SendingPage,
  finish: (ending: Ending, isOpen: boolean) => void,
): void {
  const restored: Ending = {
    tab: 'contacts',
    title: 'Contact Restored',
    message: 'The existing contact relationship has been restored on this phone.',
  };
  // A second run of the same task, with its own isCurrent and its own words for a failure. Since
  // finish comes after the await, a failed restore neither closes the page nor drops the note.
  const restore = () =>
    task.run(
      async (isCurrent) => {
        await restoreContact(person, offer);
        finish(restored, isCurrent());
      },
      { alertTitle: 'Restore failed', failure: 'Unable to restore this contact' },
    );
  askFirst(
    {
      title: 'Existing Contact Relationship',
      message: offer.wasDeletedHere
        ? 'This contact relationship already exists. You previously removed this contact from this phone. Restore the contact?'
        : 'This contact relationship already exists but is not currently shown on this phone. Restore the contact?',
      answer: 'Restore',
    },
    restore,
  );
}

/** Afterwards the chosen person and the note are still there. */
function offerVerification(): void {
  askFirst(
    {
      title: 'Human Verification Required',
      message:
        'Before you can send a contact request, you need to complete Human Verification to confirm your identity and keep Orvanta safe for everyone.',
      refusal: 'Not now',
      answer: 'Start Verification',
    },
    () => router.push('/human-verification'),
  );
}
