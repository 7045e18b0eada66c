import { sessionJob } from '@/areas/account/session/sessionJob';
import {
  acknowledgeRelationshipEvents,
  type RelationshipEvent,
  relationshipEvents,
} from '@/contract/relationships';
import { ask } from '@/server/ask';
import {
  loadLocalContacts,
  removeLocalContactForEndedRelationship,
} from '../contacts/localContacts';
import type { EndedState } from '../storedKeys';
import { upsertLocalRelationshipState } from './localStates';
import { getRelationshipPolicy } from './relationshipService';
import { terminateLocalRelationshipContent } from './terminatedHere';

const marks: Record<EndedState, { indicator?: string; message: string }> = {
  terminated: { indicator: '🔘', message: 'Terminated' },
  disconnected: { indicator: '🛑', message: 'Disconnected' },
  counterpart_deleted: { message: 'No longer on Orvanta' },
};

const options = { failure: 'Relationship event request failed' };

const isEndedState = (state: string): state is EndedState => Object.hasOwn(marks, state);

/** The other person, whichever of the two has ended the relationship. */
const counterpartIn = ({ actor_user_id, payload }: RelationshipEvent) =>
  payload.counterpartUserId || actor_user_id;

/** Does what the person's other phone did when they ended the relationship there. */
async function endHere(owner: string, event: RelationshipEvent, state: EndedState): Promise<void> {
  const { counterpartUserId: peer } = event.payload;
  const contact = (await loadLocalContacts(owner)).find(({ ovUserId }) => ovUserId === peer);
  if (state === 'terminated') {
    await terminateLocalRelationshipContent(owner, peer, contact?.phone, event.relationship_id);
  } else await removeLocalContactForEndedRelationship(owner, peer, contact?.phone);
}

/**
 * Whether the relationship is still ended. Null if the server doesn't answer: the event comes again
 * later.
 */
async function isStillCurrent(event: RelationshipEvent): Promise<boolean | null> {
  try {
    const policy = await getRelationshipPolicy(counterpartIn(event), 'interaction');
    if (!policy.ok) return null;
    const isRenewed =
      policy.relationshipState === 'active' ||
      (event.relationship_id !== '' &&
        policy.relationshipId !== '' &&
        policy.relationshipId !== event.relationship_id);
    return !isRenewed;
  } catch {
    return null;
  }
}

/**
 * Marks contacts whose relationship the other person has ended, and returns their number. What the
 * person has ended on another phone ends here, too.
 */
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
    if (holds && event.payload.counterpartUserId) await endHere(owner, event, state);
    else if (holds) {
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
