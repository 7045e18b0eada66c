/*
 * Asks the user about a returned contact and passes `askFirst` the work to do on a yes. The work
 * runs as a session task under the entry's `historicalOvUserId`, so sending a request and deleting
 * the entry share a key. Both read the marks again once their change has gone through.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { deleteReturnedContact, requestResync } from '../../contacts/returnedContacts';
import type { ReturningContact } from '../../storedKeys';
import { askFirst } from '../contactAlerts';
import type { ContactsSession } from '../contactsSession';

/** Sends a request to the person's new account. */
export function askToResync(session: ContactsSession, entry: ReturningContact): void {
  const send = () =>
    session.tasks.run(
      {
        key: entry.historicalOvUserId,
        alertTitle: 'Re-Sync failed',
        failure: 'Unable to send the Re-Sync request',
      },
      async () => {
        // The steps below wait for this one: if it rejects, the tab doesn't change and no success
        // is announced.
        await requestResync(session.owner, entry);
        await session.readMarks();
        session.showTab('pending');
        // Not awaited, so a slow or failed refresh neither delays the alert nor makes a sent
        // request look failed.
        void session.requests.refresh();
        brovikAlertAlert(
          'Re-Sync Request Sent',
          'The contact will become active only after the returning user accepts your request.',
        );
      },
    );
  const { formerName } = entry;
  // An empty name also falls back, so the message never begins with a gap.
  const name = entry.name || 'This contact';
  // Begins with a space because it is put straight after a full stop. A former name “Ann” with the
  // present name “Ben” gives the warning; “Ann” with “Ann” gives an empty text.
  const warning =
    formerName && formerName !== entry.name
      ? ` You knew this number as ${formerName}, so it may belong to somebody else now.`
      : '';
  const number = entry.phone || 'the same verified number';
  askFirst(
    {
      title: 'Contact returned to Orvanta',
      message: `${name} is using a new Orvanta identity for ${number}.${warning} Send a Re-Sync request? The relationship will become active only after they accept.`,
      refusal: 'Not now',
      answer: 'Send Re-Sync',
    },
    send,
  );
}

export function askToDeleteReturned(session: ContactsSession, entry: ReturningContact): void {
  const remove = () =>
    session.tasks.run(
      {
        key: entry.historicalOvUserId,
        alertTitle: 'Delete failed',
        failure: 'Unable to remove this returned contact',
      },
      async () => {
        await deleteReturnedContact(session.owner, entry);
        await session.readMarks();
      },
    );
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
