import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import { formatCount } from '@/base/money';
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

/** Whether sections have loaded: before that, and after a failure, an empty list says nothing. */
export function useIsKnown(...names: SectionName[]): boolean {
  const { isWanted } = useDesk();
  return useDeskState(
    ({ isLoading, failures }) =>
      !isLoading && names.every((name) => isWanted(name) && !failures.includes(name)),
  );
}

/** Writes how many records sections have. A dash stands for what isn't known, which isn't none. */
export function useCounter(...names: SectionName[]): (count: number) => string {
  const isKnown = useIsKnown(...names);
  const metricValue = (count: number) => (isKnown ? formatCount(count) : '—');
  return metricValue;
}

/** Whether something is being done, so that buttons have to wait. */
export const useIsDeskBusy = (): boolean => useTaskOf(useDesk().tasks).isBusy;

export const usePreferences = () => useStore(useDesk().workspace.kelbo.preferences.store);

/** Whether people can write to a business: not to one that they own or act for. */
export function useMayEnquire({ id }: { id: string }): boolean {
  const { companyId, may } = useDesk();
  const isOwned = useDeskState((now) => now.ownBusinesses.some((business) => business.id === id));
  return may('enquiry.submit') && !isOwned && id !== companyId;
}
