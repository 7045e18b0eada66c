import { array, between, type DecoderType, object, oneOf, optional, string, uuid } from 'decoders';

import { apiPath } from './api';
import { publicIdentity } from './contactRequests';
import { flag, text } from './values';

const counterpart = { counterpartUserId: uuid };

const capability = oneOf(['interaction', 'message', 'audio_call', 'video_call', 'presence']);
export type Capability = DecoderType<typeof capability>;

export const policy = object({
  allowed: flag,
  canMessage: flag,
  canAudioCall: flag,
  canVideoCall: flag,
  /** Why something isn't allowed. */
  reason: text,
  /** "active", "disconnected", "terminated" or "counterpart_deleted"; "" without one. */
  relationshipState: text,
  relationshipId: text,
  relationshipEndedAt: text,
});
export type Policy = DecoderType<typeof policy>;

export const relationshipPolicy = apiPath('POST /push/relationship/policy', {
  request: { ...counterpart, capability },
  reply: policy,
  deadline: 12_000,
});

const end = { request: counterpart, reply: { relationshipId: text } };
export const disconnect = apiPath('POST /push/relationship/disconnect', end);
export const terminate = apiPath('POST /push/relationship/terminate', end);

/** A week. */
export const maxBlockMinutes = 10_080;

export const block = apiPath('POST /push/relationship/block', {
  request: { ...counterpart, durationMinutes: between(0, maxBlockMinutes) },
  reply: { blockId: text, blockedUntil: text },
});

export const unblock = apiPath('POST /push/relationship/unblock', { request: counterpart });

/** The end of a relationship, for each of the two people's phones. */
const relationshipEvent = object({
  id: string,
  actor_user_id: string,
  relationship_id: text,
  event_at: string,
  /** Whose relationship with the actor it is; with `counterpartUserId`, the actor's own phones hear of it. */
  payload: object({ relationshipState: text, counterpartUserId: text }),
});
export type RelationshipEvent = DecoderType<typeof relationshipEvent>;

export const relationshipEvents = apiPath('GET /push/relationship-events', {
  reply: { events: array(relationshipEvent) },
});

export const acknowledgeRelationshipEvents = apiPath('POST /push/relationship-events/ack', {
  request: { ids: array(string) },
});

/** Whether someone with a deleted account is back under a new one. */
export const returnedStatus = apiPath('POST /push/relationship/returned-status', {
  request: { historicalUserId: uuid, phone: text },
  reply: {
    status: oneOf(['already_reconnected', 'returned_unlinked', 'unresolved']),
    currentUser: optional(publicIdentity),
    currentRelationshipId: optional(text),
  },
});

export const requestResync = apiPath('POST /push/relationship/resync-request', {
  request: { historicalUserId: uuid, currentUserId: uuid, phone: text, note: optional(text) },
});
