import { clearLocalBlockState } from '../relationships/localBlocks';
import {
  clearLocalRelationshipState,
  loadLocalRelationshipStates,
} from '../relationships/localStates';
import { clearLocalTerminationCutoff } from '../relationships/terminationCutoffs';
import { clearLocalContactDeleted } from './localContacts';

/** Takes away what marks or hides someone with whom the relationship begins anew. */
export async function forgetEndedRelationship(owner: string, peer: string): Promise<void> {
  const states = await loadLocalRelationshipStates(owner).catch(() => []);
  const wasTerminated = states.some(
    ({ contactOvUserId, state }) =>
      contactOvUserId === peer && String(state).toLowerCase() === 'terminated',
  );
  const steps = [
    clearLocalRelationshipState,
    ...(wasTerminated ? [clearLocalTerminationCutoff] : []),
    clearLocalBlockState,
    clearLocalContactDeleted,
  ];
  // What can't be taken away hides more than it should, but keeps nobody from being a contact.
  for (const step of steps) await step(owner, peer).catch(() => {});
}
