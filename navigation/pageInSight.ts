import { createStore } from 'zustand/vanilla';

import { isInForeground, onReturnToForeground } from '@/platform/app/appState';

/** Whether the screen of a call lies above all pages. */
const cover = createStore(() => ({ isCovered: false }));

export const coverPages = (isCovered: boolean): void => cover.setState({ isCovered });

/** Whether people see the open page: not while the app is away or a call covers it. */
export const isPageInSight = (): boolean => isInForeground() && !cover.getState().isCovered;

/** Runs the handler whenever they see it again. Returns the function that ends this. */
export function onPageInSight(handler: () => void): () => void {
  const look = () => {
    if (isPageInSight()) handler();
  };
  const ends = [onReturnToForeground(look), cover.subscribe(look)];
  return () => {
    for (const end of ends) end();
  };
}
