/*
 * Fetches a photo, video, sound, document or the current position from the device and puts it into
 * the composer; nothing is sent here. Picked media ends in `setPending`, which replaces the chat's
 * pending media, while a position becomes text through `addToComposer`. A pick that comes back as
 * null leaves the composer as it was. The file and location paths first wait for the attachment
 * sheet to close.
 */
import type { MediaType } from '@/areas/messages/mediaKinds';
import { alertPermissionNeeded, brovikAlertAlert } from '@/base/alerts/alertBus';
import { position } from '@/platform/location/position';
import { pickDocument } from '@/platform/media/documentPicker';
import {
  type PickedMedia,
  pickImage,
  pickVideo,
  requestPhotoPermission,
  takePhoto,
} from '@/platform/media/imageLibrary';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession } from '../chat.types';
import { addToComposer } from '../composer/composer';
import type { MediaAsset } from './attachment';
import { linkToPlace } from './sharedLocation';

const imageQuality = 0.8;
const videoQuality = 0.7;
const maxVideoSeconds = 60;
/** In milliseconds. Android drops a picker that opens while the sheet is still closing. */
const sheetClosingTime = 220;

const waitForAttachmentSheetToClose = (): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, sheetClosingTime));

/** What was picked waits for its caption. */
function setPending({ store }: ChatSession, mediaType: MediaType, asset: MediaAsset): void {
  // Both fields change in one update, so a caption typed for an earlier pick can't end up on the
  // new one.
  store.setState({ pendingMedia: { asset, mediaType }, captionText: '' });
}

function setPicked(chat: ChatSession, mediaType: MediaType, picked: PickedMedia | null): void {
  if (!picked) return;
  // The picked media calls its type `mime` and the pending asset calls it `mimeType`; the other
  // fields pass through unchanged.
  const { mime, ...asset } = picked;
  setPending(chat, mediaType, { ...asset, mimeType: mime });
}

export const doPickGalleryPhoto = async (chat: ChatSession): Promise<void> =>
  setPicked(chat, 'image', await pickImage(imageQuality));

export async function doPickGalleryVideo(chat: ChatSession): Promise<void> {
  // The length is checked again after the pick: 60 999 ms is still accepted, 61 000 ms is refused.
  // A null pick or a missing duration counts as 0, so it goes on to `setPicked`, which ignores
  // null.
  const picked = await pickVideo(videoQuality, maxVideoSeconds);
  // Libraries offer longer ones too. Players round up to the next second.
  if ((picked?.duration ?? 0) < (maxVideoSeconds + 1) * 1000) setPicked(chat, 'video', picked);
  else brovikAlertAlert('Video', `Choose a video of at most ${maxVideoSeconds} seconds.`);
}

export async function doPickCamera(chat: ChatSession): Promise<void> {
  if (await requestPhotoPermission()) setPicked(chat, 'image', await takePhoto(imageQuality));
  else alertPermissionNeeded();
}

export const doPickAudio = (chat: ChatSession): Promise<void> =>
  pickFile(chat, 'audio', { title: 'Audio', type: 'audio/*' });

export const doPickDocument = (chat: ChatSession): Promise<void> =>
  pickFile(chat, 'file', { title: 'Document', type: '*/*' });

async function pickFile(
  chat: ChatSession,
  mediaType: MediaType,
  { title, type }: { title: string; type: string },
): Promise<void> {
  await waitForAttachmentSheetToClose();
  const kind = title.toLowerCase();
  try {
    const file = await pickDocument([type]);
    if (!file) return;
    const { name, mimeType, ...others } = file;
    const usualType = mediaType === 'audio' ? type : 'application/octet-stream';
    setPending(chat, mediaType, {
      ...others,
      name: name || title,
      mimeType: mimeType || usualType,
    });
  } catch (error) {
    console.warn(`[ChatView] ${kind} picker failed`, error);
    brovikAlertAlert(title, reasonOf(error) || `Could not open the ${kind} picker.`);
  }
}

/** Adds a link to where the person is to the composer. They send it themselves. */
export async function doShareLocation(chat: ChatSession): Promise<void> {
  await waitForAttachmentSheetToClose();
  try {
    if (!(await position.requestPermission())) {
      brovikAlertAlert('Permission needed', 'Location permission is required.');
      return;
    }
    const { latitude, longitude } = await position.read();
    // The chat may have been closed while the position was being read. Neither the text nor the
    // alert should then appear.
    if (!chat.isOpen()) return;
    addToComposer(chat, `📍 Shared location\n${linkToPlace(latitude, longitude)}`);
    brovikAlertAlert(
      'Location ready',
      'Your current location is ready to send. Review it, then tap Send.',
    );
  } catch (error) {
    console.warn('[ChatView] location module/action failed safely', error);
    brovikAlertAlert('Location Error', 'Could not get your location. Please try again.');
  }
}
