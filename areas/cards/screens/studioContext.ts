import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { Studio, StudioState } from '../studio/studio';

export const StudioContext = createContext<Studio | null>(null);

export function useStudio(): Studio {
  const studio = useContext(StudioContext);
  if (!studio) throw new Error('This part only works inside the card studio.');
  return studio;
}

/** One slice of what the studio knows; the component draws again only when it changes. */
export const useStudioState = <Slice>(select: (state: StudioState) => Slice): Slice =>
  useStore(useStudio().store, select);
