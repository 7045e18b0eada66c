/*
 * Hands files to other apps on the phone. Opening passes a content address to a viewer, saving
 * copies into a folder the person picks, and sharing copies into a cache folder before the sheet
 * opens.
 */
import { Directory, File, Paths } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';

import type { FileHandOver } from './fileHandOver.types';

const unknownType = 'application/octet-stream';
/** Android's FLAG_GRANT_READ_URI_PERMISSION. */
const mayRead = 1;

/** The sheet's provider only gives away what lies in the cache. */
const shared = new Directory(Paths.cache, 'shared');

function forgetShared(): void {
  // The folder is missing until something has been shared.
  if (shared.exists) shared.delete();
}

export const fileHandOver: FileHandOver = {
  forgetShared,

  async open({ address, mimeType }) {
    await startActivityAsync('android.intent.action.VIEW', {
      data: new File(address).contentUri,
      type: mimeType || unknownType,
      flags: mayRead,
    });
  },
  async save({ address, name, mimeType }) {
    const folder = await pickFolder();
    if (!folder) return false;
    // A taken name gets the time in front, so the file already there isn't overwritten.
    const isTaken = folder.list().some((entry) => entry.name === name);
    const copy = folder.createFile(isTaken ? `${Date.now()}-${name}` : name, mimeType || null);
    await new File(address).copy(copy, { overwrite: true });
    return true;
  },
  async share({ address, name, mimeType }, title, words) {
    // Other apps may read it long after the sheet has closed, so it stays until the next one.
    forgetShared();
    // The folder has just been deleted, so it must be made again before the copy.
    shared.create();
    const copy = new File(shared, name);
    await new File(address).copy(copy, { overwrite: true });
    const { default: sheet } = await import('react-native-share');
    const { success } = await sheet.open({
      title,
      subject: words?.subject,
      message: words?.message,
      url: copy.uri,
      type: mimeType || unknownType,
      failOnCancel: false,
    });
    // With `failOnCancel` off, cancelling gives false here instead of a rejection.
    return success;
  },
};

async function pickFolder(): Promise<Directory | null> {
  try {
    return await Directory.pickDirectoryAsync();
  } catch (error) {
    // Cancelling arrives as an error, recognised only by its text. Other errors go on to the
    // caller.
    if (/cancel|dismiss/i.test(String(error))) return null;
    throw error;
  }
}
