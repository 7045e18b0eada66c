/*
 * Makes Google Drive a place for backups, in the app's own data folder there. The way to sign in
 * is chosen once, when the module loads: a web page if the configuration has one, otherwise the
 * Google account on the phone. Either way gives an access token, which the calls for the user, the
 * backup and the upload then take. What findBackup returns also decides whether startUpload
 * replaces a file or creates one.
 */
import { isFields, numberOf, textOf } from '@/base/fields';
import { GOOGLE } from '@/config/clouds';
import { openGoogleAccount } from '@/platform/security/googleAccount';
import { googleRefreshTokenKey } from '../../storedKeys';
import { askCloud, backupFileName, type Cloud, type CloudSignIn, requireOk } from './cloud';
import { pageSignIn } from './pageSignIn';

/** For files that only this app can see. */
const scope = 'https://www.googleapis.com/auth/drive.appdata';

const googleAccount = openGoogleAccount(scope);
const unavailable = 'Google Drive provider is unavailable in this build';

/** By the Google account of the phone's owner. */
const phoneSignIn: CloudSignIn = {
  async signIn() {
    if (!googleAccount) throw new Error(unavailable);
    const answer = await googleAccount.signIn();
    // Refusals come back as plain strings, so they must be ruled out before the answer can be read
    // as an object with a token.
    if (answer === 'sign-in refused') throw new Error('Google backup authorization was cancelled');
    if (answer === 'scope refused') throw new Error('Google Drive permission was cancelled');
    if (answer.accessToken) return answer.accessToken;
    throw new Error('Google did not return a Drive access token');
  },
  // Without a Google account on the phone this gives a falsy value, which openCloud takes as "no
  // token kept".
  renew: async () => googleAccount && googleAccount.renew(),
  async signOut() {
    // A failed sign-out is only logged, so that the caller can carry on.
    await googleAccount?.signOut().catch((error) => {
      console.warn('[BackupCenter] Google could not be signed out', error);
    });
  },
};

/**
 * The identity scopes are there for readUser, which needs the email address as well as access to
 * Drive.
 */
const signIn = GOOGLE.signIn
  ? pageSignIn({
      provider: 'Google',
      purpose: 'Drive',
      page: GOOGLE.signIn,
      scopes: ['openid', 'email', 'profile', scope],
      refreshToken: googleRefreshTokenKey,
    })
  : phoneSignIn;

/**
 * Signing in on a page needs nothing from the phone, so that case is available at once. Otherwise
 * a null obstacle means available, and an error while looking for one becomes the reason.
 */
export async function getGoogleDriveProviderCapability() {
  if (GOOGLE.signIn) return { available: true, reason: null };
  if (!googleAccount) return { available: false, reason: unavailable };
  try {
    const reason = await googleAccount.findObstacle();
    return { available: reason === null, reason };
  } catch (error) {
    return { available: false, reason: (error instanceof Error && error.message) || unavailable };
  }
}

const failure = 'Google Drive could not be reached';

export const googleDrive: Cloud = {
  ...signIn,
  company: 'Google',
  name: 'Google Drive',
  destination: 'Google Drive · Orvanta app data',

  async readUser(accessToken) {
    const { fields } = requireOk(await askCloud(GOOGLE.userInfo, { accessToken }), failure);
    // In lower case, because openCloud compares it exactly with the address of the chosen account.
    const email = textOf(fields.email).toLowerCase();
    return { id: textOf(fields.sub), email, name: textOf(fields.name) };
  },

  async findBackup(accessToken) {
    // Drive allows several files with the same name, so this asks for the one that changed last.
    const query = new URLSearchParams({
      spaces: 'appDataFolder',
      q: `name = '${backupFileName}'`,
      orderBy: 'modifiedTime desc',
      pageSize: '1',
      fields: 'files(id,size,modifiedTime)',
    });
    const { fields } = requireOk(
      await askCloud(`${GOOGLE.drive}/files?${query}`, { accessToken }),
      failure,
    );
    const [newest] = Array.isArray(fields.files) ? fields.files : [];
    if (!isFields(newest)) return null;
    const id = textOf(newest.id);
    // The download needs the token in its headers. The time of change stays the cloud's own text,
    // since it is only compared for equality with the one this phone remembers.
    return {
      id,
      size: numberOf(newest.size),
      changedAt: textOf(newest.modifiedTime),
      address: `${GOOGLE.drive}/files/${id}?alt=media`,
      headers: { Authorization: `Bearer ${accessToken}` },
    };
  },

  async startUpload(accessToken, old) {
    // An old file is patched under its id and keeps its name and folder; only a new one is given
    // them. The query asks for modifiedTime because the reply to the last piece must contain it:
    // that is how this phone later knows the backup as its own.
    const file = old ? `files/${old.id}` : 'files';
    const query = 'uploadType=resumable&fields=id,modifiedTime';
    const reply = await askCloud(`${GOOGLE.upload}/${file}?${query}`, {
      accessToken,
      method: old ? 'PATCH' : 'POST',
      body: old ? {} : { name: backupFileName, parents: ['appDataFolder'] },
    });
    return requireOk(reply, failure).location;
  },
};
