import { firstText } from '@/base/fields';
import type { BackupAccountIdentity } from '@/contract/backup';
import { sendEmailBackup } from '@/contract/backup';
import { downloadText } from '@/platform/network/textDownload';
import { ask } from '@/server/ask';
import { knownCloudBackupKey } from '../../storedKeys';
import type { RestoreMode } from '../backupModules';
import { type BackupPackage, readBackupPackage } from '../backupPackage';
import { createPackage } from '../createPackage';
import type { OnProgress } from '../progress';
import { restorePackage } from '../restorePackage';
import { getProCloudBackupReadiness } from './backupAccount';
import type { Cloud } from './cloud';
import { cloudOf } from './connectCloud';
import { uploadJson } from './upload';

interface CloudOptions {
  /** Whether the person is there, to sign in again if the cloud wants that. */
  mayAsk?: boolean;
  /** Also the backup of another phone, which this one has not restored. */
  replacesOthers?: boolean;
  onProgress?: OnProgress;
}

/** The cloud has a backup that this phone knows nothing of, and that would be lost. */
export class OtherPhonesBackup extends Error {
  constructor(readonly cloud: string) {
    super(
      `${cloud} has a backup that was not made on this phone. Restore it first, or replace it with "Back Up to Cloud Now".`,
    );
  }
}

async function readyAccount(ownerUid: string): Promise<BackupAccountIdentity> {
  const readiness = await getProCloudBackupReadiness(ownerUid);
  if (readiness.ready) return readiness.account;
  throw new Error(readiness.reason);
}

/** An access token for the account that the person has chosen, and for no other one. */
async function openCloud(
  cloud: Cloud,
  { email }: BackupAccountIdentity,
  mayAsk: boolean,
): Promise<string> {
  const isChosen = async (token: string) => (await cloud.readUser(token)).email === (email ?? '');
  const kept = await cloud.renew();
  if (kept && (await isChosen(kept))) return kept;
  if (!mayAsk) throw new Error(`${cloud.name} wants you to sign in again.`);
  const token = await cloud.signIn();
  if (await isChosen(token)) return token;
  throw new Error(`Your backups are with ${email}. Sign in there, or choose another account.`);
}

/** Remembers which of the cloud's backups this phone has made or restored. */
const knownBackup = (ownerUid: string, { provider, email }: BackupAccountIdentity) =>
  knownCloudBackupKey.of(ownerUid, provider, email ?? '');

/** Where a new backup goes. Refuses to replace one that this phone knows nothing of. */
async function findPlace(
  account: BackupAccountIdentity,
  ownerUid: string,
  { mayAsk = false, replacesOthers = false }: CloudOptions,
) {
  const cloud = cloudOf(account.provider);
  if (!cloud) throw new Error(`${account.provider} provider transport is not configured yet`);
  const accessToken = await openCloud(cloud, account, mayAsk);
  const old = await cloud.findBackup(accessToken);
  const known = knownBackup(ownerUid, account);
  if (old && !replacesOthers && old.changedAt !== (await known.get())) {
    throw new OtherPhonesBackup(cloud.name);
  }
  return { cloud, accessToken, old, known };
}

/** Settles, while the person is there, what automatic backups can't ask later. */
export async function prepareAutomaticBackups(ownerUid: string): Promise<void> {
  const account = await readyAccount(ownerUid);
  if (account.provider !== 'email') await findPlace(account, ownerUid, { mayAsk: true });
}

async function upload(
  backup: BackupPackage,
  { cloud, accessToken, old, known }: Awaited<ReturnType<typeof findPlace>>,
  onProgress?: OnProgress,
): Promise<void> {
  const address = await cloud.startUpload(accessToken, old);
  const saved = await uploadJson(address, JSON.stringify(backup), onProgress);
  await known.set(firstText(saved, 'modifiedTime', 'lastModifiedDateTime'));
}

export interface CloudBackupResult {
  backupId: string;
  destination: string;
}

/** Sends a new backup to the connected account. If that fails, the earlier one stays there. */
export async function sendProCloudBackupNow(
  ownerUid: string,
  options: CloudOptions = {},
): Promise<CloudBackupResult> {
  const { onProgress } = options;
  const account = await readyAccount(ownerUid);
  const createBackup = () => createPackage(ownerUid, 'PRO-', onProgress);
  if (account.provider === 'email') {
    const backupPackage = await createBackup();
    onProgress?.('Sending the email');
    const failure = 'The email with your backup could not be sent.';
    return ask(sendEmailBackup, { backupPackage }, { failure });
  }
  const place = await findPlace(account, ownerUid, options);
  const backup = await createBackup();
  await upload(backup, place, onProgress);
  return { backupId: backup.backupId, destination: place.cloud.destination };
}

function readCloudBackup(text: string, ownerUid: string, { name }: Cloud): BackupPackage {
  let backup: BackupPackage;
  try {
    backup = readBackupPackage(text);
  } catch {
    throw new Error(`${name} backup package is invalid`);
  }
  if (backup.ownerUid === ownerUid) return backup;
  throw new Error(`${name} backup belongs to a different Orvanta account`);
}

/** Only when somebody has asked for it, so they may be asked to sign in. */
export async function restoreProCloudBackupLatest(
  ownerUid: string,
  mode: RestoreMode = 'merge',
  onProgress?: OnProgress,
) {
  const account = await readyAccount(ownerUid);
  if (account.provider === 'email') {
    throw new Error('Email backups are restored by importing the backup attachment');
  }
  const cloud = cloudOf(account.provider);
  if (!cloud) throw new Error(`${account.provider} provider restore is not configured yet`);
  const accessToken = await openCloud(cloud, account, true);
  const file = await cloud.findBackup(accessToken);
  if (!file) throw new Error(`${cloud.name} has no Orvanta backup yet.`);
  const text = await downloadText(file.address, {
    headers: file.headers,
    onProgress: (loaded) => onProgress?.('Downloading', Math.min(loaded / file.size, 1)),
  });
  const backup = readCloudBackup(text, ownerUid, cloud);
  const results = await restorePackage(ownerUid, backup, mode, onProgress);
  await knownBackup(ownerUid, account).set(file.changedAt);
  return { backupId: backup.backupId, results };
}
