import { apiPath } from './api';
import type { PublicIdentity } from './contactRequests';

export type Capability = 'interaction' | 'message' | 'audio_call' | 'video_call' | 'presence';

interface Counterpart {
  counterpartUserId: string;
}

export interface Policy {
  allowed: boolean;
  canMessage: boolean;
  canAudioCall: boolean;
  canVideoCall: boolean;
  /** Why something isn't allowed. */
  reason: string | null;
  relationshipState: string | null;
  relationshipId: string | null;
  relationshipEndedAt: string | null;
}

export const relationshipPolicy = apiPath<Counterpart & { capability: Capability }, Policy>(
  'POST',
  '/push/relationship/policy',
);

interface Ended {
  relationshipId: string;
}

export const disconnect = apiPath<Counterpart, Ended>('POST', '/push/relationship/disconnect');
export const terminate = apiPath<Counterpart, Ended>('POST', '/push/relationship/terminate');

/** A week. */
export const maxBlockMinutes = 10_080;

export const block = apiPath<
  Counterpart & { durationMinutes: number },
  { blockId: string; blockedUntil: string }
>('POST', '/push/relationship/block');

export const unblock = apiPath<Counterpart>('POST', '/push/relationship/unblock');

/** The end of a relationship, for the other person's phone. */
export interface RelationshipEvent {
  id: string;
  actor_user_id: string;
  relationship_id: string;
  event_at: string;
  payload: { actorUserId: string; relationshipState: string };
}

export const relationshipEvents = apiPath<object, { events: RelationshipEvent[] }>(
  'GET',
  '/push/relationship-events',
);

export const acknowledgeRelationshipEvents = apiPath<{ ids: string[] }>(
  'POST',
  '/push/relationship-events/ack',
);

/** Whether someone with a deleted account is back under a new one. */
export const returnedStatus = apiPath<
  { historicalUserId: string; phone: string },
  {
    status: 'already_reconnected' | 'returned_unlinked' | 'unresolved';
    currentUser?: PublicIdentity;
    currentRelationshipId?: string | null;
  }
>('POST', '/push/relationship/returned-status');

export const requestResync = apiPath<{
  historicalUserId: string;
  currentUserId: string;
  phone: string;
  note?: string;
}>('POST', '/push/relationship/resync-request');
