/*
 * Decides whether an automatic cloud backup is due and sends it, or tells why not. The checks go
 * from what is at hand on the phone to what needs the server, so most refusals cost no request.
 * Failures of the server or the cloud reject.
 */
import { autoBackupMinIntervalMinutes, HAS_AUTOMATIC_BACKUPS } from '@/config/backups';
import { lastAutomaticBackupKey } from '../../storedKeys';
import { getBackupPreferences } from '../backupPreferences';
import { getProCloudBackupReadiness } from './backupAccount';
import { type CloudBackupResult, sendProCloudBackupNow } from './cloudBackups';

type AutomaticRun = { ran: true; result: CloudBackupResult } | { ran: false; reason: string };

const notNow = (reason: string): AutomaticRun => ({ ran: false, reason });

/**
 * One flag for all owners: a call during a run is turned away, not queued.
 */
let isRunning = false;

/** Sends a backup to the person's cloud if they want that and the last one is old enough. */
export async function maybeRunAutomaticProBackup(ownerUid: string): Promise<AutomaticRun> {
  if (isRunning) return notNow('An automatic backup is running');
  isRunning = true;
  try {
    // Without await, finally would clear the flag while the run is still going.
    return await runIfDue(ownerUid);
  } finally {
    isRunning = false;
  }
}

async function runIfDue(ownerUid: string): Promise<AutomaticRun> {
  const { autoBackupEnabled } = await getBackupPreferences(ownerUid);
  if (!autoBackupEnabled) return notNow('Automatic backup is off');
  if (!HAS_AUTOMATIC_BACKUPS) return notNow('Automatic backup is unavailable');
  const last = lastAutomaticBackupKey.of(ownerUid);
  // With no earlier run the time counts from 0, so a backup is due at once.
  const minutes = (Date.now() - ((await last.get()) ?? 0)) / 60_000;
  // A time to come is from a phone whose clock was wrong.
  if (minutes >= 0 && minutes < autoBackupMinIntervalMinutes) return notNow('Not due yet');
  const readiness = await getProCloudBackupReadiness(ownerUid);
  if (!readiness.ready) return notNow(readiness.reason);
  const result = await sendProCloudBackupNow(ownerUid);
  // Set only after a successful upload, so a failed one stays due.
  await last.set(Date.now());
  return { ran: true, result };
}
