import { type BackupAccountIdentity, myBackupAccount } from '@/contract/backup';
import { call } from '@/server/ask';

export const getBackupAccountIdentity = (): Promise<BackupAccountIdentity | null> =>
  call(myBackupAccount, {});

interface Readiness {
  ready: boolean;
  /** Why it isn't. */
  reason: string;
}

/** Whether backups can leave the phone. Rejects when the server can't be asked. */
export async function getProCloudBackupReadiness(ownerUid: string): Promise<Readiness> {
  if (!ownerUid) return { ready: false, reason: 'User not available' };
  const account = await getBackupAccountIdentity();
  if (!account) return { ready: false, reason: 'No Backup Account Identity is connected' };
  if (account.status !== 'connected') {
    return { ready: false, reason: 'Backup provider authorization is not complete' };
  }
  return { ready: true, reason: '' };
}
