import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { formatMoment } from '@/base/dates';
import { portableModules } from './backupModules';
import type { BackupIndexEntry } from './backupPackage';

export const lines = (...texts: string[]) => texts.join('\n');

/** Says under this title why a step has failed. */
export const failing = (alertTitle: string) => ({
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
