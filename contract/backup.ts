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

/** The account waits until its owner has proven it. */
export const beginBackupAccount = procedure('ov_begin_my_backup_account', {
  p_provider: 'text',
  p_email: 'text',
}).returns<BackupAccountIdentity | null>();

export const disconnectBackupAccount = procedure(
  'ov_disconnect_my_backup_account',
  {},
).returns<null>();

/** What the edge function "ov-backup-account" does, by the `action` of the request. */
export interface BackupAccountActions {
  request_email_verification: { request: object; reply: { challengeId: string; email: string } };
  verify_email: { request: { challengeId: string; code: string }; reply: object };
  verify_google: { request: { accessToken: string }; reply: object };
  verify_microsoft: { request: { accessToken: string }; reply: object };
  /** The server sends the backup on, and keeps no copy. */
  send_email_backup: {
    request: { backupPackage: object };
    reply: { backupId: string; destination: string };
  };
}
