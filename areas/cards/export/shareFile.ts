/*
 * Writes content to a file, offers that file to other apps and removes it again, whatever the
 * outcome. shareVCard is the same path for contact text, encoded as UTF-8.
 */
import { toUtf8 } from '@/base/bytes/utf8';
import { fileHandOver } from '@/platform/media/fileHandOver';
import type { SharedWords } from '@/platform/media/fileHandOver.types';
import { files } from '@/platform/storage/files';

interface OwnFile {
  name: string;
  content: Uint8Array;
  mimeType: string;
}

/** Offers a file to other apps; none stays on the phone. False if the person cancels. */
export async function shareFile(
  { name, content, mimeType }: OwnFile,
  title: string,
  words?: SharedWords,
): Promise<boolean> {
  const address = await files.write(files.addressOf(name), content, mimeType);
  try {
    // The await matters: returning the bare promise would run the finally block, and remove the
    // file, while sharing is still going on.
    return await fileHandOver.share({ address, name, mimeType }, title, words);
  } finally {
    files.remove(address);
  }
}

export const shareVCard = (name: string, text: string, title: string): Promise<boolean> =>
  shareFile({ name, content: toUtf8(text), mimeType: 'text/vcard' }, title);
