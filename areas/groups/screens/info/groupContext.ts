import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { GroupState, OpenGroup } from '../../openGroup';

export const GroupContext = createContext<OpenGroup | null>(null);

export function useOpenGroup(): OpenGroup {
  const group = useContext(GroupContext);
  if (!group) throw new Error('This belongs into the page of a group.');
  return group;
}

/** Selects from the group's state; the component draws again only when the result changes. */
export const useGroup = <Slice>(select: (state: GroupState) => Slice): Slice =>
  useStore(useOpenGroup().store, select);
