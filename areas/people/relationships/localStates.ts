import { ownedList } from '@/base/storage/ownedList';
import { relationshipStatesKey } from '../storedKeys';

export type EndedState = 'disconnected' | 'terminated' | 'counterpart_deleted';

/** A relationship that the other person has ended. */
export interface LocalRelationshipState {
  contactOvUserId: string;
  relationshipId: string;
  state: EndedState;
  indicator?: string;
  message: string;
  updatedAt: number;
}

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
  if (!state.contactOvUserId) return;
  await states.change(owner, (current) => [state, ...without(current, state.contactOvUserId)]);
}

export async function clearLocalRelationshipState(
  owner: string,
  contactOvUserId: string,
): Promise<void> {
  await states.change(owner, (current) => without(current, contactOvUserId));
}

const without = (states: LocalRelationshipState[], contactOvUserId: string) =>
  states.filter((state) => String(state.contactOvUserId) !== contactOvUserId);
