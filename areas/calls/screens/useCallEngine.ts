import { useStore } from 'zustand';

import type { CallEngineState } from '../engine/callEngine.types';
import { callEngine } from '../phone/phoneEngine';

/** One slice of the phone's call; the component draws again only when it changes. */
export const useCallEngine = <Slice>(select: (state: CallEngineState) => Slice): Slice =>
  useStore(callEngine.store, select);
