import type { MediaType } from '@/areas/messages/mediaKinds';
import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { fileOpening } from '@/base/crypto/fileSlices';
import { PlainFailure } from '@/base/failure';
import { firstText } from '@/base/fields';
import { files } from '@/platform/storage/files';
import { isGoneFromServer, type SharedAddress, sharedFileAddress } from '@/server/storageDownloads';
import { playbackFolder } from '../storedKeys';
import { getAttachmentDescriptor, mediaTypeOf } from './attachment';
import { sealedFileOf } from './fileDetails';

const addressNames = [
  ...['localUri', 'local_uri', 'mediaUrl', 'media_url', 'audioUrl', 'audio_url'],
  ...['videoUrl', 'video_url', 'imageUrl', 'image_url', 'fileUrl', 'file_url', 'uri'],
];

const addressesOf = (message: MessageInput) =>
  addressNames.map((name) => firstText(message, name)).filter(Boolean);

const isRemote = (address: string) => /^https?:\/\//i.test(address);

function isReadable(address: string): boolean {
  try {
    return files.isReadable(address);
  } catch {
    return false;
  }
}

/** Where the server has a message's file, perhaps encrypted. */
export const storedFileAddress = (message: MessageInput): SharedAddress | null =>
  addressesOf(message).filter(isRemote).map(sharedFileAddress).find(Boolean) ?? null;

/** Files that were decrypted since the app began, by their address on the server. */
const opened = new Map<string, string>();

/**
 * What shows a message's file at once: this phone's copy or, failing that, the server's. Null for an
 * encrypted file that `prepareMediaUri` has yet to open.
 */
export function resolveMediaUri(message: MessageInput): string | null {
  const local = addressesOf(message).find((address) => !isRemote(address) && isReadable(address));
  if (local) return files.sourceOf(local);
  const remote = storedFileAddress(message);
  return isSealed(message) ? (opened.get(remote ?? '') ?? null) : remote;
}

/** Without its details, a file's key is missing still. */
const isSealed = (message: MessageInput): boolean =>
  Boolean(message.fileKey) || (sealedFileOf(message) !== '' && !message.mediaName);

const usualExtensions: Record<MediaType, string> = {
  image: 'jpg',
  video: 'mp4',
  audio: 'm4a',
  file: 'bin',
};

/** The ending of a name, or the usual one for such a file. */
export const extensionOf = (type: MediaType, name: string): string =>
  /\.([a-z\d]{1,8})$/i.exec(name)?.[1] ?? usualExtensions[type];

/** Where the phone keeps the copy that it has downloaded. */
function cachedFileOf(
  message: MessageInput,
  remote: string,
): { target: string; temporary: string } {
  const id = firstText(message, 'id', 'serverId') || remote;
  const base = id.replace(/[^\w.-]/g, '_').slice(-150);
  const name = firstText(message, 'mediaName', 'originalName') || remote.replace(/\?.*/s, '');
  const extension = extensionOf(mediaTypeOf(message) ?? 'file', name);
  return {
    target: playbackFolder.addressOf(`${base}.${extension}`),
    temporary: playbackFolder.addressOf(`${base}.download.${extension}`),
  };
}

/** A picture that belongs to no message, for the viewer. Its copy on the phone is named by its address. */
export const pictureAt = (mediaUrl: string, mediaName: string): ChatMessage => ({
  id: mediaUrl,
  type: 'image',
  mediaUrl,
  mediaName,
});

/** The server has the file no more: trying again is of no use. */
export class MediaGone extends PlainFailure {
  constructor() {
    super('This media is no longer available. Ask the sender to resend it.');
  }
}

const mediaDownloadsInFlight = new Map<string, Promise<string>>();

interface Preparation {
  /** Downloads the file again, even if it is here. */
  forceDownload?: boolean;
  /** Sounds and videos are downloaded, too, not only played from the server. */
  requireLocalFile?: boolean;
}

/** The address that opens a message's file. Rejects with a sentence for people. */
export async function prepareMediaUri(
  message: MessageInput,
  { forceDownload = false, requireLocalFile = false }: Preparation = {},
): Promise<string> {
  const remote = storedFileAddress(message);
  const best = resolveMediaUri(message);
  if (!forceDownload && best && best !== remote) return best;
  if (!remote) {
    throw new Error(
      'This media is no longer available on this device. Ask the sender to resend it.',
    );
  }
  if (!files.canDownload && !isSealed(message)) return remote;
  const cached = cachedFileOf(message, remote);
  if (!forceDownload && isReadable(cached.target)) return cached.target;
  const canStream = !isSealed(message) && ['audio', 'video'].includes(mediaTypeOf(message) ?? '');
  if (!forceDownload && !requireLocalFile && canStream) return remote;

  const running = mediaDownloadsInFlight.get(cached.target);
  if (running) return running;
  const download = downloadTo(cached, remote, message).finally(() => {
    mediaDownloadsInFlight.delete(cached.target);
  });
  mediaDownloadsInFlight.set(cached.target, download);
  return download;
}

async function downloadTo(
  { target, temporary }: ReturnType<typeof cachedFileOf>,
  remote: SharedAddress,
  message: MessageInput,
): Promise<string> {
  try {
    if (isSealed(message)) return await openStoredFile(remote, temporary, target, message);
    await files.download(remote, temporary);
    if (!isReadable(temporary)) throw new Error('The file is empty.');
    await files.move(temporary, target);
    return target;
  } catch (error) {
    console.warn('[ChatMedia] download failed', error);
    files.remove(temporary);
    if (await isGoneFromServer(remote)) throw new MediaGone();
    throw new Error('Media could not be downloaded. Check your connection and try again.');
  }
}

async function openStoredFile(
  remote: string,
  temporary: string,
  target: string,
  message: MessageInput,
): Promise<string> {
  if (!message.fileKey) throw new Error('The key of the file is missing.');
  const opening = await fileOpening(message.fileKey);
  const { mime } = getAttachmentDescriptor(message);
  if (files.canDownload) await files.download(remote, temporary);
  const source = files.canDownload ? temporary : remote;
  try {
    const address = await files.copyChanged(source, target, mime, opening);
    opened.set(remote, address);
    return address;
  } catch (error) {
    // What is there of it isn't the whole file.
    files.remove(target);
    throw error;
  } finally {
    if (files.canDownload) files.remove(temporary);
  }
}

/** Deletes this phone's copies of a message's file, also of one that was only looked at. */
export function removeMediaCopies(message: MessageInput): void {
  const remote = storedFileAddress(message);
  const copies = [firstText(message, 'localUri')];
  if (remote) copies.push(opened.get(remote) ?? '', cachedFileOf(message, remote).target);
  for (const copy of new Set(copies)) if (copy) files.remove(copy);
  opened.delete(remote ?? '');
}

/** Opens a player for a message's sound. Where it fails, the file is downloaded again, once. */
export async function createPlayableSound<Player>(
  message: MessageInput,
  openPlayer: (address: string) => Promise<Player>,
): Promise<Player> {
  const address = await prepareMediaUri(message);
  try {
    return await openPlayer(address);
  } catch {
    if (!storedFileAddress(message)) {
      throw new Error('This audio file cannot be played. Ask the sender to resend it.');
    }
  }
  const fresh = await prepareMediaUri(message, { forceDownload: true });
  try {
    return await openPlayer(fresh);
  } catch {
    throw new Error(
      'This audio format could not be played. Try downloading it again or ask the sender to resend it.',
    );
  }
}
