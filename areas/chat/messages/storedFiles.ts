import { openLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { forgetRichPicture, richImagesOf } from '@/areas/richText';
import { firstText } from '@/base/fields';
import { hasOnlineAccess } from '@/server/access';
import { isTransientNetworkError } from '@/server/requestErrors';
import { removeFiles } from '@/server/storageUploads';
import type { ChatRef } from '../chat.types';
import { removeMediaCopies } from '../media/mediaSource';

type Place = Pick<ChatRef, 'me' | 'conversationId'>;

const pictureIdsOf = (message: MessageInput) =>
  richImagesOf(message).map(({ storagePath }) => storagePath ?? '');

/** A test for pictures that other messages still show: forwarding a text repeats their address. */
async function shownElsewhere({ me, conversationId }: Place, gone: readonly MessageInput[]) {
  const ids = new Set(gone.map(({ id }) => id));
  const others = (await openLocalMessages(me, conversationId)).filter(({ id }) => !ids.has(id));
  const shown = new Set(others.flatMap(pictureIdsOf));
  return (id: string | null) => shown.has(id ?? '');
}

/** Deletes this phone's copies of what the messages show. */
export async function removeOwnFiles(chat: Place, gone: readonly LocalMessage[]): Promise<void> {
  for (const message of gone) removeMediaCopies(message);
  const pictures = gone.flatMap(richImagesOf);
  if (!pictures.length) return;
  const isShown = await shownElsewhere(chat, gone);
  for (const picture of pictures) if (!isShown(picture.storagePath)) forgetRichPicture(picture);
}

/**
 * Deletes from the server what this person has stored for the messages: whoever has kept an address
 * finds nothing there. False without a connection.
 */
export async function removeStoredFiles(
  chat: Place,
  gone: readonly MessageInput[],
): Promise<boolean> {
  const pictures = gone.flatMap(pictureIdsOf);
  const isShown = pictures.length ? await shownElsewhere(chat, gone) : () => false;
  const paths = [
    ...gone.map((message) => firstText(message, 'storagePath')),
    ...pictures.filter((path) => !isShown(path)),
    // A text may name any path, also that of a file in another chat.
  ].filter((path) => path.startsWith(`chat/${chat.conversationId}/`));
  if (!paths.length) return true;
  try {
    await removeFiles('chat-media', paths);
  } catch (error) {
    if (isTransientNetworkError(error) || !hasOnlineAccess()) return false;
    console.warn('[ChatView] files of deleted messages could not be removed', error);
  }
  return true;
}
