import { repeat } from '@/areas/account/work/repeat';
import { perSession, type WorkItem } from '@/areas/account/work/workItem';
import { maybeRunAutomaticProBackup } from './backup/automaticBackup';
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

/** Checks by itself whether a backup is due. */
export const automaticBackup: WorkItem = {
  inputs: perSession,
  start: ({ userId }) =>
    repeat(() => maybeRunAutomaticProBackup(userId), '[AutoBackup] run unavailable'),
};
