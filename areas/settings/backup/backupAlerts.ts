import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { formatMoment } from '@/base/dates';
import { portableModules } from './backupModules';
import type { BackupIndexEntry } from './backupPackage';

export const lines = (...texts: string[]) => texts.join('\n');

export const withMissing = (text: string, missing = '') =>
  missing ? lines(text, '', missing) : text;

/**
 * Says under this title why a step has failed. Steps with the same key exclude each other; the rest of
 * Settings goes on meanwhile.
 */
export const failing = (alertTitle: string, key = 'backup') => ({
  key,
  alertTitle,
  failure: 'Something went wrong. Please try again.',
});

/** Asks again, with what will be lost. Without a backup, it is one that the phone doesn't know. */
export function confirmReplacing(
  backup: Pick<BackupIndexEntry, 'categories' | 'createdAt'> | null,
  replace: () => void,
): void {
  const replaced = portableModules.filter(({ key }) => backup?.categories.includes(key) ?? true);
  brovikAlertAlert(
    'Replace What Is on This Phone?',
    lines(
      `These will be as they were ${backup ? `on ${formatMoment(backup.createdAt)}` : 'when the backup was made'}:`,
      ...replaced.map(({ label }) => `• ${label}`),
      '',
      'Whatever was added or changed since then will be lost.',
    ),
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Replace', style: 'destructive', onPress: replace },
    ],
  );
}
