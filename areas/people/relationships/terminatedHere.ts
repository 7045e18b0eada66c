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
  for (const remove of [clearLocalRelationshipState, ...removals]) {
    try {
      await remove(owner, peer);
    } catch (error) {
      // The relationship is ended all the same, and the cutoff hides what stays.
      console.warn('[Contacts] content could not be deleted from this phone', error);
    }
  }
}
