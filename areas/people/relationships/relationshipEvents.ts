import { sessionJob } from '@/areas/account/session/sessionJob';
import { fieldsOf } from '@/base/fields';
import { acknowledgeRelationshipEvents, relationshipEvents } from '@/contract/relationships';
import { ask } from '@/server/ask';
import { type EndedState, upsertLocalRelationshipState } from './localStates';
import { getRelationshipPolicy } from './relationshipService';

interface RelationshipEvent {
  id: string;
  actorId: string;
  relationshipId: string;
  state: EndedState;
  updatedAt: number;
}

const marks: Record<EndedState, { indicator?: string; message: string }> = {
  terminated: { indicator: '🔘', message: 'Terminated' },
  disconnected: { indicator: '🛑', message: 'Disconnected' },
  counterpart_deleted: { message: 'No longer on Orvanta' },
};

const options = { failure: 'Relationship event request failed' };

const isEndedState = (state: string): state is EndedState => Object.hasOwn(marks, state);

/** Null for other events. */
function eventOf(value: unknown): RelationshipEvent | null {
  const event = fieldsOf(value);
  const payload = fieldsOf(event.payload);
  const id = String(event.id ?? '').trim();
  const actorId = String(event.actor_user_id || payload.actorUserId || '').trim();
  const state = String(payload.relationshipState ?? '').trim();
  if (!id || !actorId || !isEndedState(state)) return null;
  return {
    id,
    actorId,
    state,
    relationshipId: String(event.relationship_id ?? '').trim(),
    updatedAt: Date.parse(String(event.event_at ?? '')) || Date.now(),
  };
}

/**
 * Whether the relationship is still ended. Null if the server doesn't answer: the event comes again
 * later.
 */
async function isStillCurrent(event: RelationshipEvent): Promise<boolean | null> {
  try {
    const policy = await getRelationshipPolicy(event.actorId, 'interaction');
    const isRenewed =
      policy.relationshipState === 'active' ||
      (event.relationshipId !== '' &&
        policy.relationshipId !== '' &&
        policy.relationshipId !== event.relationshipId);
    return !(policy.ok && isRenewed);
  } catch {
    return null;
  }
}

/** Marks contacts whose relationship the other person has ended. Returns their number. */
export const receiveRelationshipEvents = sessionJob(0, async ({ owner, isCurrent }) => {
  const { events } = await ask(relationshipEvents, {}, options);
  const handled: string[] = [];
  let marked = 0;
  for (const event of Array.isArray(events) ? events.map(eventOf) : []) {
    if (!event) continue;
    const holds = await isStillCurrent(event);
    if (!isCurrent()) return marked;
    if (holds === null) continue;
    if (holds) {
      const { actorId, relationshipId, state, updatedAt } = event;
      await upsertLocalRelationshipState(owner, {
        contactOvUserId: actorId,
        relationshipId,
        state,
        ...marks[state],
        updatedAt,
      });
      marked += 1;
    }
    handled.push(event.id);
  }
  if (handled.length) await ask(acknowledgeRelationshipEvents, { ids: handled }, options);
  return marked;
});
