import { sessionJob } from '@/areas/account/session/sessionJob';
import {
  acknowledgeRelationshipEvents,
  type RelationshipEvent,
  relationshipEvents,
} from '@/contract/relationships';
import { ask } from '@/server/ask';
import type { EndedState } from '../storedKeys';
import { upsertLocalRelationshipState } from './localStates';
import { getRelationshipPolicy } from './relationshipService';

const marks: Record<EndedState, { indicator?: string; message: string }> = {
  terminated: { indicator: '🔘', message: 'Terminated' },
  disconnected: { indicator: '🛑', message: 'Disconnected' },
  counterpart_deleted: { message: 'No longer on Orvanta' },
};

const options = { failure: 'Relationship event request failed' };

const isEndedState = (state: string): state is EndedState => Object.hasOwn(marks, state);

/**
 * Whether the relationship is still ended. Null if the server doesn't answer: the event comes again
 * later.
 */
async function isStillCurrent(event: RelationshipEvent): Promise<boolean | null> {
  try {
    const policy = await getRelationshipPolicy(event.actor_user_id, 'interaction');
    const isRenewed =
      policy.relationshipState === 'active' ||
      (event.relationship_id !== '' &&
        policy.relationshipId !== '' &&
        policy.relationshipId !== event.relationship_id);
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
  for (const event of events) {
    const state = event.payload.relationshipState;
    if (!isEndedState(state)) continue;
    const holds = await isStillCurrent(event);
    if (!isCurrent()) return marked;
    if (holds === null) continue;
    if (holds) {
      await upsertLocalRelationshipState(owner, {
        contactOvUserId: event.actor_user_id,
        relationshipId: event.relationship_id,
        state,
        ...marks[state],
        updatedAt: Date.parse(event.event_at) || Date.now(),
      });
      marked += 1;
    }
    handled.push(event.id);
  }
  if (handled.length) await ask(acknowledgeRelationshipEvents, { ids: handled }, options);
  return marked;
});
