/*
 * Describes the calls that tie a backup account to a person, prove its ownership and send a backup
 * by e-mail. Reading, beginning and disconnecting are database procedures; proofs and sending go
 * to an edge function. For e-mail, a code is requested first, and its challenge id must come back
 * with the code.
 */
import { string } from 'decoders';

import { pathsWith } from './api';
import { procedure } from './procedures';
import { objectOf } from './values';

/** The account to which a person's backups go. */
export interface BackupAccountIdentity {
  provider: 'google' | 'apple' | 'microsoft' | 'email';
  email: string | null;
  status: 'pending' | 'connected';
}

/**
 * Gives null as well as an account, so callers must be ready for a person who has none.
 */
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

const path = pathsWith({ service: 'functions' });
/**
 * Shared by all calls to the function; the action alone tells them apart, so each path needs its
 * own.
 */
const address = 'POST /ov-backup-account';

export const requestEmailCode = path(address, {
  action: 'request_email_verification',
  reply: { challengeId: string, email: string },
});
export const verifyEmail = path(address, {
  action: 'verify_email',
  request: { challengeId: string, code: string },
});
/**
 * Both clouds are proven alike, by an access token, and differ only in the action.
 */
const verifyCloud = { request: { accessToken: string } };
export const verifyAccount = {
  google: path(address, { action: 'verify_google', ...verifyCloud }),
  microsoft: path(address, { action: 'verify_microsoft', ...verifyCloud }),
};
/** The server sends the backup on, and keeps no copy. */
export const sendEmailBackup = path(address, {
  action: 'send_email_backup',
  request: { backupPackage: objectOf<{ backupId: string; ownerUid: string }>() },
  reply: { backupId: string, destination: string },
  deadline: 300_000,
  maxBody: 500_000_000,
});
