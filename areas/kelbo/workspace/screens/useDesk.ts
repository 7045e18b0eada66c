import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import type { Desk, DeskState } from '../desk';
import type { SectionName } from '../sections';

export const DeskContext = createContext<Desk | null>(null);

/** For everything within the workspace. */
export function useDesk(): Desk {
  const desk = useContext(DeskContext);
  if (!desk) throw new Error('There is no open workspace around this.');
  return desk;
}

/** Part of what the workspace shows: `useDeskState(({ sent }) => sent)`. */
export const useDeskState = <Part>(choose: (state: DeskState) => Part): Part =>
  useStore(useDesk().store, choose);

/** Whether a section has loaded: before that, and after a failure, an empty list says nothing. */
export const useIsKnown = (section: SectionName): boolean =>
  useDeskState(({ isLoading, failures }) => !isLoading && !failures.includes(section));

/** Whether something is being done, so that buttons have to wait. */
export const useIsDeskBusy = (): boolean => useTaskOf(useDesk().tasks).isBusy;

export const usePreferences = () => useStore(useDesk().workspace.kelbo.preferences.store);

/** Whether people can write to a business: not to one that they own or act for. */
export function useMayEnquire({ id }: { id: string }): boolean {
  const { companyId, may } = useDesk();
  const isOwned = useDeskState((now) => now.ownBusinesses.some((business) => business.id === id));
  return may('enquiry.submit') && !isOwned && id !== companyId;
}
