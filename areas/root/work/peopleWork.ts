/*
 * Keeps contacts, presence and relationships up to date while someone is signed in, and removes
 * local content when a relationship ends. Two of the jobs poll through repeat; the others start a
 * service or listener and hand back what it returns, so that it can be stopped.
 */
import { deleteConversationsWith } from '@/areas/conversations/onPhone/deleteConversationsWith';
import { dismissChatNotices } from '@/areas/notifications/dismissNotices';
import { receiveAcceptedContactRequests } from '@/areas/people/contacts/requests/acceptedRequests';
import { startOwnPresence } from '@/areas/people/presence/ownPresence';
import { receiveRelationshipEvents } from '@/areas/people/relationships/relationshipEvents';
import { onTerminatedHere } from '@/areas/people/relationships/terminatedHere';
import { followContactIdentities } from './contactIdentities';
import { repeat } from './repeat';
import { perPerson, perSession, type WorkItem } from './workItem';

/**
 * 15 seconds, for both polls below. Repeat also runs them at once and at each return to the app.
 */
const pollInterval = 15_000;

export const contactIdentitySync: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => followContactIdentities(userId),
};

export const presenceHeartbeat: WorkItem = {
  inputs: perPerson,
  start: ({ userId }) => startOwnPresence(userId),
};

export const acceptedContactRequests: WorkItem = {
  inputs: perSession,
  start: ({ userId }) =>
    repeat(
      () => receiveAcceptedContactRequests(userId),
      '[Contacts] acceptance handoff unavailable; retrying on foreground',
      pollInterval,
    ),
};

export const relationshipEvents: WorkItem = {
  inputs: perSession,
  start: ({ userId }) =>
    repeat(
      () => receiveRelationshipEvents(userId),
      '[Relationships] lifecycle event reconciliation unavailable; retrying on foreground',
      pollInterval,
    ),
};

/** Deletes what the phone stores about a contact when the person terminates the relationship. */
export const terminatedContent: WorkItem = {
  // Has no inputs, as it is not bound to the person signed in: each event names the owner whose
  // content goes.
  start: () =>
    onTerminatedHere(async (owner, ovUserId) => {
      // Awaited first and not caught: if the deletion fails, the notices are left alone.
      await deleteConversationsWith(owner, ovUserId);
      // If it fails: the notification opens a chat that says that the relationship has ended.
      await dismissChatNotices({ ovUserId }).catch(() => {});
    }),
};
