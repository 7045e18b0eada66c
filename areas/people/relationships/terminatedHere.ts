import { removeLocalContactForEndedRelationship } from '../contacts/localContacts';
import { clearLocalRelationshipState } from './localStates';
import { markLocalRelationshipTerminated } from './terminationCutoffs';

type RemoveContent = (owner: string, peer: string) => Promise<void>;

const removals = new Set<RemoveContent>();

/**
 * For the parts that keep something of a contact: the function takes it off this phone when the own
 * person terminates the relationship. Returns what takes the function back.
 */
export function onTerminatedHere(remove: RemoveContent): () => void {
  removals.add(remove);
  return () => void removals.delete(remove);
}

/** After the own person has ended a relationship: takes what belongs to the two off this phone. */
export async function terminateLocalRelationshipContent(
  owner: string,
  peer: string,
  phone = '',
  relationshipId = '',
): Promise<void> {
  if (!owner || !peer) return;
  await markLocalRelationshipTerminated(owner, peer, relationshipId);
  await removeLocalContactForEndedRelationship(owner, peer, phone);
  // From here on the cutoff hides whatever can't be removed.
  await clearLocalRelationshipState(owner, peer).catch(() => {});
  for (const remove of removals) await remove(owner, peer);
}
