/*
 * Keeps what concerns other people up to date: contact identities, the person's own presence,
 * accepted requests and relationship events. The first two hand over to functions that return
 * their own end; the other two go through repeat, with a message for failures and a shared
 * interval.
 */
import { receiveAcceptedContactRequests } from '@/lib/contacts/requests/acceptedRequests';
import { startOwnPresence } from '@/lib/presence/ownPresence';
import { receiveRelationshipEvents } from '@/lib/relationships/relationshipEvents';
import { followContactIdentities } from './contactIdentities';
import { repeat } from './repeat';
import { forPerson, forSession, type WorkItem } from './workItem';

/**
 * Shared by both repeated jobs, so a change here alters how often each of them asks.
 */
const newsEvery = 15_000;

export const contactIdentitySync: WorkItem = {
  inputs: forPerson,
  start: ({ userId }) => followContactIdentities(userId),
};

export const presenceHeartbeat: WorkItem = {
  inputs: forPerson,
  start: ({ userId }) => startOwnPresence(userId),
};

export const acceptedContactRequests: WorkItem = {
  inputs: forSession,
  start: ({ userId }) =>
    repeat(
      () => receiveAcceptedContactRequests(userId),
      '[Contacts] acceptance handoff unavailable; retrying on foreground',
      newsEvery,
    ),
};

export const relationshipEvents: WorkItem = {
  inputs: forSession,
  start: ({ userId }) =>
    repeat(
      () => receiveRelationshipEvents(userId),
      '[Relationships] lifecycle event reconciliation unavailable; retrying on foreground',
      newsEvery,
    ),
};
