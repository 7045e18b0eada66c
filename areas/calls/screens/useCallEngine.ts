/*
 * Connects components to the call engine's store, so that each renders again only when the value
 * it selects changes.
 */
import { useStore } from 'zustand';

import type { CallEngineState } from '../engine/callEngine.types';
import { type CallLayer, callLayer, callPlace } from '../layers/callLayer';
import { callEngine } from '../phone/phoneEngine';

/** Selects a part of the call engine's state. */
export const useCallEngine = <Slice>(select: (state: CallEngineState) => Slice): Slice =>
  useStore(callEngine.store, select);

/** The group, or everyone else in the call. */
export const useContactName = (): string =>
  useCallEngine(({ contact, callParticipants }) => {
    const name = contact?.name || 'Orvanta Call';
    if (contact?.isGroup) return name;
    // The contact is already named first and would otherwise appear twice. For contact Ann and
    // participants Ann and Bob the result is "Ann, Bob".
    const added = callParticipants.filter(({ identity }) => identity !== contact?.ovUserId);
    return [name, ...added.map((person) => person.name)].join(', ');
  });

/**
 * Follows two stores, so a change in either the call or the place can give another layer.
 */
export function useCallLayer(): CallLayer | null {
  const place = useStore(callPlace);
  return useCallEngine((state) => callLayer(state, place));
}
