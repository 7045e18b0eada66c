/*
 * Keeps two jobs repeating while a session is admitted: synchronizing the state mapping and
 * running the automatic backup. Both restart with a new user or token, and act for the user id
 * they started with.
 */
import { repeat } from '@/areas/account/work/repeat';
import { perSession, type WorkItem } from '@/areas/account/work/workItem';
import { getBackupPreferences } from './backup/backupPreferences';
import { synchronizeStateMapping } from './backup/stateMapping';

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

export const automaticBackup: WorkItem = {
  inputs: perSession,
  start: ({ userId }) =>
    repeat(async () => {
      // Read within the repeated function, so a changed switch counts from the next run, without
      // restarting the work.
      if (!(await getBackupPreferences(userId)).autoBackupEnabled) return;
      // Loaded only for those who use it. It checks by itself whether a backup is due.
      const { maybeRunAutomaticProBackup } = await import('./backup/cloud/automaticBackup');
      await maybeRunAutomaticProBackup(userId);
    }, '[AutoBackup] run unavailable'),
};
