import { reducePortrait } from '@/platform/media/reducePicture';
import { uploadFile } from '@/server/storageUploads';

/** Stores a group's picture, and returns its address. The owner is the group, or its founder. */
export async function uploadGroupPicture(owner: string, uri: string): Promise<string> {
  const small = await reducePortrait(uri);
  return uploadFile('avatars', `groups/${owner}/${Date.now()}.jpg`, small, 'image/jpeg');
}
