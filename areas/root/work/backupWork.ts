/*
 * Keeps the state mapping and the automatic backup going for a session, both through repeat, which
 * logs failures and tries again.
 */
import { maybeRunAutomaticProBackup } from '@/areas/settings/backup/automaticBackup';
import { synchronizeStateMapping } from '@/areas/settings/backup/stateMapping';
import { repeat } from './repeat';
import { perSession, type WorkItem } from './workItem';

const mappingInterval = 60_000;

export const stateMappingSync: WorkItem = {
  inputs: perSession,
  start: ({ userId }) =>
    repeat(
      () => synchronizeStateMapping(userId),
      '[StateMapping] synchronization unavailable',
      mappingInterval,
    ),
};

/** Checks by itself whether a backup is due. */
export const automaticBackup: WorkItem = {
  inputs: perSession,
  // Without an interval it runs at the start and at each return to the app, not in between.
  start: ({ userId }) =>
    repeat(() => maybeRunAutomaticProBackup(userId), '[AutoBackup] run unavailable'),
};
