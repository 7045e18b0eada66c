/*
 * Opens a workspace: it builds one store from the slices of all rooms and returns at once, while
 * the phone's copy is still being read. Only after that do saving, jobs and the watch for the
 * connection begin. Each leaves a function in ends, and close calls them all.
 */
import { createStore } from 'zustand/vanilla';

import { onOnlineAccess } from '@/server/access';
import { business, businessForm, businessLoader } from './business/business';
import { frame } from './frame';
import { loads, runJobs } from './jobs';
import { pendingTargets } from './pendingTargets';
import { unusedPictures } from './pictures';
import { refusedChanges } from './refused';
import { keepSnapshot, restoreSnapshot } from './snapshot';
import type { BrovikWorkspaceMode } from './tabs';
import { notifications, sentNotices } from './telling/notifications';
import { receivedPictures } from './telling/receivedPictures';
import { retryUnsent, sendUnsent, unsent } from './unsent';
import type { Workspace, WorkspaceRoom } from './workspace.types';

interface WorkspaceOptions {
  me: string;
  mode: BrovikWorkspaceMode;
  rooms: readonly WorkspaceRoom[];
}

const ownRoom: WorkspaceRoom = {
  slices: [frame, loads, unsent, business, businessForm, notifications, receivedPictures],
  jobs: [pendingTargets, retryUnsent, refusedChanges, businessLoader],
  unsent: [unusedPictures, sentNotices],
};

/** Shows what the phone kept, and then loads. */
export function startWorkspace({ me, mode, rooms: others }: WorkspaceOptions): Workspace {
  const rooms = [ownRoom, ...others];
  const slices = rooms.flatMap((room) => room.slices ?? []);
  const reloads = new Set<() => Promise<void>>();
  const ends: (() => void)[] = [];
  let isOpen = true;
  const workspace: Workspace = {
    me,
    rooms,
    store: createStore<Record<string, object>>(() =>
      Object.fromEntries(slices.map(({ name, initial }) => [name, initial()])),
    ),
    isOpen: () => isOpen,
    async refresh() {
      // Sending and all loads run side by side; one that fails makes the whole refresh fail.
      await Promise.all([sendUnsent(workspace), ...[...reloads].map((load) => load())]);
    },
    onRefresh(load) {
      reloads.add(load);
      return () => reloads.delete(load);
    },
    close() {
      isOpen = false;
      // splice empties the list as it hands it over, so a second close ends nothing twice.
      for (const end of ends.splice(0)) end();
    },
  };
  frame.change(workspace, { workspaceMode: mode });

  void restoreSnapshot(workspace).then(() => {
    // If it was closed during the reading, close has already gone through ends, and nobody would
    // stop what starts here.
    if (!isOpen) return;
    // Must follow the restoring: it takes the present state as already saved, and begun earlier it
    // could write initial values over the kept ones.
    ends.push(keepSnapshot(workspace));
    frame.change(workspace, { isRestored: true });
    ends.push(
      runJobs(
        workspace,
        rooms.flatMap((room) => room.jobs ?? []),
      ),
      onOnlineAccess((isOnline) => {
        if (isOnline) void workspace.refresh();
      }),
    );
    void sendUnsent(workspace);
  });
  return workspace;
}
