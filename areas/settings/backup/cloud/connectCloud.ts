import { type BackupAccountIdentity, verifyAccount } from '@/contract/backup';
import { ask } from '@/server/ask';
import { saveBackupAccountIdentity } from './backupAccount';
import type { Cloud, CloudUser } from './cloud';
import { googleDrive } from './googleDrive';
import { oneDrive } from './oneDrive';

const clouds = { google: googleDrive, microsoft: oneDrive };

type CloudProvider = keyof typeof clouds;

const isCloud = (provider: BackupAccountIdentity['provider']): provider is CloudProvider =>
  provider in clouds;

/** Undefined for what is no cloud, or none that the app can use. */
export const cloudOf = (provider: BackupAccountIdentity['provider']): Cloud | undefined =>
  isCloud(provider) ? clouds[provider] : undefined;

/** Lets the person sign in to a cloud. The server checks that the account is theirs. */
async function connect(provider: CloudProvider, ownerUid: string): Promise<CloudUser> {
  if (!ownerUid) throw new Error('Orvanta user is unavailable');
  const { signIn, readUser, company } = clouds[provider];
  const accessToken = await signIn();
  const user = await readUser(accessToken);
  await saveBackupAccountIdentity({ provider, email: user.email });
  const failure = `${company} Backup Account verification failed`;
  await ask(verifyAccount[provider], { accessToken }, { failure });
  return user;
}

export const connectGoogleDriveBackup = (ownerUid: string) => connect('google', ownerUid);

export const connectMicrosoftOneDriveBackup = (ownerUid: string) => connect('microsoft', ownerUid);
