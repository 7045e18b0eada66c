import { useStore } from 'zustand';

import type { CallEngineState } from '../engine/callEngine.types';
import { callEngine } from '../phone/phoneEngine';

/** Selects a part of the call engine's state. */
export const useCallEngine = <Slice>(select: (state: CallEngineState) => Slice): Slice =>
  useStore(callEngine.store, select);

export const useContactName = (): string =>
  useCallEngine(({ contact }) => contact?.name || 'Orvanta Call');
