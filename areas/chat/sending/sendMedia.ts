import { authorizeGroupAttachment } from '@/areas/groups/messages';
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import type { MediaType } from '@/areas/messages/mediaKinds';
import type { LocalMessage } from '@/areas/messages/records';
import type { OrvantaRichDocument } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { generateGroupKey } from '@/base/crypto';
import { fileSealing } from '@/base/crypto/fileSlices';
import { randomUuid } from '@/platform/security/random';
import { files } from '@/platform/storage/files';
import { isRefused, reasonOf } from '@/server/requestErrors';
import { uploadFile } from '@/server/storageUploads';
import type { ChatRef, ChatSession } from '../chat.types';
import { documentOfText } from '../composer/composer';
import { publishTypingActivity } from '../composer/typing';
import type { MediaAsset } from '../media/attachment';
import { extensionOf } from '../media/mediaSource';
import { replyQuoteOf } from '../messages/quotes';
import { sentMediaFolder } from '../storedKeys';
import { contentToSend } from './contentToSend';
import { deliverMessage, markFailed } from './deliver';
import { mayWrite } from './mayWrite';
import { newMessage, timeOfNext } from './newMessage';
import { saveUnsent } from './saveUnsent';
import { trackUpload } from './uploads';

/**
 * Sends a file with its caption. True once the message is saved on the phone; false when nothing was
 * sent, which the person has been told.
 */
export async function sendMedia(
  chat: ChatSession,
  asset: MediaAsset,
  mediaType: MediaType = 'image',
  caption = '',
  captionDocument?: OrvantaRichDocument,
): Promise<boolean> {
  if (!(await mayWrite(chat))) return false;
  let message: LocalMessage;
  try {
    message = await composeMedia(chat, asset, mediaType, captionOf(caption, captionDocument));
  } catch (error) {
    console.warn('[ChatView] media could not be prepared', error);
    brovikAlertAlert('Upload failed', reasonOf(error) || 'Could not upload media');
    return false;
  }
  chat.store.setState({ replyTarget: null });
  await saveUnsent(chat, message);
  publishTypingActivity(chat, { type: 'uploading', at: Date.now() });
  void deliverMedia(chat, message).then(() => publishTypingActivity(chat, 0));
  return true;
}

export const dismissPendingMedia = ({ store }: ChatSession): void =>
  store.setState({ pendingMedia: null, captionText: '', captionDocument: null });

/** Sends the file that waits for its caption. Both stay until they may be sent. */
export async function sendPendingMedia(chat: ChatSession): Promise<void> {
  const { pendingMedia, captionText, captionDocument } = chat.store.getState();
  if (!pendingMedia) return;
  const { asset, mediaType } = pendingMedia;
  await chat.tasks.run({ key: 'pending media', failure: 'Could not upload media' }, async () => {
    const caption = [captionText, captionDocument ?? undefined] as const;
    if (await sendMedia(chat, asset, mediaType, ...caption)) dismissPendingMedia(chat);
  });
}

/** The encrypted part of the message, if there is one. */
function captionOf(caption: string, document?: OrvantaRichDocument): Partial<LocalMessage> {
  const text = caption.trim();
  if (!text) return {};
  const written = { document: document ?? documentOfText(text), plainText: text };
  const { document: richDocument, ...others } = contentToSend(written);
  return { ...others, text, richDocument };
}

async function composeMedia(
  chat: ChatSession,
  { uri, name, mimeType, size = null, duration = null, noteKind }: MediaAsset,
  type: MediaType,
  caption: Partial<LocalMessage>,
): Promise<LocalMessage> {
  const { replyTarget } = chat.store.getState();
  const id = randomUuid();
  const fileName = `${id}.${storedExtension(type, name, mimeType)}`;
  return newMessage(chat, {
    ...caption,
    id,
    type,
    ts: timeOfNext(chat.store.getState()),
    localUri: await files.keep(uri, sentMediaFolder.addressOf(fileName)),
    storagePath: `chat/${chat.conversationId}/${type}/${id}.sealed`,
    mediaName: name || fileName,
    mediaMime: mimeType,
    mediaSize: size,
    duration,
    noteKind,
    ...(replyTarget && { replyTo: replyQuoteOf(chat, replyTarget) }),
  });
}

const extensionByType = new Map([
  ['image/gif', 'gif'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/jpeg', 'jpg'],
  ['image/jpg', 'jpg'],
]);

/** A picture's type is right even where its name isn't. */
const storedExtension = (type: MediaType, name: string, mimeType: string): string =>
  extensionByType.get(mimeType.trim().toLowerCase()) ?? extensionOf(type, name).toLowerCase();

/**
 * Uploads the message's file, then sends the message. Where the upload breaks off, the message has
 * failed.
 */
export const deliverMedia = (chat: ChatRef, message: LocalMessage): Promise<void> =>
  trackUpload(message, async (onProgress, signal) => {
    let uploaded: LocalMessage;
    try {
      uploaded = await upload(chat, message, onProgress, signal);
    } catch (error) {
      // The person has deleted the message.
      if (signal.aborted) return;
      console.warn('[ChatView] media upload failed', error);
      await markFailed(chat, message, error);
      const reason = reasonOf(error) || 'Could not upload media';
      // A refusal has been explained.
      if (!isRefused(error)) brovikAlertAlert('Upload failed', reason);
      return;
    }
    await deliverMessage(chat, uploaded);
  });

const sealedType = 'application/octet-stream';

async function upload(
  chat: ChatRef,
  message: LocalMessage,
  onProgress: (share: number) => void,
  signal: AbortSignal,
): Promise<LocalMessage> {
  const { id, type, localUri, storagePath, uploadAddress } = message;
  if (!storagePath || !localUri || !files.isReadable(localUri)) {
    throw new Error('The file is not available on this device.');
  }
  if (chat.isGroup) await authorizeGroupAttachment(chat.conversationId);
  // The file has a key of its own, which goes out with the words: new members change those' key only.
  // With the same key it becomes the same file again, so that another try can go on where this one ends.
  const fileKey = message.fileKey || generateGroupKey();
  const place = sentMediaFolder.addressOf(`${id}.sealed`);
  const sealed = await files.copyChanged(localUri, place, sealedType, await fileSealing(fileKey));
  const keep = (address: string) => {
    const begun = { ...message, fileKey, uploadAddress: address };
    upsertLocalMessages(chat.me, chat.conversationId, [begun]).catch((error) => {
      console.warn('[ChatView] a broken upload will begin anew', error);
    });
  };
  try {
    const resumption = { address: uploadAddress ?? '', keep };
    const options = { onProgress, signal, resumption };
    const url = await uploadFile('chat-media', storagePath, sealed, sealedType, options);
    await files.release(localUri).catch(() => {});
    return { ...message, fileKey, uploadAddress: null, mediaUrl: url, [`${type}Url`]: url };
  } finally {
    files.remove(sealed);
  }
}
