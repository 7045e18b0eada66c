/*
 * Carries out what a user can do to one contact: block, unblock, disconnect, terminate or delete.
 * Blocking and unblocking start at once, while the other three put a question through `askFirst`
 * and start from the callback given to it. Either way the work goes through `change`, which hands
 * it to the session's tasks. Ending a relationship follows a fixed path: the relationship service
 * first, then the local records, then the open page, and the success alert last.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import {
  deleteLocalContact,
  type LocalContact,
  removeLocalContactForEndedRelationship,
} from '../../contacts/localContacts';
import {
  disconnectRelationship,
  terminateRelationship,
} from '../../relationships/relationshipService';
import { blockForAWhile, unblockNow } from '../../relationships/temporaryBlock';
import { terminateLocalRelationshipContent } from '../../relationships/terminatedHere';
import { askFirst } from '../contactAlerts';
import type { ContactsSession } from '../contactsSession';

interface Change {
  /** The alert for errors without a message of their own. */
  failure: [title: string, message: string];
  run: () => Promise<unknown>;
}

/**
 * The task key is the contact's `ovUserId`, so the five actions on one contact share a key and
 * those on two contacts don't. The failure pair is split up here: its first text becomes the
 * alert's title, its second the message to fall back on.
 */
const change = (session: ContactsSession, { ovUserId }: LocalContact, { failure, run }: Change) =>
  session.tasks.run({ key: ovUserId, alertTitle: failure[0], failure: failure[1] }, run);

export const blockContact = (session: ContactsSession, contact: LocalContact, minutes: number) =>
  change(session, contact, {
    failure: ['Block failed', 'Unable to block this contact'],
    async run() {
      await blockForAWhile(session.owner, contact.ovUserId, minutes);
      // Reached only once the block has gone through; if `blockForAWhile` rejects, the marks
      // aren't read again and the task gets the error.
      await session.readMarks();
    },
  });

export const unblockContact = (session: ContactsSession, contact: LocalContact) =>
  change(session, contact, {
    failure: ['Unblock failed', 'Unable to unblock this contact'],
    async run() {
      await unblockNow(session.owner, contact.ovUserId);
      // Must follow the awaited `unblockNow`, or the marks could be read while the block still
      // stands.
      await session.readMarks();
    },
  });

export function askToDisconnect(session: ContactsSession, contact: LocalContact): void {
  const { ovUserId, name, phone } = contact;
  const disconnect: Change = {
    failure: ['Disconnect failed', 'Unable to disconnect this contact'],
    async run() {
      await disconnectRelationship(ovUserId);
      // Waits for the service: if ending the relationship fails, the local contact stays, the page
      // stays open and the user can try again.
      await removeLocalContactForEndedRelationship(session.owner, ovUserId, phone);
      session.closeContact(contact);
      brovikAlertAlert('Disconnected', `${name} has been disconnected from you.`);
    },
  };
  askFirst(
    {
      title: 'Disconnect Contact',
      message: `Disconnect ${name}? They will be notified. Existing content may remain, but the current Orvanta relationship will end and a new Contact Request will be required to reconnect.`,
      answer: 'Disconnect',
      isDestructive: true,
    },
    () => change(session, contact, disconnect),
  );
}

export function askToTerminate(session: ContactsSession, contact: LocalContact): void {
  const { ovUserId, name, phone } = contact;
  const terminate: Change = {
    failure: ['Termination failed', 'Unable to terminate this relationship'],
    async run() {
      // The local clean-up below needs the `relationshipId` that this call returns, so the two
      // steps can neither be swapped nor run side by side.
      const { relationshipId } = await terminateRelationship(ovUserId);
      await terminateLocalRelationshipContent(session.owner, ovUserId, phone, relationshipId);
      // Comes after the clean-up, so a failure there leaves the page open and shows no success
      // alert.
      session.closeContact(contact);
      brovikAlertAlert('Relationship Terminated', `${name} has been terminated from this phone.`);
    },
  };
  askFirst(
    {
      title: 'Terminate Relationship',
      message: `Terminate ${name}? This ends the relationship and removes eligible local chats and call history from this phone. Server-governed records such as financial, contractual and audit records are not erased.`,
      answer: 'Terminate',
      isDestructive: true,
    },
    () => change(session, contact, terminate),
  );
}

/** Deletes the contact from this phone only; the relationship stays. */
export function askToDelete(session: ContactsSession, contact: LocalContact): void {
  const { ovUserId, name, phone } = contact;
  const remove: Change = {
    failure: ['Delete failed', 'Unable to remove contact from this phone'],
    // Passes on the promise of the deletion, so a rejection reaches the task. The relationship
    // service isn't called on this path.
    run: () => deleteLocalContact(session.owner, ovUserId, phone),
  };
  askFirst(
    {
      title: 'Delete Contact',
      message: `Delete ${name} from your Orvanta contacts on this phone?`,
      answer: 'Delete',
      isDestructive: true,
    },
    () => change(session, contact, remove),
  );
}
