/*
 * Answers incoming requests. Accepting and declining differ only in what they send; `answer` runs
 * it as a task under the request's id, then drops the row and the notice, and finally refreshes
 * both lists.
 */
import {
  acceptContactRequest,
  announceAcceptance,
  declineContactRequest,
} from '../../contacts/requests/answerRequest';
import type { ContactRequest } from '../../contacts/requests/contactRequests';
import { dismissRequestNotice } from '../../contacts/requests/requestNotice';
import type { ContactsSession } from '../contactsSession';

async function answer(
  { tasks, requests }: ContactsSession,
  { id, fromUid }: ContactRequest,
  failure: string,
  send: () => Promise<unknown>,
): Promise<void> {
  await tasks.run({ key: id, alertTitle: 'Contact Request', failure }, async () => {
    await send();
    // Reached only if sending succeeded, so a failed answer leaves the card in place to be tried
    // again.
    requests.incoming.change((rows) => rows.filter((request) => request.id !== id));
    // A failure here is just logged, since the answer itself has already gone through.
    dismissRequestNotice(fromUid).catch((error) => {
      console.warn('[Notifications] the notice of an answered request stays', error);
    });
  });
  // Accepting also closes an own request to the same person.
  void requests.refresh();
}

export const acceptRequest = (session: ContactsSession, request: ContactRequest) =>
  answer(session, request, 'Unable to accept request', async () => {
    await acceptContactRequest(request);
    void announceAcceptance(request);
    session.showTab('contacts');
    await session.load();
  });

export const declineRequest = (session: ContactsSession, request: ContactRequest) =>
  answer(session, request, 'Unable to decline request', async () => {
    // A falsy result counts as a failure. The error carries no message, which leaves the wording
    // to the task's `failure` text.
    if (!(await declineContactRequest(request))) throw new Error();
  });
