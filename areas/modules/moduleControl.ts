/*
 * Decides from a module's definition and its registry record what its card offers. The checks run
 * in order and the first match wins: in development, ready to open, busy, and otherwise something
 * to install, update, retry or repair.
 */
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import type { ModuleRegistryRecord } from './moduleRecord';
import type { ServiceModuleDefinition } from './serviceModules';

/** What a module's card shows and offers. */
export type ModuleControl =
  | { kind: 'building'; label: string; note: string }
  | { kind: 'open' }
  | { kind: 'busy'; label: string; percent: number | null }
  | { kind: 'install'; button: string; label: string; error: string };

const busyStatuses: ModuleRegistryRecord['currentStatus'][] = [
  'install-requested',
  'downloading',
  'installing',
  'removing',
];

export function controlOf(
  { implementationStatus }: ServiceModuleDefinition,
  record: ModuleRegistryRecord,
): ModuleControl {
  const { currentStatus, installed, errorMessage } = record;
  // Outside production, a module that is still being built goes through the same checks as others.
  if (implementationStatus === 'building' && IS_ORVANTA_PRODUCTION) {
    return {
      kind: 'building',
      label: 'IN DEVELOPMENT',
      note: 'Kelbo service module is being built.',
    };
  }
  // The status alone isn't enough: without `installed`, the card offers the installation.
  if (currentStatus === 'installed' && installed) return { kind: 'open' };
  // "install-requested" becomes "INSTALL REQUESTED".
  const label = currentStatus.replaceAll('-', ' ').toUpperCase();
  if (busyStatuses.includes(currentStatus)) {
    const percent = percentOf(record);
    return { kind: 'busy', label: percent === null ? label : `${label} ${percent}%`, percent };
  }
  const error = currentStatus === 'install-failed' ? errorMessage : '';
  return { kind: 'install', button: buttonOf(record), label, error };
}

function percentOf(record: ModuleRegistryRecord): number | null {
  const { currentStatus, bytesDownloaded, totalBytes } = record;
  // Only a download has progress, and the check of the total avoids a division by zero.
  if (currentStatus !== 'downloading' || totalBytes <= 0) return null;
  // 5 of 8 bytes is 62.5, shown as 63. The cap holds if more arrives than was announced.
  return Math.min(100, Math.round((bytesDownloaded / totalBytes) * 100));
}

function buttonOf({ currentStatus, installed }: ModuleRegistryRecord): string {
  if (currentStatus === 'update-available') return 'UPDATE';
  if (currentStatus !== 'install-failed') return 'INSTALL';
  // A failed module that is still installed needs a repair; one that never arrived can be tried
  // again.
  return installed ? 'REPAIR' : 'RETRY';
}
