/*
 * Puts photos and videos into the seller's open listing form and takes them out again. A chosen
 * file is uploaded first and gets its entry in the form afterwards, so a cancelled choice or a
 * failed upload leaves the form's media as they were.
 */
import { randomLetters } from '@/base/randomLetters';
import { pickImage, pickVideo, requestLibraryPermission } from '@/platform/media/imageLibrary';
import { uploadFile, uploadPicture } from '@/server/storageUploads';
import { workspaceAlert } from '../../workspace/alerts';
import type { Workspace } from '../../workspace/workspace.types';
import {
  addListingMedia,
  changeListing,
  listingForms,
  type MarketListingMedia,
  openFormOf,
} from './listingForm';

const bucket = 'chat-media';

const usual = {
  image: { extension: 'jpg', mimeType: 'image/jpeg' },
  video: { extension: 'mp4', mimeType: 'video/mp4' },
};

/** Lets the seller choose a photo or a video, and stores it in the listing's own folder. */
export async function uploadListingMedia(
  workspace: Workspace,
  type: MarketListingMedia['type'] = 'image',
): Promise<void> {
  if (!(await requestLibraryPermission())) {
    const needed = 'Media library permission is required to add Market listing media.';
    workspaceAlert(workspace, 'info', 'Media Permission', needed);
    return;
  }
  const file = await (type === 'video' ? pickVideo(1) : pickImage(0.9));
  if (!file) return;
  // The id is read before the upload starts, so the storage path and the entry added afterwards
  // belong to the same listing, even if the seller opens another form meanwhile.
  const { formListingId: listingId } = openFormOf(listingForms.of(workspace));
  const now = Date.now();
  const id = `MED-${now}-${randomLetters(5)}`;
  // "a.png" gives "png". An empty name, or one that ends in a dot, gives an empty text and so the
  // usual extension of the type.
  const extension = file.name.split('.').pop() || usual[type].extension;
  const storagePath = `brovik-market/${workspace.me}/${listingId}/${id}.${extension}`;
  const mimeType = file.mime || usual[type].mimeType;
  const upload = type === 'video' ? uploadFile : uploadPicture;
  const url = await upload(bucket, storagePath, file.uri, mimeType);
  // A duration of 12500 is noted as 12.5 seconds. Where the picker gives no size or duration, 0 is
  // stored.
  const added: MarketListingMedia = {
    ...{ id, type, url, storageBucket: bucket, storagePath, mimeType },
    sizeBytes: file.size ?? 0,
    durationSeconds: (file.duration ?? 0) / 1000,
    createdAt: now,
  };
  addListingMedia(workspace, listingId, added);
}

/** The file stays as long as the form: it may be in the stored listing. */
export const removeListingMedia = (workspace: Workspace, removed: string): void =>
  changeListing(workspace, {
    media: openFormOf(listingForms.of(workspace)).media.filter(({ id }) => id !== removed),
  });
