/*
 * Finds out whether local and cloud backups work, and has a store per page for the results.
 * checkBackups only returns them; putting them into the store is left to its caller.
 */
import { createStore } from 'zustand/vanilla';

import { pageState } from '@/store/pageState';
import { getProCloudBackupReadiness } from './cloud/backupAccount';
import { listBackups } from './localBackups';

type CheckResult = 'CHECKING' | 'ACTIVE' | 'NOT SET UP' | 'UNAVAILABLE';

interface BackupChecks {
  local: CheckResult;
  cloud: CheckResult;
}

/** The last results show until the next ones are there. */
export const backupChecks = pageState(() =>
  createStore<BackupChecks>(() => ({ local: 'CHECKING', cloud: 'CHECKING' })),
);

export async function checkBackups(owner: string): Promise<BackupChecks> {
  if (!owner) return { local: 'UNAVAILABLE', cloud: 'UNAVAILABLE' };
  // Both checks turn a failure into a result, so one can't hide the other. An empty list of local
  // backups still counts as ACTIVE: being able to read it is enough.
  const [local, cloud] = await Promise.all([
    listBackups(owner).then(
      (): CheckResult => 'ACTIVE',
      (): CheckResult => 'UNAVAILABLE',
    ),
    getProCloudBackupReadiness(owner).then(
      ({ ready }): CheckResult => (ready ? 'ACTIVE' : 'NOT SET UP'),
      (): CheckResult => 'UNAVAILABLE',
    ),
  ]);
  return { local, cloud };
}
