/*
 * Holds the form in which a person connects an email address for backups, and the two steps behind
 * it. Opening fills the form from the connected account. The first step saves the address and
 * keeps the challenge that comes back; the second needs that challenge to send the code. Both run
 * through the page's tasks and load the backup account again, so that the backup centre shows the
 * new state.
 */
import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { pageState } from '@/store/pageState';
import { createTasks } from '@/store/tasks';
import type { SettingsPage } from '../../settingsPage';
import { backupCentre, loadBackupAccount } from '../backupCentre';
import {
  requestBackupEmailVerification,
  saveBackupAccountIdentity,
  verifyBackupEmailVerification,
} from './backupAccount';

interface EmailConnection {
  isOpen: boolean;
  email: string;
  code: string;
  /** There while a code is awaited. */
  challenge: { challengeId: string; email: string } | null;
}

/** Connects an e-mail address for backups, once a code has proven it. */
export const emailConnection = pageState(() =>
  createStore<EmailConnection>(() => ({
    isOpen: false,
    email: '',
    code: '',
    challenge: null,
  })),
);

export const emailTasks = pageState(createTasks);

const codeLength = 6;

/**
 * Keeps only digits, and no more than fit in a code: "12 34-567" becomes "123456".
 */
export const codeOf = (text: string): string => text.replace(/\D/g, '').slice(0, codeLength);

export function openEmailConnection(page: SettingsPage): void {
  const { account } = backupCentre(page).getState();
  // Only an email account fills the field. The address of a cloud account is not offered here.
  const email = (account?.provider === 'email' && account.email) || '';
  emailConnection(page).setState({ isOpen: true, email, code: '', challenge: null });
}

const runStep = (page: SettingsPage, alertTitle: string, step: () => Promise<void>) =>
  emailTasks(page).run({ alertTitle, failure: 'Please try again.' }, step);

export async function requestEmailBackupCode(page: SettingsPage): Promise<void> {
  const connection = emailConnection(page);
  const email = connection.getState().email.trim().toLowerCase();
  if (!email.includes('@')) {
    brovikAlertAlert('Invalid Email', 'Enter a valid backup email address.');
    return;
  }
  await runStep(page, 'Backup Verification Failed', async () => {
    // Has to come first: the request below names no address, so the account must already be saved
    // with the new one.
    await saveBackupAccountIdentity({ provider: 'email', email });
    connection.setState({ challenge: await requestBackupEmailVerification(), code: '' });
    await loadBackupAccount(page);
  });
}

export async function verifyEmailBackupCode(page: SettingsPage): Promise<void> {
  const connection = emailConnection(page);
  const { challenge, code } = connection.getState();
  // Without a challenge there is nothing that the code could be checked against.
  if (!challenge) return;
  if (code.length < codeLength) {
    brovikAlertAlert(
      'Verification Code',
      'Enter the six-digit verification code sent to the backup email.',
    );
    return;
  }
  await runStep(page, 'Verification Failed', async () => {
    // If this rejects, the lines below don't run: the form stays open with its challenge, and the
    // person can try another code.
    await verifyBackupEmailVerification(challenge.challengeId, code);
    await loadBackupAccount(page);
    connection.setState({ isOpen: false, challenge: null, code: '' });
    brovikAlertAlert(
      'Backup Account Connected',
      'The email Backup Account Identity is verified. Orvanta login was not changed.',
    );
  });
}
