import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { fieldsOf, firstText } from '@/base/fields';
import { mediaTypeOf } from './attachment';

/** What only the readers of a message learn about its file. It is encrypted like the words. */
export type FileDetails = Pick<ChatMessage, 'mediaName' | 'mediaMime' | 'fileKey'>;

/** The details as a text to encrypt; "" for a message without a file. */
export function writeFileDetails(message: ChatMessage): string {
  if (!mediaTypeOf(message)) return '';
  const { mediaName, mediaMime, fileKey } = message;
  return JSON.stringify({ name: mediaName, mime: mediaMime, key: fileKey });
}

export function readFileDetails(text: string): FileDetails {
  try {
    const details = fieldsOf(JSON.parse(text));
    return {
      mediaName: firstText(details, 'name'),
      mediaMime: firstText(details, 'mime'),
      fileKey: firstText(details, 'key') || null,
    };
  } catch {
    // The key is missing still.
    return {};
  }
}

/** "" on messages whose file is described openly, as it used to be. */
export const sealedFileOf = (message: MessageInput): string =>
  firstText(message, 'sealed_file') || firstText(fieldsOf(message.metadata), 'sealed_file');
