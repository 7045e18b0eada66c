/*
 * Keeps the last saved relationship state of each contact, in a list per owner. Saving puts the
 * new state in front and drops the contact's earlier one, so no contact appears twice.
 */
import { ownedList } from '@/base/storage/ownedList';
import { type LocalRelationshipState, relationshipStatesKey } from '../storedKeys';

const states = ownedList(
  relationshipStatesKey,
  (stored) => stored.filter(Boolean) as LocalRelationshipState[],
);

/** Newest first. */
export const loadLocalRelationshipStates = (owner: string): Promise<LocalRelationshipState[]> =>
  states.load(owner);

export async function upsertLocalRelationshipState(
  owner: string,
  state: LocalRelationshipState,
): Promise<void> {
  // Without an id no later save or clear for a person could find the entry.
  if (!state.contactOvUserId) return;
  await states.change(owner, (current) => [state, ...without(current, state.contactOvUserId)]);
}

export async function clearLocalRelationshipState(
  owner: string,
  contactOvUserId: string,
): Promise<void> {
  await states.change(owner, (current) => without(current, contactOvUserId));
}

/**
 * A stored id that is a number, such as 42, also matches '42'.
 */
const without = (states: LocalRelationshipState[], contactOvUserId: string) =>
  states.filter((state) => String(state.contactOvUserId) !== contactOvUserId);
