/*
 * Runs two backup tasks through repeat, each only while the person is admitted and both user and
 * token are there. A change of any of the three ends the run and begins another for the new
 * values.
 */
import { maybeRunAutomaticProBackup } from '@/lib/backup/automaticBackup';
import { synchronizeStateMapping } from '@/lib/backup/stateMapping';
import { repeat } from './repeat';
import type { WorkItem } from './workItem';

/**
 * Only the mapping sync hands this interval to repeat; the automatic backup passes none.
 */
const mappingEvery = 60_000;

export const stateMappingSync: WorkItem = {
  name: 'state-mapping sync',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now) =>
    now.admitted && now.userId && now.token
      ? repeat(
          () => synchronizeStateMapping(now.userId),
          '[StateMapping] synchronization unavailable',
          mappingEvery,
        )
      : undefined,
};

/** The backup itself knows whether it is due. */
export const automaticBackup: WorkItem = {
  name: 'automatic backup',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now) =>
    now.admitted && now.userId && now.token
      ? repeat(() => maybeRunAutomaticProBackup(now.userId), '[AutoBackup] run unavailable')
      : undefined,
};
