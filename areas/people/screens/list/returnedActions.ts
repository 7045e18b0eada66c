import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { ReturningContact } from '../../contacts/localContacts';
import { deleteReturnedContact, requestResync } from '../../contacts/returnedContacts';
import { askFirst, showFailure } from '../contactAlerts';
import type { ContactsSession } from '../contactsSession';

/** Sends a request to the person's new account. */
export function askToResync(session: ContactsSession, entry: ReturningContact): void {
  const send = async () => {
    try {
      await requestResync(session.owner, entry);
      await session.readMarks();
      session.showTab('pending');
      void session.requests.refresh();
      brovikAlertAlert(
        'Re-Sync Request Sent',
        'The contact will become active only after the returning user accepts your request.',
      );
    } catch (error) {
      showFailure('Re-Sync failed', error, 'Unable to send the Re-Sync request');
    }
  };
  const name = entry.name || 'This contact';
  const number = entry.phone || 'the same verified number';
  askFirst(
    {
      title: 'Contact returned to Orvanta',
      message: `${name} is using a new Orvanta identity for ${number}. Send a Re-Sync request? The relationship will become active only after they accept.`,
      refusal: 'Not now',
      answer: 'Send Re-Sync',
    },
    send,
  );
}

export function askToDeleteReturned(session: ContactsSession, entry: ReturningContact): void {
  const remove = async () => {
    try {
      await deleteReturnedContact(session.owner, entry);
      await session.readMarks();
    } catch (error) {
      showFailure('Delete failed', error, 'Unable to remove this returned contact');
    }
  };
  askFirst(
    {
      title: 'Delete Returned Contact',
      message: `Remove ${entry.name} from your Contact records on this phone? Historical chats and call history are not deleted by this action.`,
      answer: 'Delete',
      isDestructive: true,
    },
    remove,
  );
}
