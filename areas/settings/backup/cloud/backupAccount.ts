/*
 * Keeps the account that receives a person's backups, by way of the server, and tells whether it
 * can be used. An email account is named first, then a code is requested, and the code is verified
 * with the challenge id of that request. Nothing is cached here, so readiness depends on what the
 * server says at that moment.
 */
import {
  type BackupAccountIdentity,
  beginBackupAccount,
  disconnectBackupAccount as disconnectAccount,
  myBackupAccount,
  requestEmailCode,
  verifyEmail,
} from '@/contract/backup';
import { ask } from '@/server/ask';
import { runProcedure } from '@/server/runProcedure';

type BackupProvider = BackupAccountIdentity['provider'];

const labels: Record<BackupProvider, string> = {
  google: 'Google Drive',
  apple: 'Apple / iCloud',
  microsoft: 'Microsoft / OneDrive',
  email: 'Email',
};

export const backupProviderLabel = (provider?: BackupProvider): string =>
  provider ? labels[provider] : 'Not connected';

export const getBackupAccountIdentity = (): Promise<BackupAccountIdentity | null> =>
  runProcedure(myBackupAccount, {});

/** Names the account. It is connected once the person has proven that it is theirs. */
export async function saveBackupAccountIdentity({
  provider,
  email,
}: Pick<BackupAccountIdentity, 'provider' | 'email'>): Promise<BackupAccountIdentity> {
  // An empty address goes out as null. A reply without a provider counts as a failure, so callers
  // get an account that has one.
  const account = await runProcedure(beginBackupAccount, {
    p_provider: provider,
    p_email: email || null,
  });
  if (!account?.provider) throw new Error('Backup Account Identity was not created');
  return account;
}

export const disconnectBackupAccount = () => runProcedure(disconnectAccount, {});

export const requestBackupEmailVerification = () =>
  ask(requestEmailCode, {}, { failure: 'Backup email verification could not be started' });

/**
 * Needs the challengeId that came with the request for the code. Sending the right code again
 * succeeds, which helps when the first answer got lost.
 */
export const verifyBackupEmailVerification = (challengeId: string, code: string) =>
  ask(verifyEmail, { challengeId, code }, { failure: 'Backup email verification failed' });

type Readiness =
  | { ready: true; account: BackupAccountIdentity }
  /** With the reason why not. */
  | { ready: false; reason: string };

/** Whether backups can leave the phone. Rejects when the server can't be asked. */
export async function getProCloudBackupReadiness(ownerUid: string): Promise<Readiness> {
  if (!ownerUid) return { ready: false, reason: 'User not available' };
  const account = await getBackupAccountIdentity();
  if (!account) return { ready: false, reason: 'No Backup Account Identity is connected' };
  // An account that was named but not yet proven stops here. Callers can reach the account only
  // after checking ready.
  if (account.status !== 'connected') {
    return { ready: false, reason: 'Backup provider authorization is not complete' };
  }
  return { ready: true, account };
}
