import { receiveAcceptedContactRequests } from '@/lib/contacts/acceptedRequests';
import { startOwnPresence } from '@/lib/presence/ownPresence';
import { receiveRelationshipEvents } from '@/lib/relationships/relationshipEvents';
import { isInForeground, onReturnToForeground } from '@/platform/appState';
import type { WorkItem } from './workItem';

const pollEvery = 15_000;

/** Asks the services at once, at each return to the app, and regularly while it is in front. */
function poll(ask: () => Promise<unknown>, warning: string): () => void {
  const run = () => {
    ask().catch((error) => console.warn(warning, error));
  };
  run();
  const stopListening = onReturnToForeground(run);
  const timer = setInterval(() => isInForeground() && run(), pollEvery);
  return () => {
    clearInterval(timer);
    stopListening();
  };
}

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
      ? poll(
          () => receiveAcceptedContactRequests(now.userId),
          '[Contacts] acceptance handoff unavailable; retrying on foreground',
        )
      : undefined,
};

export const relationshipEvents: WorkItem = {
  name: 'relationship events',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now) =>
    now.admitted && now.userId
      ? poll(
          () => receiveRelationshipEvents(now.userId),
          '[Relationships] lifecycle event reconciliation unavailable; retrying on foreground',
        )
      : undefined,
};
