import { toUtf8 } from '@/base/bytes/utf8';
import { fileHandOver } from '@/platform/media/fileHandOver';
import type { SharedWords } from '@/platform/media/fileHandOver.types';
import { files } from '@/platform/storage/files';

interface OwnFile {
  name: string;
  content: Uint8Array;
  mimeType: string;
}

/** Writes a file, over an older one of its name, and offers it to other apps. False if cancelled. */
export async function shareFile(
  { name, content, mimeType }: OwnFile,
  title: string,
  words?: SharedWords,
): Promise<boolean> {
  const address = await files.write(files.addressOf(name), content, mimeType);
  return fileHandOver.share({ address, name, mimeType }, title, words);
}

export const shareVCard = (name: string, text: string, title: string): Promise<boolean> =>
  shareFile({ name, content: toUtf8(text), mimeType: 'text/vcard' }, title);
