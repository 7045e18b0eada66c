import { removeLocalContactForEndedRelationship } from '../contacts/localContacts';
import { clearLocalRelationshipState } from './localStates';
import { markLocalRelationshipTerminated } from './terminationCutoffs';

type RemoveContent = (owner: string, peer: string) => Promise<unknown>;

const removals = new Set<RemoveContent>();

/**
 * For areas that store something about contacts: `remove` deletes it from this phone when its user
 * terminates the relationship. Returns the function that unregisters it.
 */
export function onTerminatedHere(remove: RemoveContent): () => void {
  removals.add(remove);
  return () => void removals.delete(remove);
}

/**
 * Deletes everything between the two from this phone, after its user has terminated the
 * relationship.
 */
export async function terminateLocalRelationshipContent(
  owner: string,
  peer: string,
  phone = '',
  relationshipId = '',
): Promise<void> {
  if (!owner || !peer) return;
  await markLocalRelationshipTerminated(owner, peer, relationshipId);
  await removeLocalContactForEndedRelationship(owner, peer, phone);
  // From here on the cutoff hides what can't be deleted.
  await clearLocalRelationshipState(owner, peer).catch(() => {});
  for (const remove of removals) await remove(owner, peer);
}
