import { useEffect } from 'react';
import { useStore } from 'zustand';

import { frame, type RecordName } from '../frame';
import type { Workspace } from '../workspace.types';
import { useSlice, useWorkspace } from './useWorkspace';

/** The record that covers the tab, as its list has it now. Once it is gone from there, the tab shows again. */
export function useOpenRecord<Found>(
  name: RecordName,
  find: (workspace: Workspace, id: string) => Found | undefined,
): Found | undefined {
  const workspace = useWorkspace();
  const id = useSlice(frame, (now) => now[name]);
  const record = useStore(workspace.store, () => (id === null ? undefined : find(workspace, id)));
  const isGone = id !== null && record === undefined;
  useEffect(() => {
    if (isGone) frame.change(workspace, { [name]: null });
  }, [workspace, name, isGone]);
  return record;
}
