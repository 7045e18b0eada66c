/*
 * Makes OneDrive a place for backups, as one file at a fixed path in the app's folder. Signing in
 * is left to pageSignIn, and its access token goes into each of the calls here. Because the path
 * already names the file, startUpload doesn't need to know the old one.
 */
import { firstText, numberOf, textOf } from '@/base/fields';
import { MICROSOFT } from '@/config/clouds';
import { microsoftRefreshTokenKey } from '../../storedKeys';
import { askCloud, backupFileName, type Cloud, detailOf, requireOk } from './cloud';
import { pageSignIn } from './pageSignIn';

/**
 * Graph puts a path between colons. This one is left open, and startUpload adds the second colon
 * before its action.
 */
const file = `${MICROSOFT.graph}/me/drive/special/approot:/${backupFileName}`;
const failure = 'OneDrive could not be reached';

export const oneDrive: Cloud = {
  ...pageSignIn({
    provider: 'Microsoft',
    purpose: 'Graph',
    page: MICROSOFT.signIn,
    scopes: ['openid', 'profile', 'offline_access', 'User.Read', 'Files.ReadWrite.AppFolder'],
    refreshToken: microsoftRefreshTokenKey,
  }),
  company: 'Microsoft',
  name: 'OneDrive',
  destination: 'OneDrive · Orvanta app folder',

  async readUser(accessToken) {
    const reply = await askCloud(`${MICROSOFT.graph}/me`, { accessToken });
    // Handled here and not by requireOk, so that the message can carry the provider's detail or,
    // without one, the status, as in "(403)".
    if (!reply.isOk) {
      const detail = detailOf(reply);
      throw new Error(
        `Microsoft account lookup failed${detail ? `: ${detail}` : ` (${reply.status})`}`,
      );
    }
    const { fields } = reply;
    const email = firstText(fields, 'mail', 'userPrincipalName').toLowerCase();
    return { id: textOf(fields.id), email, name: textOf(fields.displayName) };
  },

  async findBackup(accessToken) {
    const reply = await askCloud(file, { accessToken });
    // No backup yet is a normal answer, so it must be caught before requireOk treats it as a
    // failure.
    if (reply.status === 404) return null;
    const { fields } = requireOk(reply, failure);
    // No headers here: Graph's download address already carries its own authorization.
    return {
      id: textOf(fields.id),
      size: numberOf(fields.size),
      changedAt: textOf(fields.lastModifiedDateTime),
      address: textOf(fields['@microsoft.graph.downloadUrl']),
    };
  },

  async startUpload(accessToken) {
    const reply = await askCloud(`${file}:/createUploadSession`, {
      accessToken,
      method: 'POST',
      body: { item: { '@microsoft.graph.conflictBehavior': 'replace' } },
    });
    return textOf(requireOk(reply, failure).fields.uploadUrl);
  },
};
