import {
  acceptContactRequest,
  announceAcceptance,
  declineContactRequest,
} from '../../contacts/requests/answerRequest';
import type { ContactRequest } from '../../contacts/requests/contactRequests';
import { dismissRequestNotice } from '../../contacts/requests/requestNotice';
import { showFailure } from '../contactAlerts';
import type { ContactsSession } from '../contactsSession';

/** Disables the request's buttons while it is being answered. */
async function whileAnswering(
  { requests }: ContactsSession,
  id: string,
  work: () => Promise<void>,
) {
  requests.store.setState({ answeringId: id });
  try {
    await work();
  } finally {
    requests.store.setState({ answeringId: '' });
    // Accepting also closes an own request to the same person.
    void requests.refresh();
  }
}

function forget({ requests }: ContactsSession, request: ContactRequest): void {
  requests.drop(request);
  dismissRequestNotice(request.fromUid).catch((error) => {
    console.warn('[Notifications] the notice of an answered request stays', error);
  });
}

export const acceptRequest = (session: ContactsSession, request: ContactRequest) =>
  whileAnswering(session, request.id, async () => {
    try {
      await acceptContactRequest(request);
      void announceAcceptance(request);
      forget(session, request);
      session.showTab('contacts');
      await session.load();
    } catch (error) {
      showFailure('Error', error, 'Unable to accept request');
    }
  });

export const declineRequest = (session: ContactsSession, request: ContactRequest) =>
  whileAnswering(session, request.id, async () => {
    if (await declineContactRequest(request)) forget(session, request);
  });
