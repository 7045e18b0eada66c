import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import { useDraft } from '@/store/useDraft';
import { currentDocument, type Studio, type StudioState } from '../studio/studio';
import { noWords, wordsOf } from '../studio/typedWords';

export const StudioContext = createContext<Studio | null>(null);

export function useStudio(): Studio {
  const studio = useContext(StudioContext);
  if (!studio) throw new Error('This part only works inside the card studio.');
  return studio;
}

/** Cards are being created, opened or changed. */
export const useIsBusy = (): boolean =>
  useStore(useStudio().tasks.store, ({ busy }) => busy.length > 0);

/** One slice of what the studio knows; the component draws again only when it changes. */
export const useStudioState = <Slice>(select: (state: StudioState) => Slice): Slice =>
  useStore(useStudio().store, select);

/** What was typed for the open card and isn't on it yet. */
export function useTypedWords() {
  const cardId = useStudioState(({ card }) => card?.id ?? '');
  return useDraft(wordsOf(cardId), noWords);
}

/** The tools can do something with the open card. */
export function useIsEditable(): boolean {
  const hasDocument = useStudioState((state) => Boolean(currentDocument(state)));
  return !useIsBusy() && hasDocument;
}
