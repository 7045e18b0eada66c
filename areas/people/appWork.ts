/*
 * Defines the background work that concerns other people: showing the user's own presence, and
 * polling for accepted contact requests and relationship events. Presence depends on the person,
 * while the two polls depend on the session.
 */
import { repeat } from '@/areas/account/work/repeat';
import { perPerson, perSession, type WorkItem } from '@/areas/account/work/workItem';
import { receiveAcceptedContactRequests } from './contacts/requests/acceptedRequests';
import { startOwnPresence } from './presence/ownPresence';
import { receiveRelationshipEvents } from './relationships/relationshipEvents';

/**
 * Shared by both polls, so a change here affects the two alike.
 */
const pollInterval = 15_000;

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
