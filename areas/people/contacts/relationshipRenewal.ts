import { clearLocalBlockState } from '../relationships/localBlocks';
import {
  clearLocalRelationshipState,
  loadLocalRelationshipStates,
} from '../relationships/localStates';
import { clearLocalTerminationCutoff } from '../relationships/terminationCutoffs';
import { clearLocalContactDeleted } from './localContacts';

/** Removes all marks of an ended relationship when it starts again. */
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
  // A mark that stays may hide something, but the person can still become a contact.
  for (const step of steps) await step(owner, peer).catch(() => {});
}
