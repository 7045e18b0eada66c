import { procedure } from './procedures';

/** The account to which a person's backups go. */
export interface BackupAccountIdentity {
  provider: 'google' | 'apple' | 'microsoft' | 'email';
  email: string | null;
  status: 'pending' | 'connected';
}

export const myBackupAccount = procedure(
  'ov_get_my_backup_account',
  {},
).returns<BackupAccountIdentity | null>();
