import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { Slice } from '../slices';
import type { Workspace } from '../workspace.types';

export const WorkspaceContext = createContext<Workspace | null>(null);

export function useWorkspace(): Workspace {
  const workspace = useContext(WorkspaceContext);
  if (!workspace) throw new Error('This belongs into an open workspace.');
  return workspace;
}

/** Select single values, or what the slice holds as it is: a list made anew would draw without an end. */
export function useSlice<State extends object, Selected>(
  slice: Slice<State>,
  select: (now: State) => Selected,
): Selected {
  const workspace = useWorkspace();
  return useStore(workspace.store, () => select(slice.of(workspace)));
}
