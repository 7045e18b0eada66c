/*
 * Joins the client records of the workspace's rooms into one list.
 */
import { useMemo } from 'react';
import { useStore } from 'zustand';

import type { ClientRecord } from '../../workspace/clientRecords';
import { useWorkspace } from '../../workspace/screens/useWorkspace';

/** Of all clients. */
export function useClientRecords(): readonly ClientRecord[] {
  const workspace = useWorkspace();
  const states = useStore(workspace.store);
  // The rooms are handed only the workspace, so `states` must stay a dependency for store changes
  // to show.
  return useMemo(
    () => (states ? workspace.rooms.flatMap((room) => room.clientRecords?.(workspace) ?? []) : []),
    [workspace, states],
  );
}
