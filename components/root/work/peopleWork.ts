import { receiveAcceptedContactRequests } from '@/lib/contacts/requests/acceptedRequests';
import { startOwnPresence } from '@/lib/presence/ownPresence';
import { receiveRelationshipEvents } from '@/lib/relationships/relationshipEvents';
import { followContactIdentities } from './contactIdentities';
import { repeat } from './repeat';
import type { WorkItem } from './workItem';

const newsEvery = 15_000;

export const contactIdentitySync: WorkItem = {
  name: 'contact identity and avatar sync',
  inputs: (now) => [now.admitted, now.userId],
  start: (now) => (now.admitted && now.userId ? followContactIdentities(now.userId) : undefined),
};

export const presenceHeartbeat: WorkItem = {
  name: 'presence heartbeat',
  inputs: (now) => [now.admitted && now.userId],
  start: (now) => (now.admitted && now.userId ? startOwnPresence(now.userId) : undefined),
};

export const acceptedContactRequests: WorkItem = {
  name: 'accepted contact requests',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now) =>
    now.admitted && now.userId
      ? repeat(
          () => receiveAcceptedContactRequests(now.userId),
          '[Contacts] acceptance handoff unavailable; retrying on foreground',
          newsEvery,
        )
      : undefined,
};

export const relationshipEvents: WorkItem = {
  name: 'relationship events',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now) =>
    now.admitted && now.userId
      ? repeat(
          () => receiveRelationshipEvents(now.userId),
          '[Relationships] lifecycle event reconciliation unavailable; retrying on foreground',
          newsEvery,
        )
      : undefined,
};
