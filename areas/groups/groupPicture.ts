import {
  type PickedMedia,
  pickPortrait,
  requestLibraryPermission,
} from '@/platform/media/imageLibrary';
import { uploadFile } from '@/server/storageUploads';

/** Lets the person choose a group's picture. Null if they cancel. */
export async function pickGroupPhoto(): Promise<PickedMedia | null> {
  if (!(await requestLibraryPermission())) {
    throw new Error('Photo access is required to choose a group image.');
  }
  return pickPortrait('library');
}

/** Stores a group's picture, and returns its address. The owner is the group, or its founder. */
export async function uploadGroupPicture(owner: string, uri: string): Promise<string> {
  return uploadFile('avatars', `groups/${owner}/${Date.now()}.jpg`, uri, 'image/jpeg');
}
